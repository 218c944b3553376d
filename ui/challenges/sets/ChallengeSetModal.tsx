/*
 * Puts the details of one set into a modal, with a close button in the header and the buttons for
 * leaving and starting in the footer. It keeps no state of its own: the caller opens it by
 * rendering it, and must stop rendering it when `onClose` is called. A start hands the finished
 * `runHref` back to the caller, who does the navigation.
 */
import { Play, X } from 'lucide-react'
import { useRef } from 'react'
import type { ChallengeSet } from '../../../common/records'
import { useArrivalFocus } from '../../input/useArrivalFocus'
import { IconButton } from '../../kit/buttons/IconButton'
import { ActionButton, SecondaryButton } from '../../kit/ComponentKit'
import { Modal } from '../../kit/Modal'
import { useDialogTitleId } from '../../kit/useDialogTitleId'
import { ChallengeSetDetails } from './ChallengeSetDetails'
import { runStartLabel } from './challengeSetProgress'

interface ChallengeSetModalProps {
  set: ChallengeSet
  /** Null when nothing of the set can be played. */
  runHref: string | null
  /**
   * Called with `runHref` as it was passed in, and not at all while that is null.
   */
  onRunStart: (href: string) => void
  /**
   * Shared by the X, the Back button and the modal itself, so each way out ends the same.
   */
  onClose: () => void
}

/** A set in the library, and the way into its next stage. */
export const ChallengeSetModal = ({ onClose, ...content }: ChallengeSetModalProps) => (
  <Modal isOpen closeModal={onClose} lockScroll>
    <Content onClose={onClose} {...content} />
  </Modal>
)

function Content({ set, runHref, onRunStart, onClose }: ChallengeSetModalProps) {
  const titleId = useDialogTitleId()
  const ref = useRef<HTMLDivElement>(null)
  // Takes the id along with the element, so that the arrival is tied to the set and not merely to
  // the dialog.
  useArrivalFocus(ref, set.id)
  return (
    <div ref={ref} className="challenge-details">
      <ChallengeSetDetails
        set={set}
        titleId={titleId}
        headerEnd={
          <IconButton label="Close challenge set" onClick={onClose}>
            <X size={18} aria-hidden />
          </IconButton>
        }
        footer={
          <footer className="kit-dialog-footer justify-between">
            <SecondaryButton onClick={onClose}>Back</SecondaryButton>
            <ActionButton disabled={!runHref} onClick={() => runHref && onRunStart(runHref)}>
              <Play size={15} fill="currentColor" aria-hidden /> {runStartLabel(set)}
            </ActionButton>
          </footer>
        }
      />
    </div>
  )
}
