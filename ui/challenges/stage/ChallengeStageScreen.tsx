/*
 * Turns presses on keyboard and gamepad into commands for a challenge session and keeps the state
 * of the pause menu. An action goes through `stageCommandGet`, which picks the command by state
 * and pause, then through the checks for repeated and hasty presses, and last to `commandRun`. The
 * session owns the run itself; here live only the focused option, the device used last and the
 * wait for a button's release. `ChallengeStageView` draws the result around the player.
 */
import { useRef, useState } from 'react'
import type { Id } from '../../../common/records'
import { buttonFocusKeep } from '../../input/buttonFocusKeep'
import { useGamepad } from '../../input/GamepadProvider'
import type { InputDevice } from '../../input/InputBus'
import { useInputScope } from '../../input/useInputScope'
import { usePressPause } from '../../input/usePressPause'
import { GameLoadingOverlay } from '../../playScreen/player/GameLoadingOverlay'
import { WebEmulatorPlayer } from '../../playScreen/player/WebEmulatorPlayer'
import { useWebEmulator } from '../../webEmulator/session/WebEmulatorSession'
import type { ChallengeSession } from '../session/ChallengeSession'
import { useChallengeSession } from '../session/useChallengeSession'
import type { PauseOption } from './ChallengePauseMenu'
import { ChallengeStageView } from './ChallengeStageView'
import { type StageCommand, stageCommandGet } from './stageCommand'
import { useReleaseAwait } from './useReleaseAwait'

interface ChallengeStageScreenProps {
  gameId: Id
  userFileId: Id | null
}

/**
 * Draws nothing as long as there is no session. The hooks that need one live in `ChallengeStage`,
 * which can therefore rely on it.
 */
export function ChallengeStageScreen(props: ChallengeStageScreenProps) {
  const session = useChallengeSession()
  return session && <ChallengeStage session={session} {...props} />
}

/** Some gamepads and keyboards report one press as two. */
const PAUSE_TOGGLE_GAP_MS = 450

const optionsWithRestart: readonly PauseOption[] = ['resume', 'restart', 'exit']
const optionsWithoutRestart: readonly PauseOption[] = ['resume', 'exit']

function ChallengeStage({ session, gameId, userFileId }: ChallengeStageScreenProps & { session: ChallengeSession }) {
  const { state, paused } = session
  const emulatorSession = useWebEmulator()
  const exit = () => void emulatorSession?.emulatorExit()
  /** The game has loaded, but the challenge has not. `WebEmulatorPlayer` shows only how the game is loaded. */
  const isAwaited = state === 'loading' && Boolean(emulatorSession?.emulator) && !emulatorSession?.loading

  const hasGamepad = useGamepad().activeGamepads.length > 0
  const [latestDevice, setLatestDevice] = useState<InputDevice>(hasGamepad ? 'gamepad' : 'keyboard')
  // Without a gamepad the hints are those of the keyboard, even if the last press came from a pad
  // that has since been unplugged.
  const inputSource = hasGamepad ? latestDevice : 'keyboard'

  const options = session.canRestartChallenge ? optionsWithRestart : optionsWithoutRestart
  const [optionFocused, setOptionFocused] = useState<PauseOption>('resume')
  // The focused option can vanish when the session's state changes, as "restart" does. The focus
  // then falls back to "resume" while drawing, without another change of state.
  const option = options.includes(optionFocused) ? optionFocused : 'resume'

  // Does nothing if the game is paused already or the stage is over. Each new pause begins at
  // "resume", so a quick confirm never restarts or leaves.
  const pauseOpen = () => {
    if (paused || state === 'stageCleared' || state === 'results') return
    setOptionFocused('resume')
    session.pause()
  }
  // The length is added because the remainder of a negative number is negative: from "resume" one
  // step back in three options is (0 - 1 + 3) % 3 = 2, "exit".
  const optionMove = (by: number) =>
    setOptionFocused(options[(options.indexOf(option) + by + options.length) % options.length]!)
  const { isReleaseAwaited, releaseAwait } = useReleaseAwait(session.resume)
  // A click resumes at once. Keys and gamepad pass `pauseClose` instead, which waits for the
  // release, or the game would take the same press for its own.
  const optionChoose = (chosen: PauseOption, resume = session.resume) => {
    if (chosen === 'resume') resume()
    else if (chosen === 'restart') session.restartChallenge()
    else exit()
  }
  // Starts at minus infinity, so the first toggle is accepted whenever it comes.
  const pauseToggledAt = useRef(Number.NEGATIVE_INFINITY)
  const isToggleAccepted = () => {
    const now = performance.now()
    const isAccepted = now - pauseToggledAt.current > PAUSE_TOGGLE_GAP_MS
    // Refused toggles count as well: of three at 0, 300 and 600 ms only the first is accepted,
    // because the gap is measured from the latest one.
    pauseToggledAt.current = now
    return isAccepted
  }
  const commandRun = (command: StageCommand, device: InputDevice) => {
    const pauseClose = () => releaseAwait(device)
    const commands: Record<StageCommand, () => void> = {
      pauseToggle: () => {
        if (isToggleAccepted()) (paused ? pauseClose : pauseOpen)()
      },
      pauseOpen,
      pauseClose,
      optionPrevious: () => optionMove(-1),
      optionNext: () => optionMove(1),
      optionChoose: () => optionChoose(option, pauseClose),
      challengeStart: session.startChallenge,
      stageRestart: session.restart,
      exit,
      nothing: () => undefined,
    }
    commands[command]()
  }
  const isAfterPause = usePressPause()
  useInputScope((action, device, isRepeat) => {
    setLatestDevice(device)
    // A deliberate press follows a pause in pressing and is not the repeat of a held button.
    const isDeliberate = isAfterPause() && !isRepeat
    const command = stageCommandGet(action, device, state, paused)
    // False leaves the action to others. A known command is claimed with true even if it is not
    // carried out, so a repeat that is ignored here goes no further.
    if (!command) return false
    // Neither a button that has been held since the game nor one that the player goes on pressing, as the game has made
    // him do, may close a card that has just come up.
    const isCardClosed = command === 'exit' || command === 'stageRestart'
    // Leaving and restarting need a deliberate press. Other commands need only a fresh one, except
    // for moving through the menu, where a held button may run on.
    const isHeard = isCardClosed ? isDeliberate : !isRepeat || command === 'optionPrevious' || command === 'optionNext'
    if (isHeard && !isReleaseAwaited) commandRun(command, device)
    return true
  })

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: nothing happens here, the game only keeps the keys.
    <div className="contents" onMouseDown={buttonFocusKeep}>
      <ChallengeStageView
        session={session}
        inputSource={inputSource}
        isPauseMenuShown={paused && !isReleaseAwaited}
        pauseOptions={options}
        pauseOption={option}
        onPauseOptionFocus={setOptionFocused}
        onPauseOptionChoose={optionChoose}
        onPause={pauseOpen}
        onExit={exit}
      >
        <WebEmulatorPlayer gameId={gameId} userFileId={userFileId} />
        {isAwaited && <GameLoadingOverlay progress={100} label="Preparing challenge..." onExit={exit} />}
      </ChallengeStageView>
    </div>
  )
}
