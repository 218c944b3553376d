/*
 * Decides what is shown over the game and who receives its input. One `overlay` state holds the
 * open panel, so the bar and an option's panel can't be open together. From it and the exit
 * question, tracker and challenge author follows `isCovered`, which pauses the game, hides the
 * hints and disables the quick save chord. Input that arrives while the game is ready goes first
 * to an active author, then to the quick save or the bar.
 */
import { useEffect, useEffectEvent, useState } from 'react'
import type { Id } from '../../../common/records'
import { useChallengeAuthor } from '../../challengeAuthor/useChallengeAuthor'
import { useInputScope } from '../../input/useInputScope'
import { RaNotices } from '../../webEmulator/achievements/RaNotices'
import { ConfirmPanel } from '../../webEmulator/panels/ConfirmPanel'
import { useIsGameCovered } from '../../webEmulator/panels/gameCover'
import { usePlayerSession } from '../../webEmulator/panels/usePlayerSession'
import { GameOptionsBar } from './GameOptionsBar'
import { PlayerHintBar } from './PlayerHintBar'
import { usePlayerOptions } from './playerOptions'
import { useHintsShown } from './useHintsShown'
import { useQuickSaveChord } from './useQuickSaveChord'

interface PlayerControlsProps {
  gameId: Id | null
  /** The game runs and is seen. */
  isReady: boolean
}

/** The panel that is open over the game: the options bar, or one that it has opened. */
type Overlay = 'bar' | (string & {})

/** The game resumes this late, so that it does not see the press that closed the last panel. */
const RESUME_AFTER_MS = 200

/** What lies over the running game: notices, hints, the options bar and its panels. The game is paused under a panel. */
export function PlayerControls({ gameId, isReady }: PlayerControlsProps) {
  const session = usePlayerSession()
  const { userFile, retroAchievementsHardcore, exitQuestion, gameStateSaveManual, emulatorExit } = session
  // An exit question hides the panel but leaves this value alone, so "Keep playing" brings back
  // the panel that was open before.
  const [overlay, setOverlay] = useState<Overlay | null>(null)
  const close = () => setOverlay(null)
  const isTrackerOpen = useIsGameCovered()
  const author = useChallengeAuthor()
  const isCovered =
    overlay !== null || exitQuestion !== null || isTrackerOpen || author.isFocused || author.dialog !== null
  // `isGameHeld` pauses too, but it isn't part of `isCovered`: the hints and quick saves stay
  // available while the author just holds the game.
  usePauseWhile(isCovered || author.isGameHeld)

  const quickSave = useQuickSaveChord({
    systemCode: userFile?.systemCode,
    enabled: isReady && !isCovered && !retroAchievementsHardcore,
    onSave: gameStateSaveManual,
    onOpenStates: () => setOverlay('states'),
  })
  // The result tells whether the action was taken here.
  useInputScope((action, device, isRepeat) => {
    if (!isReady) return false
    const isForAuthor = author.active && (action === 'statesOpen' || action === 'pagePrev')
    const isMine = isForAuthor || action === 'audioPlayerToggle' || action === 'statesOpen' || action === 'pageNext'
    // Repeats of a held button are claimed but not acted on; otherwise holding `statesOpen` would
    // switch the author's focus back and forth.
    if (!isMine || isRepeat) return isMine
    if (isForAuthor) {
      if (action === 'statesOpen') author.focusSet(!author.isFocused)
      else author.capture()
      return true
    }
    // In hardcore mode the action is claimed without saving or opening anything.
    if (action !== 'audioPlayerToggle')
      return retroAchievementsHardcore || quickSave.handleQuickSaveAction(action, device)
    setOverlay('bar')
    return true
  })

  const areHintsShown = useHintsShown(isReady && !isCovered)
  // Finds nothing while `overlay` is null, so no panel is drawn.
  const option = usePlayerOptions().find(({ id }) => id === overlay)
  return (
    <>
      {gameId && <RaNotices gameId={gameId} isGameShown={isReady} />}
      {areHintsShown && (
        <PlayerHintBar
          showStates={!retroAchievementsHardcore}
          onAuthorOpen={author.active ? () => author.focusSet(true) : undefined}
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
    </>
  )
}

/** Pauses the game while a panel is open over it. When the last one has closed, the game resumes. */
function usePauseWhile(isPaused: boolean) {
  const { emulator, setEmulatorPaused } = usePlayerSession()
  // Always calls the latest `setEmulatorPaused` without being a dependency. A new function on a
  // later render would otherwise run the effect again and restart the timer.
  const onPauseChange = useEffectEvent(setEmulatorPaused)
  useEffect(() => {
    if (!emulator) return
    // The session learns of the change at once, while the emulator itself resumes only after the
    // delay.
    onPauseChange(isPaused)
    if (isPaused) {
      emulator.pause()
      return
    }
    const timer = setTimeout(() => emulator.resume(), RESUME_AFTER_MS)
    // If a panel opens again within the 200 ms, this cancels the waiting resume, which would
    // otherwise start the game under that panel. It also stops the timer when the player is
    // removed.
    return () => clearTimeout(timer)
  }, [emulator, isPaused])
}
