/*
 * Draws labelled numbers as small buttons and marks the one equal to `value`. It keeps no state,
 * so the parent must hand the clicked number back; labels serve as keys and must differ.
 */
import { PlainButton } from '../../kit/ComponentKit'

interface ChoiceRowProps {
  choices: readonly { label: string; value: number }[]
  value: number
  onChange: (value: number) => void
}

export const ChoiceRow = ({ choices, value: chosen, onChange }: ChoiceRowProps) => (
  <div className="flex flex-wrap gap-2">
    {choices.map(({ label, value }) => (
      <PlainButton
        key={label}
        size="small"
        aria-pressed={value === chosen}
        className={value === chosen ? 'text-accent!' : ''}
        onClick={() => onChange(value)}
      >
        {label}
      </PlainButton>
    ))}
  </div>
)
