/*
 * Holds a percentage that a slider and a row of presets both set, and hands it to the parent from
 * an effect. The effect runs after mounting as well, so the parent learns the starting value
 * without a click.
 */
import { useEffect, useEffectEvent, useState } from 'react'
import { RangeSlider } from '../../kit/ComponentKit'
import { ChoiceRow } from './ChoiceRow'
import type { RunPreset } from './smartBezelPreviews'

interface RunStateControlProps {
  ariaLabel: string
  initial: number
  presets: readonly RunPreset[]
  /** Also told the initial value, once. */
  onReport: (progress: number) => void
}

/** How far through the game a preview is. */
export function RunStateControl({ ariaLabel, initial, presets, onReport }: RunStateControlProps) {
  // `initial` counts only at mounting; a later change of it has no effect on a control already
  // shown.
  const [progress, setProgress] = useState(initial)
  const report = useEffectEvent(onReport)
  useEffect(() => report(progress), [progress])
  return (
    <section className="flex flex-col gap-3">
      <header className="flex items-baseline justify-between">
        <h3 className="font-semibold text-bright text-sm">Run state</h3>
        <output className="font-mono text-compact">{progress}%</output>
      </header>
      <RangeSlider ariaLabel={ariaLabel} min={0} max={100} step={1} value={progress} onChange={setProgress} />
      <ChoiceRow choices={presets} value={progress} onChange={setProgress} />
    </section>
  )
}
