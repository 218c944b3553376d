/*
 * Draws the side panel for Rygar from one decoded state, which comes from the running game or, in
 * a preview, from a progress figure. useTrackerView delivers that state, and without one the
 * fallback panel takes the panel's place. Hit points are turned into segments before they reach a
 * meter, so its numbers count segments and not the raw bytes. Stats reads the experience field in
 * two ways, depending on whether the state is a preview.
 */
import './rygar.css'
import { BezelFallbackPanel } from '../BezelFallbackPanel'
import { useBezelArtUrl } from '../bezelArtUrl'
import { clampRound } from '../kit/flagBits'
import { PixelSprite } from '../kit/PixelSprite'
import { ItemTile, TrackerCard, TrackerPanel, TrackerTiles } from '../kit/TrackerPanel'
import { previewProgress, type TrackerViewProps } from '../kit/TrackerViewProps'
import { useTrackerView } from '../kit/useTrackerView'
import { rygarSprites } from './rygarSprites'
import {
  RYGAR_ITEMS,
  RYGAR_SEGMENTS_MAX,
  type RygarState,
  rygarDecode,
  rygarHpSegments,
  rygarIsLive,
  rygarLastMissing,
  rygarPreviewState,
} from './rygarState'

const PREVIEW_PROGRESS = 45
/**
 * Both the limit of the clamp and the number of pips. rygarIsLive accepts the same 0 to 8, so the
 * two have to change together.
 */
const MIND_MAX = 8
const ITEM_SIZE = 64
const ICON_SIZE = 32

/** Follows Rygar: his strength, and the seven items that open the way. */
export function RygarTracker(props: TrackerViewProps) {
  const { state, isPreview } = useTrackerView({
    props,
    decoder: rygarDecode,
    isPlausible: rygarIsLive,
    preview: () => rygarPreviewState(previewProgress(props, 'rygar', PREVIEW_PROGRESS)),
  })
  const art = useBezelArtUrl(props.bezelImageUrl)
  // Has to stay below the hooks, since React needs the same hooks in the same order at each
  // render, with a state or without.
  if (!state) return <BezelFallbackPanel {...props} />

  // The names of both rows must be spelled as in RYGAR_ITEMS, or an item is counted here while its
  // tile is not marked as owned.
  const owned = new Set([...state.topRowItems, ...state.bottomRowItems])
  const mind = clampRound(state.mind ?? 0, 0, MIND_MAX)
  // At 45 percent hp 10 and maxHp 14 make the heart read 5/7: five pips full, two empty, five
  // beyond. Mind 3 there gets the maximum round(4.29) = 4.
  return (
    <TrackerPanel marker="rygar-bezel" backgroundUrl={art}>
      <Stats state={state} isPreview={isPreview} />
      <TrackerCard>
        <Meter
          icon="heart"
          label="HP"
          value={rygarHpSegments(state.hp ?? 0)}
          max={rygarHpSegments(state.maxHp ?? 0)}
          pips={RYGAR_SEGMENTS_MAX}
        />
        <Meter
          icon="mind"
          label="Mind"
          value={mind}
          // The preview's mind is seven tenths of what he has.
          max={isPreview ? Math.min(MIND_MAX, Math.round(mind / 0.7)) : MIND_MAX}
          pips={MIND_MAX}
        />
      </TrackerCard>
      <TrackerCard
        title="Items"
        aside={
          <>
            <strong>{owned.size}</strong>/{RYGAR_ITEMS.length}
          </>
        }
      >
        <TrackerTiles columns={3}>
          {RYGAR_ITEMS.map(({ name, sprite }) => (
            <ItemTile
              key={name}
              name={name}
              short={name}
              isOwned={owned.has(name)}
              isSelected
              picture={<PixelSprite set={rygarSprites} name={sprite} size={ITEM_SIZE} />}
            />
          ))}
        </TrackerTiles>
      </TrackerCard>
    </TrackerPanel>
  )
}

function Stats({ state, isPreview }: { state: RygarState; isPreview: boolean }) {
  const { tone, last, maxHp, attackAssailCount } = state
  const isMax = last !== null && maxHp !== null && rygarHpSegments(maxHp) >= RYGAR_SEGMENTS_MAX
  // In a game `last` is the experience gained, so the missing part is worked out: 40 with three
  // segments leaves 48 - 40 = 8. In a preview `last` already is the number to show. Null becomes
  // an empty text.
  const shown = isMax ? null : isPreview ? last : rygarLastMissing(state)
  return (
    <TrackerCard className="rygar-stats">
      <Stat value={tone ?? '?'} label="Tone" />
      <Stat
        value={shown ?? ''}
        label={`Last${isMax ? ' (Max)' : ''}`}
        title="Last (XP) — gains HP segments at 48, 96, 192..."
      />
      <Stat value={attackAssailCount ?? '?'} label="Assault" />
    </TrackerCard>
  )
}

const Stat = ({ value, label, title }: { value: number | string; label: string; title?: string }) => (
  <div title={title}>
    <strong>{value}</strong>
    <span>{label}</span>
  </div>
)

interface MeterProps {
  icon: string
  label: string
  value: number
  max: number
  pips: number
}

/**
 * The test for `value` comes first, so a pip below it is full even if it lies past `max`. `icon`
 * is both the sprite's name and the hook for the styles.
 */
const Meter = ({ icon, label, value, max, pips }: MeterProps) => (
  <div className="rygar-meter" data-kind={icon}>
    <PixelSprite set={rygarSprites} name={icon} size={ICON_SIZE} />
    <div className="min-w-0 flex-1">
      <header>
        {label}
        <span>
          <strong>{value}</strong>/{max}
        </span>
      </header>
      <div className="rygar-pips">
        {Array.from({ length: pips }, (_, pip) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the pips are a fixed row.
          <i key={pip} data-pip={pip < value ? 'full' : pip >= max ? 'beyond' : 'empty'} />
        ))}
      </div>
    </div>
  </div>
)
