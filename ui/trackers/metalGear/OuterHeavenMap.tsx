/*
 * Fills the full map with one of two pictures: the rooms that the automap has recorded, or a plan
 * worked out from progress and cards. The plan is computed in both cases, because the caption and
 * the hostage count come from it even when the recorded rooms are drawn. The legend depends on
 * progress alone.
 */
import { AutomapViewport } from '../automap/AutomapViewport'
import type { Automap } from '../automap/useAutomap'
import { FullMap } from '../kit/map/FullMap'
import { PixelSprite } from '../kit/PixelSprite'
import { metalGearShades, metalGearSprites } from './metalGearSprites'
import { METAL_GEAR_CONTACTS, OUTER_HEAVEN_MARKERS, outerHeavenPlan, type PlanCell } from './outerHeaven'

interface OuterHeavenMapProps {
  progress: number
  cards: readonly number[]
  /** The recorded map. As long as it has no rooms, the plan is shown. */
  automap: Automap | null
  /**
   * Marked in the recorded map only; the plan finds the player from `progress`.
   */
  room: number | null
  onClose: () => void
}

const ICON = 20
const LEGEND_ICON = 16
/**
 * Only the total in the facts. It has to agree with the number of key cards that the tracker
 * lists.
 */
const CARDS_TOTAL = 8
// Four floors beside each other, two below, with the space between them.
const PLAN_COLS = 35
const PLAN_ROWS = 14

const Sprite = ({ name, size }: { name: string; size: number }) => (
  <PixelSprite set={metalGearSprites} name={name} size={size} shades={metalGearShades(name)} />
)

/** Outer Heaven as the player has recorded it; else a plan of its eight floors, as far as he has come. */
export function OuterHeavenMap({ progress, cards, automap, room, onClose }: OuterHeavenMapProps) {
  const plan = outerHeavenPlan(progress, cards)
  // A recorder that has no rooms yet counts as no record, so the player sees the plan and not an
  // empty map.
  const isRecorded = automap !== null && automap.rooms.length > 0
  // Recorded rooms are shown as a bare count. The plan knows its total: at progress 14 it shows 24
  // / 198.
  const facts = {
    Rooms: isRecorded ? String(automap.rooms.length) : `${plan.roomsVisited} / ${plan.roomsTotal}`,
    Hostages: `${plan.hostagesVisited} / ${plan.hostagesTotal}`,
    Cards: `${cards.length} / ${CARDS_TOTAL}`,
  }
  // `FullMap` hands the cell width to its child function. The plan passes it on to the stylesheet
  // as `--cell`, and the cast is there because React's style type does not know custom properties.
  // Building and floor together form the key, so no two floors may share both.
  return (
    <FullMap
      caption={plan.where}
      title="Outer Heaven"
      cols={PLAN_COLS}
      rows={PLAN_ROWS}
      legend={<Legend progress={progress} />}
      facts={facts}
      onClose={onClose}
    >
      {(cellWidth) =>
        isRecorded ? (
          <AutomapViewport rooms={automap.rooms} cell={automap.recorder.game.cell} currentRoomId={room} />
        ) : (
          <div className="outer-heaven" style={{ '--cell': `${cellWidth}px` } as React.CSSProperties}>
            {plan.floors.map(({ building, floor, cells, isCurrent, isFuture, visitedCount, roomCount }) => (
              <section
                key={`${building} ${floor}`}
                data-current={isCurrent || undefined}
                data-future={isFuture || undefined}
              >
                <h3>
                  {building} <b>{floor}</b>
                  <span>{isFuture ? 'Not reached' : `${visitedCount} / ${roomCount}`}</span>
                </h3>
                <div>
                  {cells.map((cell, at) => (
                    // biome-ignore lint/suspicious/noArrayIndexKey: a cell is its place.
                    <PlanRoom key={at} {...cell} />
                  ))}
                </div>
              </section>
            ))}
          </div>
        )
      }
    </FullMap>
  )
}

function PlanRoom({ token, isRoom, isVisited, isPlayer, isLocked, title }: PlanCell) {
  // Undefined for a token without a marker, such as the number of a card door.
  const marker = OUTER_HEAVEN_MARKERS[token]
  // The player's cell shows neither marker nor card, only its data attribute and title.
  // `Number(token) > 0` finds the card doors: "2" passes, while a letter becomes NaN and a blank
  // 0, and both fail.
  return (
    <i
      title={title}
      data-room={isRoom || undefined}
      data-visited={isVisited || undefined}
      data-locked={isLocked || undefined}
      data-player={isPlayer || undefined}
    >
      {!isPlayer && marker && <Sprite name={marker.sprite} size={ICON} />}
      {!isPlayer && Number(token) > 0 && (
        <>
          <Sprite name="card" size={LEGEND_ICON} />
          {token}
        </>
      )}
    </i>
  )
}

/**
 * A contact stays silent until progress reaches its `from`; at exactly that number the frequency
 * appears. The sample cells carry the same data attributes as the rooms of the plan, so a change
 * to those attributes has to be made in both places.
 */
const Legend = ({ progress }: { progress: number }) => (
  <>
    <span>
      Transceiver
      {METAL_GEAR_CONTACTS.map(({ name, frequency, from }) => (
        <span key={name} className="outer-heaven-contact" data-silent={progress < from || undefined}>
          {name} <b>{progress < from ? '---.--' : frequency}</b>
        </span>
      ))}
    </span>
    <span className="outer-heaven-legend">
      <i data-room data-player /> Snake <i data-room data-visited /> Visited <i data-room /> Not visited
      <i data-room data-locked /> Card door
    </span>
    {Object.values(OUTER_HEAVEN_MARKERS).map((marker) => (
      <span key={marker!.label}>
        <Sprite name={marker!.sprite} size={LEGEND_ICON} /> {marker!.label}
      </span>
    ))}
  </>
)
