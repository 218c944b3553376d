import './player.css'
import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react'
import type { Id } from '../../../common/records'
import { buttonFocusKeep } from '../../input/buttonFocusKeep'
import { useGamepad } from '../../input/GamepadProvider'
import { pointerIdleMark } from '../../input/pointerIdleMark'
import { useInputScope } from '../../input/useInputScope'
import { useGameShown } from '../../state/gameDetails/useGameShown'
import { RaNotices } from '../achievements/RaNotices'
import { SideColumnRegion } from '../column/SideColumnRegion'
import { sideColumnChoose } from '../column/SideColumnStore'
import { useSideColumn } from '../column/useSideColumn'
import { ConfirmPanel } from '../panels/ConfirmPanel'
import { useIsGameCovered } from '../panels/gameCover'
import { usePlayerSession } from '../panels/usePlayerSession'
import { GameLoadingOverlay } from './GameLoadingOverlay'
import { GameOptionsBar } from './GameOptionsBar'
import { PlayerHintBar } from './PlayerHintBar'
import { PlayerTrouble } from './PlayerTrouble'
import { usePlayerOptions } from './playerOptions'
import { playerTroubleFind } from './playerTroubleFind'
import { useHintsShown } from './useHintsShown'
import { usePictureFit } from './usePictureFit'
import { useQuickSaveChord } from './useQuickSaveChord'

interface WebEmulatorPlayerProps {
  gameId: Id | null
  userFileId: Id | null
}

/** The panel that is open over the game: the options bar, or one that it has opened. */
type Overlay = 'bar' | (string & {})

/** The game resumes this late, so that it does not see the press that closed the last panel. */
const RESUME_AFTER_MS = 200

/**
 * The running game with its panels, hints and side column. It hands its canvas to the session in `WebEmulatorProvider`,
 * which launches, saves and ends the game.
 */
export function WebEmulatorPlayer({ gameId, userFileId }: WebEmulatorPlayerProps) {
  const session = usePlayerSession()
  const { emulator, loading, userFile, retroAchievementsHardcore, exitQuestion, gameStateSaveManual, emulatorExit } =
    session
  const details = useGameShown(gameId)
  const trouble = loading ? null : playerTroubleFind({ session, gameId, userFileId, details })

  const rootRef = useRef<HTMLDivElement>(null)
  const canvasRef = useRef<HTMLCanvasElement>(null)
  const { canvasSet } = session
  // biome-ignore lint/correctness/useExhaustiveDependencies: another file has another canvas.
  useLayoutEffect(() => {
    canvasSet(canvasRef.current)
    return () => canvasSet(null)
  }, [canvasSet, userFileId])
  const fit = usePictureFit(rootRef, canvasRef, emulator, userFile?.systemCode, useSideColumn())
  // The next game starts with its default column.
  useEffect(() => () => sideColumnChoose(undefined), [])
  const isPictureShown = fit !== null && !loading && !trouble
  const isReady = isPictureShown && emulator !== null && details.game !== null && session.serverIsRunning === true

  const [overlay, setOverlay] = useState<Overlay | null>(null)
  const close = () => setOverlay(null)
  const isTrackerOpen = useIsGameCovered()
  const isCovered = overlay !== null || exitQuestion !== null || isTrackerOpen
  usePauseWhile(isCovered, canvasRef)

  const { bus } = useGamepad()
  useEffect(() => pointerIdleMark(bus), [bus])

  const quickSave = useQuickSaveChord({
    systemCode: userFile?.systemCode,
    enabled: isReady && !isCovered && !retroAchievementsHardcore,
    onSave: gameStateSaveManual,
    onOpenStates: () => setOverlay('states'),
  })
  useInputScope((action, device, isRepeat) => {
    if (!isReady) return false
    const isMine = action === 'audioPlayerToggle' || action === 'statesOpen' || action === 'pageNext'
    if (!isMine || isRepeat) return isMine
    if (action !== 'audioPlayerToggle')
      return retroAchievementsHardcore || quickSave.handleQuickSaveAction(action, device)
    setOverlay('bar')
    return true
  })

  const areHintsShown = useHintsShown(isReady && !isCovered)
  const option = usePlayerOptions().find(({ id }) => id === overlay)
  return (
    <>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: nothing happens here, the game only keeps the keys. */}
      <div
        ref={rootRef}
        data-web-emulator-root
        className="player-root"
        data-hidden={!isPictureShown || undefined}
        onMouseDown={buttonFocusKeep}
      >
        <SideColumnRegion width={fit?.columnWidth ?? 0} />
        <div className="player-picture" style={fit?.picture ?? { width: 0, height: 0 }}>
          {/* Each launch has a new one: a canvas that another core has drawn on may be of no use to it. */}
          <canvas key={userFileId} ref={canvasRef} id="game-player-canvas" tabIndex={-1} />
        </div>
      </div>
      {gameId && <RaNotices gameId={gameId} isGameShown={isReady} />}
      {areHintsShown && (
        <PlayerHintBar
          showStates={!retroAchievementsHardcore}
          saveButtons={quickSave.saveButtons}
          onOpenStates={() => setOverlay('states')}
          onSaveState={gameStateSaveManual}
          onToggleBar={() => setOverlay('bar')}
          onExit={emulatorExit}
        />
      )}
      {exitQuestion && (
        <ConfirmPanel
          eyebrow="Exit game"
          title="Leave without saving?"
          text={`${exitQuestion.reason} What you have played since your last save would be lost.`}
          cancelLabel="Keep playing"
          confirmLabel="Leave"
          onCancel={() => exitQuestion.answer(false)}
          onConfirm={() => exitQuestion.answer(true)}
        />
      )}
      {isReady && !exitQuestion && overlay === 'bar' && <GameOptionsBar onClose={close} onOpen={setOverlay} />}
      {isReady && !exitQuestion && option && <option.Panel onClose={close} onBarOpen={() => setOverlay('bar')} />}
      {!isPictureShown && !trouble && (
        <GameLoadingOverlay
          progress={loading ? session.loadingProgress : null}
          label={loading ? session.loadingLabel : null}
          onExit={emulatorExit}
        />
      )}
      {trouble && <PlayerTrouble {...trouble} onExit={emulatorExit} />}
    </>
  )
}

/** Pauses the game while a panel is open over it. When the last one has closed, the game resumes and gets the keys. */
function usePauseWhile(isPaused: boolean, canvasRef: React.RefObject<HTMLCanvasElement | null>) {
  const { emulator, setEmulatorPaused } = usePlayerSession()
  const onPauseChange = useEffectEvent(setEmulatorPaused)
  useEffect(() => {
    if (!emulator) return
    onPauseChange(isPaused)
    if (isPaused) {
      emulator.pause()
      return
    }
    canvasRef.current?.focus({ preventScroll: true })
    const timer = setTimeout(() => emulator.resume(), RESUME_AFTER_MS)
    return () => clearTimeout(timer)
  }, [emulator, isPaused, canvasRef])
}
