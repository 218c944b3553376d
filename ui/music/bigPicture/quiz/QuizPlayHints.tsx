import type { ReactNode } from 'react'
import { GamepadButton } from '../../../input/inputConfig'
import { ActionHint } from '../../../kit/hints/ActionHint'
import type { QuizAnswerMode } from './QuizQuestionStage'

const { A, B, X, Y, START } = GamepadButton

interface Hint {
  button: number | 'D-pad'
  keyboardLabel: string
  label: string
  variant?: 'select' | 'back'
}

const MENU: Hint = { button: START, keyboardLabel: 'M', label: 'Menu' }

const modeHints: Record<QuizAnswerMode, Hint[]> = {
  keyboard: [
    { button: X, keyboardLabel: 'X', label: 'Backspace' },
    { button: Y, keyboardLabel: 'F', label: 'Space' },
  ],
  multipleChoice: [
    { button: 'D-pad', keyboardLabel: 'ARROWS', label: 'Choose' },
    { button: Y, keyboardLabel: 'F', label: 'Type instead' },
  ],
  listening: [
    { button: X, keyboardLabel: 'X', label: 'Replay track' },
    { button: Y, keyboardLabel: 'F', label: 'Skip question' },
  ],
}
const confirmLabels: Record<QuizAnswerMode, string> = {
  keyboard: 'Type letter',
  multipleChoice: 'Lock in answer',
  listening: 'Open keyboard',
}

interface QuizHintBarProps {
  left: Hint[]
  centre: ReactNode
  right: Hint[]
}

export const QuizHintBar = ({ left, centre, right }: QuizHintBarProps) => (
  <footer className="bp-hints">
    <div className="bp-hints-group">{[MENU, ...left].map(hintDraw)}</div>
    <p className="text-xs">{centre}</p>
    <div className="bp-hints-group">{right.map(hintDraw)}</div>
  </footer>
)

const hintDraw = ({ button, ...hint }: Hint) => (
  <ActionHint key={hint.label} buttons={button === 'D-pad' ? button : [button]} {...hint} />
)

interface QuizPlayHintsProps {
  mode: QuizAnswerMode
  isAnswered: boolean
  isLastQuestion: boolean
  /** What "back" does unless it hides the keyboard. */
  backLabel: string
}

export function QuizPlayHints({ mode, isAnswered, isLastQuestion, backLabel }: QuizPlayHintsProps) {
  const confirmLabel = isAnswered ? (isLastQuestion ? 'View results' : 'Next question') : confirmLabels[mode]
  const isKeyboardHidden = isAnswered || mode !== 'keyboard'
  return (
    <QuizHintBar
      left={isAnswered ? [] : modeHints[mode]}
      centre={
        <>
          Accuracy scoring · <b>+1</b> typed · <b>+0.5</b> multiple choice
        </>
      }
      right={[
        { button: A, keyboardLabel: 'ENTER', label: confirmLabel, variant: 'select' },
        { button: B, keyboardLabel: 'BKSP', label: isKeyboardHidden ? backLabel : 'Hide keyboard', variant: 'back' },
      ]}
    />
  )
}
