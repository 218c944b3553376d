/*
 * Picks what stands beside the running game: the tracker registered for its RetroAchievements id,
 * fitted into a bezel, or the achievement column. The caller's fallback comes first, when there is
 * neither a file hash nor an id to go by.
 */
import { type ReactNode, useMemo } from 'react'
import { gameLogoUrl } from '../../library/cards/GameAssetSelect'
import { useGameDetailsStore } from '../../state/gameDetails/GameDetailsStore'
import { BezelFit } from '../../trackers/BezelFit'
import { bezelArtUrl } from '../../trackers/bezelArtUrl'
import { getTrackerRegistration } from '../../trackers/trackerRegistry'
import { useRunningRaGame } from '../achievements/useRunningRaGame'
import { coreMemoryView } from '../memory/coreMemory'
import { useWebEmulator } from '../session/WebEmulatorSession'
import { RaProgressColumn } from './RaProgressColumn'

interface DynamicGameBezelProps {
  /** For a game that nothing is known of to look it up by. */
  noFileHashFallback?: ReactNode
}

/** The running game's tracker; its achievements where there is none, or where the core hides its memory. */
export function DynamicGameBezel({ noFileHashFallback = null }: DynamicGameBezelProps) {
  const session = useWebEmulator()
  const emulator = session?.emulator ?? null
  const game = useGameDetailsStore((state) => state.game)
  const { raGameId } = useRunningRaGame()
  // A probe: null means that the core gives no view of its memory. It is repeated for another
  // emulator, not at each render.
  const hasDirectMemory = useMemo(() => emulator !== null && coreMemoryView(emulator, 0, 1) !== null, [emulator])
  const tracker = getTrackerRegistration(raGameId)

  // The returns stay below the hooks, which React needs in the same order at each render.
  if (!session?.userFile?.fileHash && !raGameId) return noFileHashFallback
  // Only an explicit `false` frees a tracker from the need for memory. One that leaves the setting
  // out gives way to the column.
  if (!tracker || (tracker.requiresDirectMemory !== false && !hasDirectMemory)) return <RaProgressColumn />
  return (
    <BezelFit>
      <tracker.component
        emulator={emulator}
        pollMs={tracker.pollMs}
        bezelImageUrl={bezelArtUrl(game)}
        logoThumbUrl={gameLogoUrl(game)}
      />
    </BezelFit>
  )
}
