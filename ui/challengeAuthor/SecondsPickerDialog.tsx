import { OptionPickerModal } from '../bigPictureKit/OptionPickerModal'

interface SecondsPickerDialogProps {
  title: string
  value: number
  min?: number
  max: number
  onConfirm: (seconds: number) => void
  onClose: () => void
}

/** Whole seconds, and the present value where it is none of them. */
export function secondsOffered(value: number, min: number, max: number): number[] {
  const whole = Array.from({ length: Math.max(0, Math.floor(max) - min + 1) }, (_, at) => min + at)
  return whole.includes(value) ? whole : [...whole, value].sort((one, other) => one - other)
}

/** A list of seconds over the whole window, of which the player picks one. */
export function SecondsPickerDialog({ title, value, min = 1, max, onConfirm, onClose }: SecondsPickerDialogProps) {
  const valueWithin = Math.max(min, Math.min(max, value))
  return (
    <OptionPickerModal
      eyebrow="Seconds"
      title={title}
      options={secondsOffered(valueWithin, min, max).map((seconds) => ({
        id: String(seconds),
        label: `${seconds}s`,
        isActive: seconds === valueWithin,
      }))}
      header={({ label }) => <p className="author-seconds">{label}</p>}
      onSelect={(id) => onConfirm(Number(id))}
      onClose={onClose}
    />
  )
}
