import type { GamepadSnapshot } from '../../input/GamepadPoller'
import { SettingsBox } from '../SettingsBox'

const AXIS_MOVED = 0.1

/** What the browser reports of each pad, beside what the program makes of it. */
export const InputDiagnosticsPane = ({ snapshots }: { snapshots: readonly GamepadSnapshot[] }) => (
  <SettingsBox
    title="Input Diagnostics"
    text={
      <>
        Raw browser values are shown before app normalization. Launch with <code>--input-diagnostics</code> to show this
        pane.
      </>
    }
  >
    {snapshots.length === 0 && <p className="mt-3 text-compact">No gamepads visible to Chromium yet.</p>}
    {snapshots.map((pad) => {
      const pressed = (flags: readonly boolean[]) => (_value: number, at: number) => flags[at] === true
      const moved = (value: number) => Math.abs(value) > AXIS_MOVED
      return (
        <article key={pad.index} className="mt-4 font-mono text-2xs">
          <p className="flex flex-wrap gap-x-4 text-steel">
            <b className="text-bright">{pad.id || '(empty id)'}</b>
            <span>index: {pad.index}</span>
            <span>browser: {pad.browserMapping || '(empty)'}</span>
            <span>app: {pad.profile}</span>
            <span>timestamp: {Math.round(pad.timestamp)}</span>
          </p>
          <div className="mt-3 grid grid-cols-2 gap-5">
            <Values title="Raw Buttons" letter="b" values={pad.rawButtonValues} isMarked={pressed(pad.rawButtons)} />
            <Values title="Normalized Buttons" letter="b" values={pad.buttonValues} isMarked={pressed(pad.buttons)} />
            <Values title="Raw Axes" letter="a" values={pad.rawAxes} isMarked={moved} />
            <Values title="Normalized Axes" letter="a" values={pad.axes} isMarked={moved} />
          </div>
        </article>
      )
    })}
  </SettingsBox>
)

interface ValuesProps {
  title: string
  letter: 'a' | 'b'
  values: readonly number[]
  isMarked: (value: number, at: number) => boolean
}

const Values = ({ title, letter, values, isMarked }: ValuesProps) => (
  <section>
    <h3 className="mb-1 text-steel">{title}</h3>
    <div className={`grid gap-1 ${letter === 'b' ? 'grid-cols-6' : 'grid-cols-4'}`}>
      {values.map((value, at) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: buttons and axes are known by their places.
        <span key={at} className="controller-value" data-marked={isMarked(value, at) || undefined}>
          {letter}
          {at}
          <b>{value.toFixed(2)}</b>
        </span>
      ))}
    </div>
  </section>
)
