import './player.css'
import { useEffect, useLayoutEffect, useRef } from 'react'
import type { Id } from '../../../common/records'
import { ChallengeAuthorProvider } from '../../challengeAuthor/ChallengeAuthorProvider'
import { buttonFocusKeep } from '../../input/buttonFocusKeep'
import { useGamepad } from '../../input/GamepadProvider'
import { pointerIdleMark } from '../../input/pointerIdleMark'
import { useGameDetailsStore } from '../../state/gameDetails/GameDetailsStore'
import { usePlayerSession } from '../../webEmulator/panels/usePlayerSession'
import { SideColumnRegion } from '../column/SideColumnRegion'
import { sideColumnChoose } from '../column/SideColumnStore'
import { useSideColumn } from '../column/useSideColumn'
import { GameLoadingOverlay } from './GameLoadingOverlay'
import { PlayerControls } from './PlayerControls'
import { PlayerTrouble } from './PlayerTrouble'
import { playerTroubleFind } from './playerTroubleFind'
import { usePictureFit } from './usePictureFit'

interface WebEmulatorPlayerProps {
  gameId: Id | null
  userFileId: Id | null
}

/**
 * The running game with its panels, hints and side column. It hands its canvas to the session in `WebEmulatorProvider`,
 * which launches, saves and ends the game. In a challenge there is only the game's picture.
 */
export function WebEmulatorPlayer({ gameId, userFileId }: WebEmulatorPlayerProps) {
  const session = usePlayerSession()
  const { emulator, loading, userFile, challengeMode, emulatorPaused, emulatorExit } = session
  const details = useGameDetailsStore()
  const trouble = loading ? null : playerTroubleFind({ session, gameId, userFileId, details })

  const rootRef = useRef<HTMLDivElement>(null)
  const canvasRef = useRef<HTMLCanvasElement>(null)
  const { canvasSet } = session
  // biome-ignore lint/correctness/useExhaustiveDependencies: another file has another canvas.
  useLayoutEffect(() => {
    canvasSet(canvasRef.current)
    return () => canvasSet(null)
  }, [canvasSet, userFileId])
  const side = useSideColumn()
  const fit = usePictureFit(rootRef, canvasRef, emulator, userFile?.systemCode, side)
  // The next game starts with its default column.
  useEffect(() => () => sideColumnChoose(undefined), [])
  const isPictureShown = fit !== null && !loading && !trouble
  const isReady = isPictureShown && emulator !== null && details.game !== null && session.serverIsRunning === true

  const { bus } = useGamepad()
  useEffect(() => pointerIdleMark(bus), [bus])
  // After a press on a button, the button would get the keys that are meant for the game.
  useEffect(() => {
    if (emulator && !emulatorPaused) canvasRef.current?.focus({ preventScroll: true })
  }, [emulator, emulatorPaused])

  // A challenge's screen has a <main> of its own around the player.
  const Picture = challengeMode ? 'div' : 'main'
  return (
    <ChallengeAuthorProvider
      gameId={details.game?.id ?? ''}
      systemCode={userFile?.systemCode}
      romHash={userFile?.fileHash ?? ''}
      active={side.column?.id === 'challengeAuthor' && details.game !== null}
    >
      {/* biome-ignore lint/a11y/noStaticElementInteractions: nothing happens here, the game only keeps the keys. */}
      <div
        ref={rootRef}
        data-web-emulator-root
        className="player-root"
        data-hidden={!isPictureShown || undefined}
        onMouseDown={buttonFocusKeep}
      >
        <SideColumnRegion width={fit?.columnWidth ?? 0} />
        <Picture className="player-picture" style={fit?.picture ?? { width: 0, height: 0 }}>
          {/* Each launch has a new canvas: one that another core has drawn on may be of no use to it. */}
          <canvas key={userFileId} ref={canvasRef} id="game-player-canvas" tabIndex={-1} />
        </Picture>
      </div>
      {!challengeMode && <PlayerControls gameId={gameId} isReady={isReady} />}
      {!isPictureShown && !trouble && (
        <GameLoadingOverlay
          progress={loading ? session.loadingProgress : null}
          label={loading ? session.loadingLabel : null}
          onExit={emulatorExit}
        />
      )}
      {trouble && <PlayerTrouble {...trouble} onExit={emulatorExit} />}
    </ChallengeAuthorProvider>
  )
}
