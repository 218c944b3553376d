/*
 * Shows the details of one set in a dialog and offers to start its next run. Controller input and
 * mouse clicks end in the same two callbacks, onClose and onRunStart, so the parent decides what
 * closing and starting mean. The dialog holds no state but the ref to its scrolling body.
 */
import { Play } from 'lucide-react'
import { useRef } from 'react'
import type { ChallengeSet } from '../../../common/records'
import { useScreenInput } from '../../bigPictureKit/useScreenInput'
import { useSmoothScroll } from '../../bigPictureKit/useSmoothScroll'
import { GamepadButton } from '../../input/inputConfig'
import { ActionHint } from '../../kit/hints/ActionHint'
import { ChallengeSetDetails } from '../sets/ChallengeSetDetails'
import { runStartLabel } from '../sets/challengeSetProgress'

interface BigPictureChallengeSetModalProps {
  set: ChallengeSet
  /** Null when nothing of the set can be played. */
  runHref: string | null
  onRunStart: (href: string) => void
  onClose: () => void
}

const SCROLL_PX = 260
/**
 * Also tells which actions scroll: an action without an entry gives undefined and is passed over
 * below.
 */
const SCROLLS: Readonly<Record<string, number | undefined>> = { moveUp: -SCROLL_PX, moveDown: SCROLL_PX }

/** A set on the television: "confirm" starts its next stage. */
export function BigPictureChallengeSetModal({ set, runHref, onRunStart, onClose }: BigPictureChallengeSetModalProps) {
  const bodyRef = useRef<HTMLDivElement>(null)
  const scrollTo = useSmoothScroll(bodyRef)
  const runStart = () => {
    // "Confirm" gets here even when the button is disabled, so the missing address has to be
    // caught at this point.
    if (runHref) onRunStart(runHref)
  }
  useScreenInput((action) => {
    // Reported as not handled. Other actions return true at the end, even those that do nothing
    // here, so they do not move the grid behind the dialog.
    if (action === 'menu') return false
    const scroll = SCROLLS[action]
    if (action === 'back' || action === 'returnToAnchor') onClose()
    else if (action === 'confirm') runStart()
    else if (scroll) scrollTo((bodyRef.current?.scrollTop ?? 0) + scroll)
    return true
  })
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: "back" closes the dialog as well.
    <div
      className="bp-dialog-backdrop"
      onMouseDown={({ target, currentTarget }) => target === currentTarget && onClose()}
    >
      <section role="dialog" aria-modal aria-label={set.title} className="bp-picker challenge-details">
        <ChallengeSetDetails
          set={set}
          bodyRef={bodyRef}
          footer={
            <footer className="bp-dialog-hints justify-between">
              <ActionHint
                buttons={[GamepadButton.B]}
                keyboardLabel="BKSP"
                label="Back"
                variant="back"
                onClick={onClose}
              />
              <button
                type="button"
                tabIndex={-1}
                className="bp-action"
                data-main
                data-highlighted={runHref !== null || undefined}
                disabled={!runHref}
                onClick={runStart}
              >
                <Play size={22} fill="currentColor" aria-hidden /> {runStartLabel(set)}
              </button>
            </footer>
          }
        />
      </section>
    </div>
  )
}
