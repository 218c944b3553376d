/*
 * Turns the status of a BIOS check into an icon, a tone and a sentence. `biosStatusText` gives the
 * words and their tone, which a caller can pass on to `BiosStatusLine`; the icon is looked up
 * separately from the status itself.
 */
import { CircleCheck, CircleMinus, CircleX, LoaderCircle, TriangleAlert } from 'lucide-react'
import { BiosStatus } from '../../../common/enumerations'
import type { BadgeTone } from '../StatusBadge'

/**
 * `COMPLETE` and `NOT_REQUIRED` share the check mark and differ in tone: only files that were
 * really found are shown as `ok`.
 */
const MARKS = {
  [BiosStatus.COMPLETE]: { Icon: CircleCheck, tone: 'ok' },
  [BiosStatus.PARTIAL]: { Icon: TriangleAlert, tone: 'warn' },
  [BiosStatus.MISSING]: { Icon: CircleX, tone: 'err' },
  [BiosStatus.NOT_CHECKED]: { Icon: CircleMinus, tone: 'muted' },
  [BiosStatus.NOT_REQUIRED]: { Icon: CircleCheck, tone: 'muted' },
} as const

export const BiosStatusIcon = ({ status, size = 18 }: { status: BiosStatus; size?: number }) => {
  // A status without an entry gets the mark of `NOT_CHECKED`, so the icon can still be drawn.
  const { Icon, tone } = MARKS[status] ?? MARKS[BiosStatus.NOT_CHECKED]
  return <Icon size={size} className="emulator-tone shrink-0" data-tone={tone} aria-hidden />
}

interface StatusText {
  text: string
  tone: BadgeTone
}

/**
 * The line does not derive `text` and `tone` from `status`, which here chooses only the icon.
 */
interface BiosStatusLineProps extends StatusText {
  status: BiosStatus
  /** Shown in place of the status while the BIOS files are being checked. */
  verifyingText?: string | false
}

/** The result of a BIOS check, in one line. */
export const BiosStatusLine = ({ status, text, tone, verifyingText }: BiosStatusLineProps) => (
  <div className="flex min-h-6 flex-wrap items-center gap-x-4 gap-y-1">
    <p role="status" className="emulator-tone flex items-center gap-2.5 font-medium text-sm" data-tone={tone}>
      <BiosStatusIcon status={status} />
      {text}
    </p>
    {verifyingText && (
      <span className="emulator-verifying">
        <LoaderCircle size={13} className="animate-spin" aria-hidden />
        {verifyingText}
      </span>
    )}
  </div>
)

/**
 * As a `Record` over the enum, this fails to compile when a status is added without a text.
 */
const TEXTS: Record<BiosStatus, StatusText> = {
  [BiosStatus.COMPLETE]: { text: 'All required BIOS files present', tone: 'ok' },
  [BiosStatus.PARTIAL]: { text: 'Some BIOS files missing', tone: 'warn' },
  [BiosStatus.MISSING]: { text: 'BIOS files not found', tone: 'err' },
  [BiosStatus.NOT_CHECKED]: { text: 'BIOS status not checked yet', tone: 'muted' },
  [BiosStatus.NOT_REQUIRED]: { text: 'BIOS not required', tone: 'muted' },
}

/** Front-ends have a BIOS folder of their own. For any other emulator the player has to choose one. */
export function biosStatusText(status: BiosStatus, isFrontend: boolean): StatusText {
  // An unchecked status becomes an error for an emulator that is no front-end, because the player
  // has to act first. For a front-end the same status stays the muted "not checked yet".
  if (status === BiosStatus.NOT_CHECKED && !isFrontend) return { text: 'BIOS path not set', tone: 'err' }
  return TEXTS[status] ?? { text: 'Unknown status', tone: 'muted' }
}
