/*
 * Picks the dialog that belongs to the `dialog` value of the author context and passes the answer
 * back to that context. A null value means that no dialog is open, so `close` only sets null.
 * Names without a case of their own are scoring times, and these share one seconds picker.
 */
import { OptionPickerModal } from '../bigPictureKit/OptionPickerModal'
import { ConfirmPanel } from '../webEmulator/panels/ConfirmPanel'
import { SaveStatesPanel } from '../webEmulator/panels/SaveStatesPanel'
import { authorScoringFieldLabel } from './authorScoring'
import { SecondsPickerDialog } from './SecondsPickerDialog'
import { type AuthorDialog, useChallengeAuthor } from './useChallengeAuthor'

const LIMIT_MAX_SECONDS = 600

/** What the author decides over the paused game. */
export function AuthorDialogs({ dialog }: { dialog: AuthorDialog }) {
  const author = useChallengeAuthor()
  const close = () => author.dialogSet(null)
  switch (dialog) {
    case 'challenge':
      return (
        <OptionPickerModal
          eyebrow="Challenge author"
          title="Select challenge"
          options={author.challengePickerOptions}
          onSelect={(id) => {
            author.setSelectedId(id)
            close()
          }}
          onClose={close}
        />
      )
    case 'states':
      return <SaveStatesPanel onClose={close} onLoaded={author.stateLoadedExternally} />
    case 'replace':
      // No `close` on confirming: `captureConfirm` clears the dialog itself before it starts to
      // work.
      return <ReplaceStartingPointDialog onCancel={close} onConfirm={author.captureConfirm} />
    default:
      // Here `dialog` is also the key into `author.times`. The limit may go up to 600 seconds, the
      // star times only up to the current limit: with a limit of 90, the picker for `rainbow` ends
      // at 90.
      return (
        <SecondsPickerDialog
          title={authorScoringFieldLabel(dialog)}
          value={author.times[dialog]}
          max={dialog === 'limit' ? LIMIT_MAX_SECONDS : author.times.limit}
          onConfirm={(seconds) => {
            author.timeSet(dialog, seconds)
            close()
          }}
          onClose={close}
        />
      )
  }
}

interface ReplaceStartingPointDialogProps {
  onCancel(): void
  onConfirm(): void
}

const ReplaceStartingPointDialog = (actions: ReplaceStartingPointDialogProps) => (
  <ConfirmPanel
    {...actions}
    eyebrow="Challenge author"
    title="Replace starting point"
    text="This challenge already has a captured starting point. Replace it with the current emulator state?"
    confirmLabel="Replace"
  />
)
