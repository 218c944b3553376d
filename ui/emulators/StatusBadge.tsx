/*
 * Shows a short status text with an icon chosen by its tone.
 */
import { CircleAlert, CircleCheck, CircleMinus } from 'lucide-react'

export type BadgeTone = 'ok' | 'warn' | 'err' | 'muted'

/**
 * `warn` and `err` share an icon, so only `data-tone` and the text tell them apart.
 */
const ICONS = { ok: CircleCheck, warn: CircleAlert, err: CircleAlert, muted: CircleMinus }

export function StatusBadge({ text, tone }: { text: string; tone: BadgeTone }) {
  const Icon = ICONS[tone]
  return (
    <span className="emulator-badge" data-tone={tone}>
      <Icon size={14} aria-hidden />
      {text}
    </span>
  )
}
