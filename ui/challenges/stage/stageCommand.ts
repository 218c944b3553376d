import type { InputAction, InputDevice } from '../../input/InputBus'
import type { ChallengeSessionState } from '../session/ChallengeSession'

export type StageCommand =
  | 'pauseToggle'
  | 'pauseOpen'
  | 'pauseClose'
  | 'optionPrevious'
  | 'optionNext'
  | 'optionChoose'
  | 'challengeStart'
  | 'stageRestart'
  | 'exit'
  | 'nothing'

type CommandsByAction = Partial<Record<InputAction, StageCommand>>

/** Actions that are not listed are left to others, such as the view of a game that loads. */
const COMMANDS: Readonly<Record<ChallengeSessionState, CommandsByAction>> = {
  loading: {},
  intro: { back: 'nothing' },
  ready: { back: 'nothing', confirm: 'challengeStart' },
  countdown: { back: 'nothing' },
  running: { back: 'nothing' },
  challengeCleared: { back: 'nothing', confirm: 'nothing' },
  miss: { back: 'nothing' },
  retrying: { back: 'nothing' },
  stageCleared: { back: 'nothing' },
  results: { back: 'exit', confirm: 'exit', sortOpen: 'stageRestart' },
  gameOver: { back: 'exit', confirm: 'stageRestart' },
  error: { back: 'exit', confirm: 'exit' },
}

const PAUSED_COMMANDS: CommandsByAction = {
  moveUp: 'optionPrevious',
  moveDown: 'optionNext',
  confirm: 'optionChoose',
  back: 'pauseClose',
}

/** On a gamepad, "back" is a button that games need, so only the keyboard's pauses the game. */
const KEYBOARD_PAUSE_STATES: readonly ChallengeSessionState[] = ['running', 'countdown', 'ready']

/** What an action does on the stage's screen; undefined when it is not for this screen. */
export function stageCommandGet(
  action: InputAction,
  device: InputDevice,
  state: ChallengeSessionState,
  isPaused: boolean,
): StageCommand | undefined {
  // The gamepad's menu button is Start, which belongs to the game.
  if (action === 'returnToAnchor' || (action === 'menu' && device === 'keyboard')) return 'pauseToggle'
  if (isPaused) return PAUSED_COMMANDS[action] ?? 'nothing'
  if (action === 'menu') return 'nothing'
  if (action === 'back' && device === 'keyboard' && KEYBOARD_PAUSE_STATES.includes(state)) return 'pauseOpen'
  return COMMANDS[state][action]
}
