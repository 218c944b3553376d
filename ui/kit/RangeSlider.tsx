/**
 * Draws a native range input whose track is coloured up to the current value; the caller holds
 * that value and receives changes as numbers.
 */
interface RangeSliderProps {
  min: number
  max: number
  step: number
  value: number
  onChange: (value: number) => void
  ariaLabel?: string
  className?: string
}

export function RangeSlider({ min, max, step, value, onChange, ariaLabel, className = 'flex' }: RangeSliderProps) {
  // From 0 to 200, a value of 50 gives 25%. `max` must be greater than `min`.
  const fillPoint = `${((value - min) / (max - min)) * 100}%`
  return (
    <div className={`flex ${className}`}>
      <input
        type="range"
        min={min}
        max={max}
        step={step}
        value={value}
        aria-label={ariaLabel}
        className="kit-range"
        style={{
          background: `linear-gradient(to right, var(--c-accent) ${fillPoint}, var(--c-bg-elevated) ${fillPoint})`,
        }}
        onChange={(event) => onChange(event.target.valueAsNumber)}
      />
    </div>
  )
}
