/*
 * Turns what is polled from the game's memory into the cards of the Metal Gear panel. The last
 * good state is kept across polls that tell of no game in progress, so the cards stay filled while
 * a menu is open. Choices and cards read this kept state, but the automap gets its position only
 * from a live poll. In a preview, a made-up state takes the place of both.
 */
import './metalGear.css'
import { useState } from 'react'
import { GamepadButton } from '../../input/inputConfig'
import type { Corvane } from '../../webEmulator/runtime/Corvane'
import { AutomapCard } from '../automap/AutomapCard'
import { useAutomap } from '../automap/useAutomap'
import { BezelFallbackPanel } from '../BezelFallbackPanel'
import { PixelSprite } from '../kit/PixelSprite'
import { ItemTile, SwitchHint, TrackerCard, TrackerPanel, TrackerTiles } from '../kit/TrackerPanel'
import { previewProgress, type TrackerViewProps } from '../kit/TrackerViewProps'
import { useTrackerView } from '../kit/useTrackerView'
import { MetalGearRouteCard } from './MetalGearRouteCard'
import { metalGearLocate } from './metalGearRooms'
import { metalGearShades, metalGearSprites } from './metalGearSprites'
import {
  isItemOwned,
  isWeaponOwned,
  lifeCells,
  type MetalGearState,
  metalGearDecode,
  metalGearIsLive,
  metalGearPreviewState,
  metalGearRank,
  metalGearStateKeep,
  nextRankText,
  rankLevel,
} from './metalGearState'
import { METAL_GEAR_CARDS, METAL_GEAR_EQUIPMENT, METAL_GEAR_RANKS, WEAPONS_SHOWN } from './metalGearTables'
import { useMetalGearChoice } from './useMetalGearChoice'

/**
 * Used twice: for the progress of the preview and for the tracker's own entry in
 * `bezelExtensions`.
 */
const TRACKER_KEY = 'metalGear'
const PREVIEW_PROGRESS = 46
/** The rest of the console's picture is the game's status bar. */
const ROOM_SIZE = { width: 256, height: 176 }
/**
 * Sprite sizes: 32 for weapons and equipment, 20 for the rank stars and the hostage, 16 for the
 * cards and the life mark.
 */
const ITEM_SIZE = 32
const MARK_SIZE = 20
const CARD_SIZE = 16

/** Follows Metal Gear: what Snake carries, and how far into Outer Heaven he is. */
export function MetalGearTracker(props: TrackerViewProps) {
  const progress = previewProgress(props, TRACKER_KEY, PREVIEW_PROGRESS)
  // Only a literal true counts; a missing entry or another truthy value leaves the preview without
  // the alert.
  const alertPreview = props.bezelExtensions?.[TRACKER_KEY]?.alertPreview === true
  const view = useTrackerView({
    props,
    decoder: metalGearDecode,
    isPlausible: metalGearIsLive,
    preview: () => metalGearPreviewState(progress, alertPreview),
  })
  // The last good state. It is state and not a ref because it is worked out during the render,
  // from the state before it and the newest poll.
  const [kept, setKept] = useState<MetalGearState | null>(null)
  const next = view.isPreview ? null : metalGearStateKeep(kept, view.polled)
  // Setting state while rendering makes React render again at once, before the children. That
  // settles only because `metalGearStateKeep` is expected to give back the very same object for
  // the same input; a fresh copy each time would render without end. A preview stays at null and
  // sets nothing.
  if (next !== kept) setKept(next)
  // Not `view.state` outside a preview: that is null whenever the poll is not plausible, and the
  // panel would fall back each time a menu opens.
  const state = view.isPreview ? view.state : next
  // The kept state says what is selected, while `canChoose` follows the live poll. So tiles still
  // show the selection when no game is in progress, but `canChoose` is false then.
  const choice = useMetalGearChoice({ emulator: view.emulator, canChoose: view.canChoose, state })
  // Taken from the live poll and not from the kept state, so that no old position is recorded
  // while the game is not in progress. The empty object leaves all three undefined, which makes
  // `place` null below. The checks there are against null because 0 is a valid room and
  // coordinate.
  const { room, posX, posY } = (view.isPlaying && view.polled) || {}
  const automap = useAutomap({
    // The session hands over the whole emulator, of which trackers usually need only the memory.
    emulator: view.emulator as Corvane | null,
    place: room != null && posX != null && posY != null ? { roomId: room, x: posX, y: posY } : null,
    label: 'Metal Gear automap',
    cell: ROOM_SIZE,
  })
  // This return has to stay below all the hooks, as React needs the same hooks in the same order
  // on each render.
  if (!state) return <BezelFallbackPanel {...props} />

  const { lockedText } = view
  // Located from the kept state, so the route card holds its place while a menu is open.
  const place = metalGearLocate(state.room, state.finalSeq)
  // Equipment and key cards share one selection: both compare their id with `choice.item`, so
  // picking a card takes the mark off the equipment. The ids of the two lists must therefore not
  // overlap. For the route card, a preview uses its own progress, since the one found from the
  // room need not be the same number.
  return (
    <TrackerPanel marker="metalgear-bezel">
      <SnakeCard state={state} />
      <TrackerCard
        title="Weapon"
        aside={
          <SwitchHint
            button={GamepadButton.R1}
            label="Cycle weapons"
            text="cycle"
            disabled={!view.canChoose}
            onPress={choice.cycleWeapon}
          />
        }
      >
        <TrackerTiles columns={4}>
          {WEAPONS_SHOWN.map(({ id, name, sprite, silencedSprite, ammo }) => {
            const isOwned = isWeaponOwned(state, id)
            // The silencer matters only to weapons with a second sprite; the others keep their
            // name and picture when it is owned.
            const isSilenced = state.hasSilencer && silencedSprite !== undefined
            // `ammo` is an index into `state.ammo`, so 0 is valid and only undefined means a
            // weapon that needs none. That one shows ∞ even before it is owned. An owned weapon
            // with 7 rounds shows 007, one not owned a dash.
            const count = ammo === undefined ? '∞' : isOwned ? String(state.ammo[ammo]).padStart(3, '0') : '—'
            return (
              <ItemTile
                key={id}
                name={isOwned && isSilenced ? `${name} (silenced)` : name}
                short={name}
                text={count}
                picture={<Sprite name={isSilenced ? silencedSprite : sprite} size={ITEM_SIZE} />}
                isSelected={choice.weapon === id}
                onSelect={() => choice.selectWeapon(id)}
                isOwned={isOwned}
                lockedText={lockedText}
              />
            )
          })}
        </TrackerTiles>
      </TrackerCard>
      <TrackerCard
        title="Equipment"
        aside={
          <>
            <SwitchHint
              button={GamepadButton.L1}
              label="Cycle equipment"
              text="cycle"
              disabled={!view.canChoose}
              onPress={choice.cycleEquipment}
            />
            <SwitchHint
              button={GamepadButton.X}
              isPadOnly
              label="Use selected equipment"
              text="use"
              disabled={!choice.canUse}
              onPress={choice.use}
            />
          </>
        }
      >
        <TrackerTiles columns={4}>
          {METAL_GEAR_EQUIPMENT.map(({ id, name, short = name, hint, sprite, isHazard }) => {
            // Only owned items get a badge: the ration its count, a hazard an exclamation mark.
            // The ration is asked first, so its count would win if it were both.
            const isOwned = isItemOwned(state, id)
            return (
              <ItemTile
                key={id}
                name={`${name} — ${hint}`}
                short={short}
                badge={isOwned && sprite === 'ration' ? String(state.rations) : isOwned && isHazard ? '!' : undefined}
                picture={<Sprite name={sprite} size={ITEM_SIZE} />}
                isSelected={choice.item === id}
                onSelect={() => choice.selectEquipment(id)}
                isOwned={isOwned}
                isHazard={isHazard}
                lockedText={lockedText}
              />
            )
          })}
        </TrackerTiles>
        <header className="tracker-card-head">
          <h3>Key cards</h3>
          <SwitchHint
            button={GamepadButton.L2}
            label="Use next card"
            text="next card"
            disabled={!view.canChoose}
            onPress={choice.cycleCard}
          />
        </header>
        <TrackerTiles columns={8}>
          {METAL_GEAR_CARDS.map((id) => (
            <ItemTile
              key={id}
              name={`Card ${id}`}
              short={String(id)}
              picture={<Sprite name="card" size={CARD_SIZE} />}
              isOwned={isItemOwned(state, id)}
              isSelected={choice.item === id}
              onSelect={() => choice.selectCard(id)}
              lockedText={lockedText}
            />
          ))}
        </TrackerTiles>
      </TrackerCard>
      <MetalGearRouteCard
        place={place}
        progress={view.isPreview ? progress : place.progress}
        cards={METAL_GEAR_CARDS.filter((id) => isItemOwned(state, id))}
        automap={automap}
        room={state.room}
      />
      {automap && <AutomapCard automap={automap} currentRoomId={state.room} />}
    </TrackerPanel>
  )
}

const Sprite = ({ name, size }: { name: string; size: number }) => (
  <PixelSprite set={metalGearSprites} name={name} size={size} shades={metalGearShades(name)} />
)

function SnakeCard({ state }: { state: MetalGearState }) {
  // With 2 filled, 6 available and 24 in total, cells 0 and 1 are full, 2 to 5 are empty, and
  // those from 6 on are marked as missing.
  const { filled, available, total, isLow } = lifeCells(state)
  // Stars are counted from 0, so those at `level` and above are faded: level 2 leaves two bright.
  const level = rankLevel(state.rank)
  // `|| undefined` drops a data attribute when its condition is false. React would otherwise write
  // it out as "false", and a selector that only asks whether it is there would still match.
  return (
    <TrackerCard className="snake-card">
      <div className="snake-head">
        <div>
          <h2>Solid Snake</h2>
          <p>FOXHOUND · Operation Intrude N313</p>
        </div>
        <div className="snake-rank" title={`Rank ${level}`}>
          {METAL_GEAR_RANKS.map(({ life }, at) => (
            <span key={life} data-faded={at >= level || undefined}>
              <Sprite name="star" size={MARK_SIZE} />
            </span>
          ))}
        </div>
      </div>
      <div className="snake-life" data-low={isLow || undefined}>
        <Sprite name="life" size={CARD_SIZE} />
        LIFE
        <span>
          {Array.from({ length: total }, (_, at) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: a cell is its place.
            <i key={at} data-full={at < filled || undefined} data-missing={at >= available || undefined} />
          ))}
        </span>
        <b>
          {state.health ?? 0} / {state.maxHealth ?? metalGearRank(state.rank).life}
        </b>
      </div>
      <dl className="snake-facts">
        <div>
          <dd>
            <Sprite name="hostage" size={MARK_SIZE} /> {state.hostages}
          </dd>
          <dt>Hostages</dt>
        </div>
        <div>
          <dd>{nextRankText(state)}</dd>
          <dt>Next rank</dt>
        </div>
        <div data-alert={state.alert || undefined}>
          <dd>{state.alert ? 'ALERT!' : 'CLEAR'}</dd>
          <dt>Status</dt>
        </div>
      </dl>
    </TrackerCard>
  )
}
