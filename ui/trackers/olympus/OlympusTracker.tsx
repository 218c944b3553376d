/*
 * Turns the emulator's memory, or a made-up preview, into one state and lays it out as cards. The
 * view hook decodes and checks the state and says whether choosing is allowed; the selection hook
 * handles weapon and sacred item choices, and a third hook supplies the visited regions. The cards
 * then only read these results and pass clicks back to the selection. Item tables and state lists
 * are matched by position, while selection goes by item id.
 */
import './olympus.css'
import { GamepadButton } from '../../input/inputConfig'
import { BezelFallbackPanel } from '../BezelFallbackPanel'
import { PixelSprite } from '../kit/PixelSprite'
import { ItemTile, SwitchHint, TrackerCard, TrackerPanel, TrackerTiles } from '../kit/TrackerPanel'
import { previewProgress, type TrackerViewProps } from '../kit/TrackerViewProps'
import { useTrackerView } from '../kit/useTrackerView'
import { OlympusGreeceMap } from './OlympusGreeceMap'
import { OlympusHero } from './OlympusHero'
import { olympusShades, olympusSprites } from './olympusSprites'
import { olympusDecode, olympusIsPlausible, olympusPreviewState } from './olympusState'
import {
  OLYMPUS_EQUIPMENT,
  OLYMPUS_REGIONS,
  OLYMPUS_SACRED_ITEMS,
  OLYMPUS_WEAPONS,
  type OlympusItem,
} from './olympusTables'
import { useOlympusItemSelection } from './useOlympusItemSelection'
import { useOlympusVisitedRegions } from './useOlympusVisitedRegions'

const TRACKER_KEY = 'battleOfOlympus'
const ITEM_SIZE = 32
const HEART_SIZE = 24
/**
 * Counted from 1 so that a number can be compared with the amount received: with 2 fragments,
 * hearts 1 and 2 are bright and 3 is faded.
 */
const FRAGMENTS = [1, 2, 3]

/** Follows The Battle of Olympus: what Orpheus carries, and where in Greece he has been. */
export function OlympusTracker(props: TrackerViewProps) {
  // The same progress feeds the preview's state and its visited regions below, so the items and
  // the map show the same point in the game.
  const progress = previewProgress(props, TRACKER_KEY)
  const view = useTrackerView({
    props,
    decoder: olympusDecode,
    isPlausible: olympusIsPlausible,
    preview: () => olympusPreviewState(progress),
  })
  const { state, canChoose, lockedText } = view
  // The state may still be null here. This hook and the next must run before the early return,
  // since React needs the same hooks in the same order on each render.
  const choice = useOlympusItemSelection({ emulator: view.emulator, enabled: canChoose, state })
  // Outside play the first argument is null, so no region is recorded. In a preview the second
  // lists the regions whose `from` has been reached, and otherwise it is null. The `!` relies on
  // the view having a state whenever it is playing.
  const visited = useOlympusVisitedRegions(
    view.isPlaying ? state!.regionId : null,
    view.isPreview ? OLYMPUS_REGIONS.filter(({ from }) => progress >= from).map(({ id }) => id) : null,
  )
  // No state means there is nothing to show as a game, for instance on the title screen, so the
  // plain bezel picture takes the panel's place.
  if (!state) return <BezelFallbackPanel {...props} />

  // The hint about the key needs at least one fragment and no key yet. It disappears as soon as
  // the key is owned.
  const { fragments, keyOwned } = state
  return (
    <TrackerPanel marker="olympus-bezel">
      <OlympusHero state={state} />
      <TrackerCard
        title="Weapons"
        aside={
          <SwitchHint
            button={GamepadButton.R1}
            label="Switch to next weapon"
            disabled={!canChoose}
            onPress={() => choice.cycleWeapon()}
          />
        }
      >
        <TrackerTiles columns={4}>
          {OLYMPUS_WEAPONS.map((weapon, place) => (
            <ItemTile
              key={weapon.id}
              {...tileOf(weapon, state.weapons[place])}
              isSelected={weapon.id === choice.selectedWeapon}
              badge={weapon.sprite === 'staff' && state.weapons[place] && state.staffFire ? 'Fire' : undefined}
              lockedText={lockedText}
              onSelect={() => choice.selectWeapon(weapon.id)}
            />
          ))}
        </TrackerTiles>
      </TrackerCard>
      <TrackerCard
        title="Sacred Items"
        aside={
          <SwitchHint
            button={GamepadButton.L1}
            label="Switch to next sacred item"
            disabled={!canChoose}
            onPress={() => choice.cycleTool()}
          />
        }
      >
        <TrackerTiles columns={5}>
          {OLYMPUS_SACRED_ITEMS.map((sacred, place) => (
            <ItemTile
              key={sacred.id}
              {...tileOf(sacred, state.sacred[place])}
              isSelected={sacred.id === choice.selectedTool}
              lockedText={lockedText}
              onSelect={() => choice.selectTool(sacred.id)}
            />
          ))}
        </TrackerTiles>
      </TrackerCard>
      <TrackerCard title="Equipment" aside={`${state.equipment.filter(Boolean).length} / ${OLYMPUS_EQUIPMENT.length}`}>
        <TrackerTiles columns={6}>
          {OLYMPUS_EQUIPMENT.map((item, place) => (
            <ItemTile key={item.name} {...tileOf(item, state.equipment[place])} />
          ))}
        </TrackerTiles>
      </TrackerCard>
      <TrackerCard className="olympus-fragments">
        <div className="min-w-0 flex-1">
          <h3>Fragments of Love</h3>
          <p>
            {fragments} of {FRAGMENTS.length} from the Nymphs
            {fragments > 0 && !keyOwned && ' · one buys the key in Athens'}
          </p>
        </div>
        {FRAGMENTS.map((number) => (
          <span
            key={number}
            title={`Fragment ${number}${number <= fragments ? ' — received' : ''}`}
            data-faded={number > fragments || undefined}
          >
            <PixelSprite set={olympusSprites} name="heart" size={HEART_SIZE} shades={olympusShades.pink} />
          </span>
        ))}
      </TrackerCard>
      <TrackerCard title="Greece" aside={`${visited.size} / ${OLYMPUS_REGIONS.length} visited`}>
        <OlympusGreeceMap regionId={state.regionId} visited={visited} />
      </TrackerCard>
    </TrackerPanel>
  )
}

/**
 * The caller picks the ownership flag by the item's place in its table. A list shorter than the
 * table gives undefined there, which the default turns into not owned.
 */
const tileOf = ({ name, short, sprite, palette }: OlympusItem, isOwned = false) => ({
  name,
  short,
  isOwned,
  picture: <PixelSprite set={olympusSprites} name={sprite} size={ITEM_SIZE} shades={olympusShades[palette]} />,
})
