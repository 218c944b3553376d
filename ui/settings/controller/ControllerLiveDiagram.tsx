import type { ReactNode } from 'react'
import type { GamepadSnapshot } from '../../input/GamepadPoller'
import { GAMEPAD_BUTTON_COUNT, GamepadButton } from '../../input/inputConfig'
import { ButtonName, type ButtonNames } from './mappingLists'

type ControllerLiveDiagramProps = Pick<GamepadSnapshot, 'buttons' | 'buttonValues' | 'axes'> & ButtonNames

const { A, B, X, Y, L1, R1, L2, R2, L3, R3, SELECT, START, HOME, DPAD_UP, DPAD_DOWN, DPAD_LEFT, DPAD_RIGHT } =
  GamepadButton

/** A controller as it is pressed at this moment. */
export function ControllerLiveDiagram({ buttons, buttonValues, axes, ...names }: ControllerLiveDiagramProps) {
  const button = (index: number, text?: ReactNode, className = '') => (
    <span key={index} className={`controller-button ${className}`} data-pressed={buttons[index] || undefined}>
      {text ?? <ButtonName {...names} button={index} />}
    </span>
  )
  const trigger = (index: number) => <Trigger name={names.labels[index as 6]} value={buttonValues[index] ?? 0} />
  const extraButtons = buttons.slice(GAMEPAD_BUTTON_COUNT).map((_, at) => GAMEPAD_BUTTON_COUNT + at)
  return (
    <div className="controller-diagram">
      <div className="controller-side">
        <div className="controller-shoulder">
          {trigger(L2)}
          {button(L1, undefined, 'controller-wide')}
        </div>
        <Stick name="Left Stick" x={axes[0]} y={axes[1]} />
        {button(L3)}
        <div className="controller-cross">
          {button(DPAD_UP, 'Up', 'area-up')}
          {button(DPAD_LEFT, 'Left', 'area-left')}
          {button(DPAD_RIGHT, 'Right', 'area-right')}
          {button(DPAD_DOWN, 'Down', 'area-down')}
        </div>
      </div>
      <div className="flex items-center gap-3">{[SELECT, HOME, START].map((index) => button(index))}</div>
      <div className="controller-side">
        <div className="controller-shoulder">
          {button(R1, undefined, 'controller-wide')}
          {trigger(R2)}
        </div>
        <div className="controller-cross">
          {button(Y, undefined, 'area-up')}
          {button(X, undefined, 'area-left')}
          {button(B, undefined, 'area-right')}
          {button(A, undefined, 'area-down')}
        </div>
        <Stick name="Right Stick" x={axes[2]} y={axes[3]} />
        {button(R3)}
      </div>
      {extraButtons.length > 0 && (
        <div className="col-span-full">
          <h3 className="mb-2 text-steel text-xs">Extra Buttons</h3>
          <div className="flex flex-wrap gap-2">{extraButtons.map((index) => button(index, index))}</div>
        </div>
      )}
    </div>
  )
}

const Trigger = ({ name, value }: { name: string; value: number }) => (
  <span className="controller-trigger">
    <span className="controller-trigger-bar">
      <span style={{ height: `${value * 100}%` }} />
    </span>
    {name} {value.toFixed(2)}
  </span>
)

const STICK_REACH = 38

function Stick({ name, x = 0, y = 0 }: { name: string; x?: number; y?: number }) {
  const isMoved = x !== 0 || y !== 0
  return (
    <figure className="controller-stick" data-moved={isMoved || undefined}>
      <svg viewBox="0 0 100 100" width={100} height={100} role="img" aria-label={name}>
        <circle cx={50} cy={50} r={49} className="controller-stick-edge" />
        <circle cx={50} cy={50} r={STICK_REACH} strokeDasharray="3 4" className="controller-stick-edge" />
        <path d="M50 4V96M4 50H96" strokeDasharray="3 4" className="controller-stick-edge" />
        <circle cx={50 + STICK_REACH * x} cy={50 + STICK_REACH * y} r={9} className="controller-stick-dot" />
      </svg>
      <figcaption>
        X: {x.toFixed(2)} Y: {y.toFixed(2)}
      </figcaption>
    </figure>
  )
}
