/*
 * Lists a game's video trailers and lets the player submit another by its YouTube address. The tab
 * owns whether the dialog is open; the dialog owns the address, its validation and the request. A
 * successful submission runs in a fixed order: the request, the toast, `onSynced` and then the
 * closing of the dialog. The dialog stays mounted while closed, so it clears its own fields
 * between uses.
 */
import { Upload } from 'lucide-react'
import { useEffect, useId, useState } from 'react'
import { AssetType } from '../../../common/enumerations'
import type { Game, Id } from '../../../common/records'
import { toastSuccess } from '../../kit/AppToasts'
import { Button, InputTextConfig, SecondaryButton } from '../../kit/ComponentKit'
import { DialogFrame } from '../../kit/dialog/DialogFrame'
import { answerWithin } from '../../state/loader/answerWithin'
import { useBusyAction } from '../../state/loader/useBusyAction'
import { AssetTile } from './assets/AssetTile'
import { gameAssetsAll } from './assets/gameAssetsAll'
import { youTubeVideoIdParse } from './youTubeVideoIdParse'

interface VideoTabProps {
  game: Game
  onSynced: () => Promise<void>
}

/** The game's trailers, and the way to hand in another one. */
export function VideoTab({ game, onSynced }: VideoTabProps) {
  const [isOpen, setIsOpen] = useState(false)
  // The count in the header and the tiles come from this one list, so they agree.
  const trailers = gameAssetsAll(game).filter(({ type }) => type === AssetType.VIDEO_TRAILER)
  return (
    <div className="edit-tab">
      <header className="kit-card edit-box">
        <div className="min-w-0 flex-1">
          <h3 className="edit-box-title">Video trailers</h3>
          <p>Paste a YouTube trailer for admin review.</p>
        </div>
        <span className="text-steel">{trailers.length} trailer(s)</span>
      </header>
      <div className="asset-grid">
        {trailers.map((asset) => (
          <AssetTile key={asset.id} asset={asset} label={asset.fileOrg || 'Trailer'} width="100%" height="auto" />
        ))}
        <button type="button" className="asset-tile-add" onClick={() => setIsOpen(true)}>
          <Upload size={22} aria-hidden />
          Upload Video
        </button>
      </div>
      <TrailerUploadDialog gameId={game.id} isOpen={isOpen} onClose={() => setIsOpen(false)} onSynced={onSynced} />
    </div>
  )
}

interface TrailerUploadDialogProps {
  gameId: Id
  isOpen: boolean
  onClose: () => void
  onSynced: () => Promise<void>
}

function TrailerUploadDialog({ gameId, isOpen, onClose, onSynced }: TrailerUploadDialogProps) {
  const [address, setAddress] = useState('')
  // Set when the field loses focus or a submission is tried. Until then no error is shown, so the
  // player is not corrected in the middle of typing.
  const [isTouched, setIsTouched] = useState(false)
  const [isSubmitting, run] = useBusyAction()
  const errorId = useId()
  const isValid = youTubeVideoIdParse(address) !== null
  // An empty field is not called wrong, though it cannot be submitted either. After leaving the
  // field, 'abc' shows the error while '' does not; the button is disabled for both.
  const isWrong = isTouched && address.trim() !== '' && !isValid

  // Closing does not unmount the dialog, so without this the last address and its error would be
  // there at the next opening. The run on mount changes nothing, as the fields are still empty.
  useEffect(() => {
    if (isOpen) return
    setAddress('')
    setIsTouched(false)
  }, [isOpen])

  // Reached from the button and from the form's submit event. The event does not depend on the
  // footer button being enabled, so validity is checked again here, after `isTouched` is set to
  // let the error appear.
  const submit = () => {
    setIsTouched(true)
    if (!isValid) return
    void run(async () => {
      // The trimmed address is sent as typed; the parsed video id serves for validation only.
      await answerWithin(ipc.apiVantor.userGameYouTubeTrailerCreate(gameId, address.trim()))
      toastSuccess('Video submitted. It will be live after admin reviews.')
      // Awaited before closing, so the tab is up to date when the dialog goes away. If the request
      // or this step rejects, `onClose` is not reached and the address stays in the field.
      await onSynced()
      onClose()
    })
  }
  // Also what the dialog frame calls to close. It is ignored during a submission, so the dialog
  // cannot be dismissed while the request is still running.
  const cancel = () => {
    if (!isSubmitting) onClose()
  }

  return (
    <DialogFrame
      isOpen={isOpen}
      onClose={cancel}
      title="Upload YouTube Trailer"
      width={560}
      footer={
        <>
          <Button loading={isSubmitting} disabled={!isValid} onClick={submit}>
            <Upload size={16} aria-hidden />
            Submit Video
          </Button>
          <SecondaryButton disabled={isSubmitting} onClick={cancel}>
            Cancel
          </SecondaryButton>
        </>
      }
    >
      <form
        className="flex flex-col gap-4"
        onSubmit={(event) => {
          // Without this the browser would submit the form itself and reload the page.
          event.preventDefault()
          submit()
        }}
      >
        <p>
          Use https://www.youtube.com/watch?v=VIDEO_ID or https://youtu.be/VIDEO_ID. The video will be live after admin
          review.
        </p>
        <InputTextConfig
          autoFocus
          label="YouTube address"
          value={address}
          placeholder="https://www.youtube.com/watch?v=..."
          spellCheck={false}
          disabled={isSubmitting}
          aria-invalid={isWrong}
          aria-describedby={isWrong ? errorId : undefined}
          onChange={({ target }) => setAddress(target.value)}
          onBlur={() => setIsTouched(true)}
        />
        {isWrong && (
          <p id={errorId} className="kit-field-error -mt-2">
            Enter a valid YouTube watch or short-link address.
          </p>
        )}
      </form>
    </DialogFrame>
  )
}
