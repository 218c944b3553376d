/*
 * Draws the panel for SpellCaster from one state, decoded from the game's memory or made up for a
 * preview. The same state feeds the spell hook, the run's progress and the stage of the journey,
 * and the cards below only display what they are handed. Choosing and casting go through the
 * hook's handlers, which are passed on to the spell card. The lists of owned things are matched to
 * their tables by position.
 */
import './spellCaster.css'
import { BezelFallbackPanel } from '../BezelFallbackPanel'
import type { Shades } from '../kit/letterSprite'
import { PixelSprite } from '../kit/PixelSprite'
import { ItemTile, TrackerCard, TrackerPanel, TrackerRoute, TrackerTiles } from '../kit/TrackerPanel'
import { previewProgress, type TrackerViewProps } from '../kit/TrackerViewProps'
import { useTrackerView } from '../kit/useTrackerView'
import { SpellCasterSpellCard } from './SpellCasterSpellCard'
import { BRONZE, STEEL, spellCasterSprites } from './spellCasterSprites'
import {
  ENERGY_MAX,
  type SpellCasterState,
  STRENGTH_MAX,
  spellCasterDecode,
  spellCasterIsAction,
  spellCasterIsAdventure,
  spellCasterIsValid,
  spellCasterJourneyIndex,
  spellCasterPreviewState,
  spellCasterRunProgress,
  strengthCapPreview,
} from './spellCasterState'
import {
  type Piece,
  SPELLCASTER_ARMOR,
  SPELLCASTER_JOURNEY,
  SPELLCASTER_QUEST_ITEMS,
  SPELLCASTER_WEAPONS,
} from './spellCasterTables'
import { useSpellCasterSpells } from './useSpellCasterSpells'

/**
 * Must equal the `trackerKey` of the preview page's entry, since both the progress and the
 * adventure switch are looked up under it.
 */
const TRACKER_KEY = 'spellCaster'
const PREVIEW_PROGRESS = 40
const ITEM_SIZE = 32

/** Follows SpellCaster: Kane's strength and things, and the spells that he can cast from here. */
export function SpellCasterTracker(props: TrackerViewProps) {
  const progressPreview = previewProgress(props, TRACKER_KEY, PREVIEW_PROGRESS)
  // Only a literal true counts, so a missing extension or setting gives the action preview.
  const isAdventurePreview = props.bezelExtensions?.[TRACKER_KEY]?.adventurePreview === true
  const { state, isPreview, emulator, canChoose, lockedText } = useTrackerView({
    props,
    decoder: spellCasterDecode,
    isPlausible: spellCasterIsValid,
    preview: () => spellCasterPreviewState(progressPreview, isAdventurePreview),
  })
  // Called before the test for a missing state, because hooks may not be skipped; the hook
  // therefore has to cope with a null state.
  const spells = useSpellCasterSpells({ emulator, enabled: canChoose, state })
  if (!state) return <BezelFallbackPanel {...props} />

  // A preview takes the slider's figure as it is; in a game the progress is derived from what he
  // owns and where he is.
  const progress = isPreview ? progressPreview : spellCasterRunProgress(state)
  // An index from 0, which is why the journey card adds 1. It has to lie within
  // SPELLCASTER_JOURNEY, as the name is read from there without a check.
  const stage = spellCasterJourneyIndex(state, progress)
  // Counts what he has now, not what he has ever found: the preview carries four things at 40
  // percent and one at 44.
  const carried = state.quest.filter(Boolean).length
  // Casting needs more than choosing: `canChoose` and, in a game, an action scene. A preview skips
  // the test of the scene. The strength bar's maximum grows with the preview's progress but is
  // fixed in a game.
  return (
    <TrackerPanel marker="spellcaster-bezel">
      <KaneCard
        state={state}
        location={SPELLCASTER_JOURNEY[stage]!.name}
        strengthCap={isPreview ? strengthCapPreview(progressPreview) : STRENGTH_MAX}
      />
      <SpellCasterSpellCard
        energy={state.energy ?? 0}
        {...spells}
        canChoose={canChoose}
        canCast={canChoose && (isPreview || spellCasterIsAction(state.mode))}
        lockedText={lockedText}
      />
      <TrackerCard className="spellcaster-gear">
        <Gear title="Attack" pieces={SPELLCASTER_WEAPONS} owned={state.weapons} shades={STEEL} />
        <Gear title="Defense" pieces={SPELLCASTER_ARMOR} owned={state.armor} shades={BRONZE} />
      </TrackerCard>
      <TrackerCard
        className="spellcaster-quest"
        title="Quest Items"
        aside={
          <>
            <strong>{carried}</strong> carried
          </>
        }
      >
        <TrackerTiles columns={4}>
          {SPELLCASTER_QUEST_ITEMS.map((item, at) => (
            <Item key={item.name} piece={item} isOwned={state.quest[at]!} shades={item.shades} />
          ))}
        </TrackerTiles>
      </TrackerCard>
      <TrackerCard
        title="Journey"
        aside={
          <>
            <strong>{stage + 1}</strong> / {SPELLCASTER_JOURNEY.length}
          </>
        }
      >
        <TrackerRoute stages={SPELLCASTER_JOURNEY} current={stage} />
      </TrackerCard>
    </TrackerPanel>
  )
}

interface KaneCardProps {
  state: SpellCasterState
  location: string
  /**
   * The full length of the strength bar, also written beside it; it must be above 0, because the
   * bar divides by it.
   */
  strengthCap: number
}

function KaneCard({ state: { mode, strength, energy }, location, strengthCap }: KaneCardProps) {
  const isAdventure = spellCasterIsAdventure(mode)
  return (
    <TrackerCard className="kane-card">
      <header>
        <h2>
          Kane <span>{location}</span>
        </h2>
        <span className="kane-mode" data-adventure={isAdventure || undefined}>
          {isAdventure ? 'Adventure' : 'Action'}
        </span>
      </header>
      <Bar label="STRENGTH" value={strength ?? 0} max={strengthCap} />
      <Bar label="ENERGY" value={energy ?? 0} max={ENERGY_MAX} />
    </TrackerCard>
  )
}

/**
 * The width stops at 100 percent while the number does not: 120 of 100 fills the bar and still
 * reads "120 / 100". The label is also the `data-kind` for the styles.
 */
const Bar = ({ label, value, max }: { label: string; value: number; max: number }) => (
  <div className="kane-bar" data-kind={label}>
    <span>{label}</span>
    <div>
      <i style={{ width: `${Math.min(100, (100 * value) / max)}%` }} />
    </div>
    <span>
      <strong>{value}</strong> / {max}
    </span>
  </div>
)

interface GearProps {
  title: string
  pieces: readonly Piece[]
  /**
   * Runs parallel to `pieces`: entry 2 tells of piece 2. A new piece needs its flag at the same
   * place in the decoded state.
   */
  owned: readonly boolean[]
  shades: Shades
}

const Gear = ({ title, pieces, owned, shades }: GearProps) => (
  <section>
    <header className="tracker-card-head">
      <h3>{title}</h3>
      <span className="tracker-card-aside">
        <strong>{owned.filter(Boolean).length}</strong> / {pieces.length}
      </span>
    </header>
    <TrackerTiles columns={4}>
      {pieces.map((piece, at) => (
        <Item key={piece.name} piece={piece} isOwned={owned[at]!} shades={shades} />
      ))}
    </TrackerTiles>
  </section>
)

/**
 * Passes no `onSelect`, so weapons, armor and quest items are for looking at only, unlike the
 * spell tiles. Without `shades` the prop is simply undefined.
 */
const Item = ({ piece: { name, sprite }, ...item }: { piece: Piece; isOwned: boolean; shades?: Shades }) => (
  <ItemTile
    name={name}
    short={name}
    isOwned={item.isOwned}
    picture={<PixelSprite set={spellCasterSprites} name={sprite} size={ITEM_SIZE} shades={item.shades} />}
  />
)
