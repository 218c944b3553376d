import { type ReactNode, Suspense, useLayoutEffect, useMemo } from 'react'
import { gameLogoUrl } from '../game/GameAssetSelect'
import { InputSuppressionContext } from '../input/inputSuppression'
import { ErrorBoundary } from '../kit/ErrorBoundary'
import { useGameDetailsStore } from '../state/gameDetails/GameDetailsStore'
import { RaProgressColumn } from '../webEmulator/achievements/RaProgressColumn'
import { useRunningRaGame } from '../webEmulator/achievements/useRunningRaGame'
import { coreMemoryView } from '../webEmulator/memory/coreMemory'
import { memoryReadOnlySet } from '../webEmulator/memory/memoryAccess'
import { useWebEmulator } from '../webEmulator/session/WebEmulatorSession'
import { BezelFallbackPanel } from './BezelFallbackPanel'
import { BezelFit } from './BezelFit'
import { bezelArtUrl } from './bezelArtUrl'
import { TrackerReadOnlyContext } from './kit/trackerReadOnly'
import { getTrackerRegistration } from './trackerRegistry'

interface DynamicGameBezelProps {
  /** Shown for a game with neither a file hash nor a RetroAchievements id to look it up by. */
  noFileHashFallback?: ReactNode
}

/** The running game's tracker; its achievements where there is none, or where the core hides its memory. */
export function DynamicGameBezel({ noFileHashFallback = null }: DynamicGameBezelProps) {
  const session = useWebEmulator()
  const emulator = session?.emulator ?? null
  const game = useGameDetailsStore((state) => state.game)
  const { raGameId } = useRunningRaGame()
  const hasDirectMemory = useMemo(() => emulator !== null && coreMemoryView(emulator, 0, 1) !== null, [emulator])
  const tracker = getTrackerRegistration(raGameId)
  const isReadOnly = session?.retroAchievementsHardcore ?? false
  useLayoutEffect(() => {
    if (emulator) memoryReadOnlySet(emulator, isReadOnly)
  }, [emulator, isReadOnly])

  if (!session?.userFile?.fileHash && !raGameId) return noFileHashFallback
  if (!tracker || (tracker.requiresDirectMemory !== false && !hasDirectMemory)) return <RaProgressColumn />
  const art = { bezelImageUrl: bezelArtUrl(game), logoThumbUrl: gameLogoUrl(game) }
  return (
    <BezelFit>
      <Suspense fallback={<BezelFallbackPanel {...art} />}>
        <InputSuppressionContext value={session?.emulatorPaused ?? false}>
          <TrackerReadOnlyContext value={isReadOnly}>
            {/* Whatever a tracker makes of memory or stored data, the game beside it goes on. */}
            <ErrorBoundary resetKey={emulator} fallback={() => <BezelFallbackPanel {...art} />}>
              <tracker.component emulator={emulator} autoPoll pollMs={tracker.pollMs} {...art} />
            </ErrorBoundary>
          </TrackerReadOnlyContext>
        </InputSuppressionContext>
      </Suspense>
    </BezelFit>
  )
}
