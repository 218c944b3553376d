/*
 * Shows the tracker panel for Metroid from a single state. useTrackerView supplies it, from the
 * running game or from the preview, and the cards only read it: energy and missiles, equipment,
 * pickups and the map. Without a state the common fallback panel takes the place of them all.
 */
import './metroid.css'
import { BezelFallbackPanel } from '../BezelFallbackPanel'
import { useBezelFit } from '../BezelFit'
import type { Shades } from '../kit/letterSprite'
import { PixelSprite } from '../kit/PixelSprite'
import { ItemTile, TrackerCard, TrackerPanel, TrackerTiles } from '../kit/TrackerPanel'
import { previewProgress, type TrackerViewProps } from '../kit/TrackerViewProps'
import { useTrackerView } from '../kit/useTrackerView'
import { MetroidMapCard } from './MetroidMapCard'
import { metroidSprites } from './metroidSprites'
import {
  energySegments,
  isStatueRaised,
  type MetroidState,
  metroidDecode,
  metroidGameTime,
  metroidIsLive,
  metroidItemsPercent,
  metroidPreviewState,
} from './metroidState'
import { areaKeyOf, METROID_AREAS, METROID_EQUIPMENT, metroidShades } from './metroidTables'

/**
 * Falls into the second preview stage, with two energy tanks, 140 of 230 energy and 21 of 35
 * missiles.
 */
const PREVIEW_PROGRESS = 34
const SPRITE_SIZE = 32

/** Follows Metroid: energy, missiles, what has been found, and the map of all that was walked. */
export function MetroidTracker(props: TrackerViewProps) {
  const progress = previewProgress(props, 'metroid', PREVIEW_PROGRESS)
  // isPreview decides what the map card gets: the progress in a preview, otherwise null, which
  // tells it to follow the game.
  const { state, isPreview } = useTrackerView({
    props,
    decoder: metroidDecode,
    isPlausible: metroidIsLive,
    preview: () => metroidPreviewState(progress),
  })
  // Has to stay above the early return, since React needs the same hooks in the same order on each
  // render.
  const { tier } = useBezelFit()
  if (!state) return <BezelFallbackPanel {...props} />
  return (
    <TrackerPanel marker="metroid-bezel">
      <EnergyCard state={state} />
      <TrackerCard title="Equipment" aside={`${state.gear.length}/${METROID_EQUIPMENT.length}`}>
        <TrackerTiles columns={4}>
          {METROID_EQUIPMENT.map(({ id, name, sprite, shades }) => (
            <ItemTile
              key={id}
              name={name}
              short={name}
              isOwned={state.gear.includes(id)}
              picture={<Sprite name={sprite} shades={shades} />}
            />
          ))}
        </TrackerTiles>
      </TrackerCard>
      {tier !== 'compact' && <PickupsCard state={state} />}
      <MetroidMapCard state={state} previewProgress={isPreview ? progress : null} />
    </TrackerPanel>
  )
}

const Sprite = ({ name, shades }: { name: string; shades: Shades }) => (
  <PixelSprite set={metroidSprites} name={name} size={SPRITE_SIZE} shades={shades} />
)

function EnergyCard({ state }: { state: MetroidState }) {
  // The missile bar is missiles by maxMissiles, held to 100%: 21 of 35 fills 60%. A maximum of
  // null or 0 gives an empty bar and avoids a division by zero. An unknown count also leaves the
  // bar empty, though its number is shown as a question mark.
  const { currentEnergy, maxEnergy, missiles, maxMissiles } = state
  // Where the table has no short name, the fact falls back to areaName, and to a dash when that is
  // null too.
  const short = METROID_AREAS[areaKeyOf(state.areaId) ?? -1]?.short
  // The keys are the labels, and Object.entries keeps the order in which they are written here.
  const facts = {
    Time: metroidGameTime(state.samusAgeLo, state.samusAgeMid, state.samusAgeHi),
    Items: `${metroidItemsPercent(state)}%`,
    Area: short ?? state.areaName ?? '—',
  }
  return (
    <TrackerCard className="metroid-energy">
      <div className="metroid-gauge">
        <Sprite name="etank" shades={metroidShades.energy} />
        <h3>Energy</h3>
        <strong>{currentEnergy === null ? '???' : String(currentEnergy).padStart(3, '0')}</strong>
        <span>/{maxEnergy ?? '?'}</span>
      </div>
      <div className="metroid-tanks">
        {energySegments(state).map((fill, at) => {
          // A segment that is null has no tank behind it and gets a name without a number. The
          // others count from 1, so the first is "Energy segment 1".
          const name = `${fill === null ? 'Unavailable energy' : 'Energy'} segment${fill === null ? '' : ` ${at + 1}`}`
          return (
            // biome-ignore lint/suspicious/noArrayIndexKey: a tank is its place.
            <i key={at} title={name} data-missing={fill === null || undefined}>
              <b style={{ width: `${(fill ?? 0) * 100}%` }} />
            </i>
          )
        })}
      </div>
      <div className="metroid-gauge">
        <Sprite name="missile" shades={metroidShades.missile} />
        <h3>Missiles</h3>
        <strong>{missiles ?? '?'}</strong>
        <span>/{maxMissiles ?? 0}</span>
      </div>
      <div className="metroid-tanks" data-kind="missiles">
        <i>
          <b style={{ width: `${maxMissiles ? Math.min(100, ((missiles ?? 0) / maxMissiles) * 100) : 0}%` }} />
        </i>
      </div>
      <dl className="metroid-facts">
        {Object.entries(facts).map(([name, value]) => (
          <div key={name}>
            <dt>{name}</dt>
            <dd>{value}</dd>
          </div>
        ))}
      </dl>
    </TrackerCard>
  )
}

/**
 * The category selects what is counted in trackedItems, so it must be spelled as it is there.
 * Items of a category that is not listed here get no tile.
 */
const PICKUPS = [
  { category: 'upgrade', name: 'Upgrade', sprite: 'upgrade', shades: metroidShades.upgrade },
  { category: 'energy', name: 'Energy', sprite: 'etank', shades: metroidShades.energy },
  { category: 'missile', name: 'Missile', sprite: 'missile', shades: metroidShades.missile },
]

function PickupsCard({ state }: { state: MetroidState }) {
  // A raised statue is shown as a defeated boss with 1/1. A statue byte that is still null counts
  // as not raised, so the boss is shown as alive until the cartridge's memory has been read.
  const statues = [
    { name: 'Kraid', sprite: 'kraid', shades: metroidShades.kraid, isRaised: isStatueRaised(state.kraidStatue) },
    { name: 'Ridley', sprite: 'ridley', shades: metroidShades.ridley, isRaised: isStatueRaised(state.ridleyStatue) },
  ]
  return (
    <TrackerCard title="Pickups">
      <TrackerTiles columns={5}>
        {PICKUPS.map(({ category, name, sprite, shades }) => {
          const all = state.trackedItems.filter((item) => item.category === category)
          const found = all.filter(({ obtained }) => obtained).length
          const picture = <Sprite name={sprite} shades={shades} />
          return (
            <ItemTile
              key={name}
              name={name}
              picture={picture}
              short={name}
              text={`${found}/${all.length}`}
              isOwned={found > 0}
            />
          )
        })}
        {statues.map(({ name, sprite, shades, isRaised }) => (
          <ItemTile
            key={name}
            name={`${name} ${isRaised ? 'defeated' : 'alive'}`}
            short={name}
            text={`${Number(isRaised)}/1`}
            isOwned={isRaised}
            picture={<Sprite name={sprite} shades={shades} />}
          />
        ))}
      </TrackerTiles>
    </TrackerCard>
  )
}
