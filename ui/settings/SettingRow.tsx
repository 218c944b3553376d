import { Checkbox } from '../kit/ComponentKit'

interface SettingRowProps {
  title: string
  text: string
  isChecked: boolean
  isDisabled?: boolean
  isDimmed?: boolean
  onChange: (isChecked: boolean) => void
}

/** A checkbox of a settings page, with its title and an explanation. */
export function SettingRow({ title, text, isChecked, isDisabled, isDimmed, onChange }: SettingRowProps) {
  return (
    <div className={`kit-card flex items-center justify-between gap-6 px-5 py-4 ${isDimmed ? 'opacity-50' : ''}`}>
      <div className="min-w-0">
        <p className="font-semibold text-bright text-sm">{title}</p>
        <p className="mt-1 text-compact text-steel">{text}</p>
      </div>
      <Checkbox ariaLabel={title} variant="accent" checked={isChecked} disabled={isDisabled} onChange={onChange} />
    </div>
  )
}
