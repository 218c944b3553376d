/*
 * Lays out the tracker panel: the items for the B button, the equipment, the Triforce and the map.
 * `useTrackerView` supplies the decoded state, or a made-up one for a preview, and `useSlotCycle`
 * adds the chosen slot and the way to change it. What a tile looks like follows from `tierOf`,
 * which finds the best version of an item that the player holds. Until there is a state, a
 * fallback panel takes the place of all this.
 */
import './zelda.css'
import { GamepadButton } from '../../input/inputConfig'
import { BezelFallbackPanel } from '../BezelFallbackPanel'
import type { Shades } from '../kit/letterSprite'
import { PixelSprite } from '../kit/PixelSprite'
import { ItemTile, SwitchHint, TrackerCard, TrackerPanel, TrackerTiles } from '../kit/TrackerPanel'
import { previewProgress, type TrackerViewProps } from '../kit/TrackerViewProps'
import { useTrackerView } from '../kit/useTrackerView'
import { useSlotCycle } from './useSlotCycle'
import { ZeldaMapCard } from './ZeldaMapCard'
import { ZeldaTriforceCard } from './ZeldaTriforceCard'
import { zeldaSprites } from './zeldaSprites'
import { type ZeldaState, zeldaDecode, zeldaIsLive, zeldaPreviewState } from './zeldaState'
import { SLOT, ZELDA_B_ITEMS, ZELDA_EQUIPMENT, type ZeldaCard } from './zeldaTables'

const PREVIEW_PROGRESS = 38
const SPRITE_SIZE = 32

/** Follows The Legend of Zelda: what Link carries, and where in Hyrule he has been. */
export function ZeldaTracker(props: TrackerViewProps) {
  const view = useTrackerView({
    props,
    decoder: zeldaDecode,
    isPlausible: zeldaIsLive,
    // Passed as a function, so that the hook decides whether a preview state is built.
    preview: () => zeldaPreviewState(previewProgress(props, 'zelda1', PREVIEW_PROGRESS)),
  })
  const { state, canChoose, lockedText } = view
  // Must stay above the return for a missing state: hooks may not be skipped on some renders, and
  // this one copes with a null state.
  const { slot, cycle } = useSlotCycle(view)
  if (!state) return <BezelFallbackPanel {...props} />

  // Letter and potion share one card, so either slot selects it.
  const isChosen = (card: ZeldaCard) => slot === card.slot || (card.slot === SLOT.potion && slot === SLOT.letter)
  // The player must own the item as well. The slot falls back to 0 when none was read, and an
  // empty slot must not light up a card.
  const chosen = ZELDA_B_ITEMS.find((card) => isChosen(card) && tierOf(card, state) >= 0)
  return (
    <TrackerPanel marker="zelda1-bezel">
      <TrackerCard title="Items">
        <TrackerTiles columns={4}>
          {ZELDA_B_ITEMS.map((card) => {
            // Arrows cannot be used without the bow, so their tile then names what is lacking and
            // is not marked as selected.
            const isLacking = card.slot === SLOT.arrow && !state.inventory.includes('bow')
            // Only bombs have a count, such as "4/8"; numbers that are not known are shown as 0.
            const count = card.slot === SLOT.bombs ? `${state.bombs ?? 0}/${state.maxBombs ?? 0}` : undefined
            return (
              <CardTile
                key={card.name}
                card={card}
                state={state}
                count={count}
                lockedText={lockedText}
                lackingText={isLacking ? 'needs Bow' : undefined}
                isSelected={!isLacking && card === chosen}
              />
            )
          })}
        </TrackerTiles>
        <footer className="zelda-cycle">
          <SwitchHint
            button={GamepadButton.L1}
            label="Previous item"
            text=""
            disabled={!canChoose}
            onPress={() => cycle(-1)}
          />
          /
          <SwitchHint
            button={GamepadButton.R1}
            label="Next item"
            text=""
            disabled={!canChoose}
            onPress={() => cycle(1)}
          />
          cycle items: <b>{chosen ? chosen.tiers[tierOf(chosen, state)]!.name : '—'}</b>
        </footer>
      </TrackerCard>
      <TrackerCard title="Equipment">
        <TrackerTiles columns={5}>
          {ZELDA_EQUIPMENT.map((card) => (
            <CardTile key={card.name} card={card} state={state} />
          ))}
        </TrackerTiles>
      </TrackerCard>
      <ZeldaTriforceCard state={state} />
      <ZeldaMapCard state={state} isPreview={view.isPreview} />
    </TrackerPanel>
  )
}

/** Which of its items the player has; -1 for none. */
function tierOf({ slot, tiers }: ZeldaCard, { inventory, bombs }: ZeldaState): number {
  // Bombs go by their number and not by the inventory: 4 bombs give tier 0, none or an unknown
  // number gives -1.
  if (slot === SLOT.bombs) return (bombs ?? 0) > 0 ? 0 : -1
  // Tiers are searched from the end, so the highest one held wins. A tier without an id can never
  // match.
  return tiers.findLastIndex(({ id }) => id !== undefined && inventory.includes(id))
}

interface CardTileProps {
  card: ZeldaCard
  state: ZeldaState
  count?: string
  lackingText?: string
  isSelected?: boolean
  lockedText?: string | null
}

/**
 * Draws one item at the tier that is held. With tier 1 of three, the second name and picture are
 * used and two pips are full, as `at <= tier` holds for 0 and 1.
 */
function CardTile({ card, state, count, lackingText, isSelected, lockedText }: CardTileProps) {
  const tier = tierOf(card, state)
  // An item that is not owned has tier -1 and borrows the picture of its first tier, so a card
  // needs at least one. A tier without a sprite of its own uses the card's.
  const { name, sprite = card.sprite, shades } = card.tiers[Math.max(0, tier)]!
  const isOwned = tier >= 0
  return (
    <ItemTile
      name={isOwned && lackingText ? `${name} (${lackingText})` : name}
      short={isOwned ? name : card.name}
      isOwned={isOwned}
      isSelected={isSelected}
      badge={isSelected ? 'B' : undefined}
      lockedText={lockedText}
      text={count && (isOwned ? count : '—')}
      picture={
        <>
          <Sprite name={sprite} shades={shades} isFaint={isOwned && lackingText !== undefined} />
          {card.tiers.length > 1 && (
            <span className="zelda-pips">
              {card.tiers.map((each, at) => (
                <i key={each.name} data-full={at <= tier || undefined} />
              ))}
            </span>
          )}
        </>
      }
    />
  )
}

/**
 * Faint is for an item that is owned but cannot be used yet, which is not the same as a missing
 * one.
 */
const Sprite = ({ name, shades, isFaint }: { name: string; shades: Shades; isFaint: boolean }) => (
  <PixelSprite
    set={zeldaSprites}
    name={name}
    size={SPRITE_SIZE}
    shades={shades}
    className={isFaint ? 'opacity-50' : ''}
  />
)
