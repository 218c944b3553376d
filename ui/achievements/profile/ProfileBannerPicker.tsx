/*
 * Lets the player search the backgrounds of his games and save one as his banner. The typed text
 * settles into a query, the query is the key under which the loader gets the list, and the list
 * becomes cards. A press on a card sends the id of the asset to the service; only after a good
 * answer does the owner hear the new address and the dialog close. If the account changes during a
 * save, its outcome is dropped without a message.
 */
import { useEffect, useRef, useState } from 'react'
import type { BannerAsset, Url } from '../../../common/records'
import { isServiceFailure } from '../../../common/serviceAnswer'
import { ArtworkPickerCard, ArtworkPickerSkeleton } from '../../game/artwork/ArtworkPickerCard'
import { toastError, toastSuccess } from '../../kit/AppToasts'
import { EmptyState } from '../../kit/EmptyState'
import { SearchField } from '../../kit/fields/SearchField'
import { useSettledText } from '../../kit/fields/useSettledText'
import { LoadFailure } from '../../kit/LoadFailure'
import { Modal } from '../../kit/Modal'
import { ModalPanel } from '../../kit/ModalPanel'
import { useCloseOnce } from '../../kit/useCloseOnce'
import { accountGuard } from '../../state/account/accountStores'
import { answerWithin } from '../../state/loader/answerWithin'
import { ipcErrorMessage } from '../../state/loader/channelErrors'
import { keyedLoaderCreate } from '../../state/loader/keyedLoader'
import { useLoaded } from '../../state/loader/useLoaded'

const LIST_FAILED = 'Could not load library backgrounds.'
/**
 * Serves twice: as the error for an answer that is a refusal, and as the text to fall back on for
 * other failures.
 */
const SAVE_FAILED = 'Could not save banner.'
const SEARCH_DELAY_MS = 300

/**
 * An empty query is sent as undefined, which asks without a search term. The service can refuse
 * with an ordinary answer, so whatever is not an array is turned into an error here; otherwise it
 * would reach the list of cards as if it were one.
 */
const assetsLoader = keyedLoaderCreate('[ProfileBannerPicker] Backgrounds not loaded', async (query: string) => {
  const assets = await answerWithin(ipc.apiVantor.profileBannerAssetsGet(query || undefined))
  if (!Array.isArray(assets)) throw new Error(LIST_FAILED)
  return assets
})

/**
 * currentBannerUrl only marks the card that is in use. After a save onPicked is called before the
 * dialog is closed.
 */
interface ProfileBannerPickerProps {
  isOpen: boolean
  currentBannerUrl: Url | null
  onClose: () => void
  onPicked: (url: Url) => void
}

/** The backgrounds of the player's games, one of which becomes his banner. */
export const ProfileBannerPicker = ({ isOpen, onClose, ...picker }: ProfileBannerPickerProps) => (
  <Modal isOpen={isOpen} closeModal={onClose} fillWindow label="Choose a banner">
    {isOpen && <Picker onClose={onClose} {...picker} />}
  </Modal>
)

/**
 * Mounted only while the dialog is open, so each opening starts with an empty search, the focus in
 * the field and no save under way.
 */
function Picker({ currentBannerUrl, onClose, onPicked }: Omit<ProfileBannerPickerProps, 'isOpen'>) {
  const searchRef = useRef<HTMLInputElement>(null)
  useEffect(() => searchRef.current?.focus(), [])
  const [text, setText] = useState('')
  // The text is trimmed before it settles, so a space at either end makes no new query and no new
  // request.
  const [query, querySettle] = useSettledText(text.trim(), SEARCH_DELAY_MS)
  const [isSaving, setIsSaving] = useState(false)
  const closeIfOpen = useCloseOnce(onClose)
  const { value: assets, isLoading, error, retry } = useLoaded(assetsLoader, query)

  const bannerSave = async ({ id, url }: BannerAsset) => {
    // One save at a time; the cards are disabled by the same flag.
    if (isSaving) return
    setIsSaving(true)
    // Taken before the request, so that it stands for the account that made the choice. Taken
    // after the wait, it would accept whoever is signed in by then.
    const isCurrentAccount = accountGuard()
    try {
      const answer = await answerWithin(ipc.apiVantor.profileBannerSet(id))
      if (!isCurrentAccount()) return
      // A refusal is thrown so that it takes the same way as a call that failed: one message, and
      // the dialog stays open for another choice.
      if (isServiceFailure(answer)) throw new Error(SAVE_FAILED)
      // The address that the service reports comes first. If it is missing or empty, the address
      // of the chosen asset is used, which is why this is || and not ??.
      onPicked((answer?.banner || url).trim())
      toastSuccess('Profile banner updated.')
      closeIfOpen()
    } catch (failure) {
      if (isCurrentAccount()) toastError(ipcErrorMessage(failure, SAVE_FAILED))
    } finally {
      // Runs after the early return for a changed account as well, so the cards can't stay
      // disabled.
      setIsSaving(false)
    }
  }

  return (
    <ModalPanel
      label="Profile"
      title="Choose a banner"
      meta="Backgrounds from non-PC games in your library"
      onClose={onClose}
      headerBottom={
        <SearchField
          ref={searchRef}
          label="Search your library by game title"
          placeholder="Search your library by game title"
          value={text}
          onValueChange={setText}
          onSearch={querySettle}
        />
      }
      bodyClassName="p-4 overflow-y-auto"
    >
      {!assets && isLoading && <ArtworkPickerSkeleton variant="background" preset="vantor" />}
      {!assets && !isLoading && error !== undefined && <LoadFailure title={error} onRetry={retry} />}
      {assets?.length === 0 && (
        <EmptyState
          title={
            query
              ? 'No backgrounds match that search. The game needs a BACKGROUND asset (non-PC).'
              : 'No background assets found in your non-PC library yet.'
          }
        />
      )}
      <div className="profile-banners">
        {assets?.map((asset) => (
          // Each picture loads when its card comes near the view.
          <div key={asset.id}>
            <ArtworkPickerCard
              variant="background"
              imageUrl={asset.urlThumb?.trim() || asset.url.trim() || null}
              alt={asset.gameTitle}
              width={asset.width}
              height={asset.height}
              isSelected={asset.url === currentBannerUrl}
              disabled={isSaving}
              onClick={() => void bannerSave(asset)}
            />
            <p className="mt-1 truncate text-2xs text-hint">{asset.gameTitle}</p>
          </div>
        ))}
      </div>
    </ModalPanel>
  )
}
