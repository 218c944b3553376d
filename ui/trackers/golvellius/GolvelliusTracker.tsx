/*
 * Turns the memory of the running game, or a made-up preview, into the panel with its cards and
 * the full map. The decoded state comes first; the visited screens, the map and the map's opening
 * all depend on it.
 */
import './golvellius.css'
import { useGameDetailsStore } from '../../state/gameDetails/GameDetailsStore'
import { BezelFallbackPanel } from '../BezelFallbackPanel'
import { useFullMap } from '../kit/map/FullMap'
import { useDynamicBezelMap } from '../kit/map/useDynamicBezelMap'
import { TrackerPanel } from '../kit/TrackerPanel'
import { previewProgress, type TrackerViewProps } from '../kit/TrackerViewProps'
import { useTrackerView } from '../kit/useTrackerView'
import {
  GolvelliusDemonsCard,
  GolvelliusEquipmentCard,
  GolvelliusHeaderCard,
  GolvelliusRingsCard,
} from './GolvelliusCards'
import { GolvelliusFullMap } from './GolvelliusFullMap'
import { golvelliusDecode, golvelliusPreviewState, isGolvelliusStateValid } from './golvelliusState'
import { useGolvelliusVisitedScreens } from './useGolvelliusVisitedScreens'

const PREVIEW_PROGRESS = 45

/** Follows Golvellius: what Kelesis carries, whom she has defeated, and on a key all of the valley. */
export function GolvelliusTracker(props: TrackerViewProps) {
  const progress = previewProgress(props, 'golvellius', PREVIEW_PROGRESS)
  const { state, isPreview, isPlaying } = useTrackerView({
    props,
    decoder: golvelliusDecode,
    isPlausible: isGolvelliusStateValid,
    // The same progress also goes to the full map, so that the cards and the uncovered screens
    // tell of the same point in the game.
    preview: () => golvelliusPreviewState(progress),
  })
  // Hooks have to run on each render, so this one is called without a state too, with -1 for the
  // screen.
  const visited = useGolvelliusVisitedScreens(state?.screen ?? -1, isPlaying)
  const playedId = useGameDetailsStore(({ game }) => game?.id)
  const gameId = isPreview ? ipc.golvelliusGameId : playedId
  const { map } = useDynamicBezelMap({ gameId, enabled: state !== null })
  const whole = useFullMap(map !== null, state !== null)
  // Must stay below the hooks, or their order would change once a state arrives.
  if (!state) return <BezelFallbackPanel {...props} />
  return (
    <TrackerPanel marker="golvellius-bezel">
      <GolvelliusHeaderCard state={state} hasMap={whole.canOpen} />
      <GolvelliusEquipmentCard state={state} />
      <GolvelliusDemonsCard state={state} />
      <GolvelliusRingsCard state={state} />
      {whole.isOpen && map && (
        <GolvelliusFullMap
          map={map}
          state={state}
          progress={progress}
          visited={isPreview ? null : visited}
          onClose={whole.close}
        />
      )}
    </TrackerPanel>
  )
}
