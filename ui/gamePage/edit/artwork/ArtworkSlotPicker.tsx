/*
 * Offers pictures for one slot of a game from the catalogue, from SteamGridDB and from the
 * player's disk, and stores the chosen one. Search text and catalogue results live in
 * `useArtworkPickerStore`, whose session must have been started for the game; `CatalogArtwork`
 * reads them from there directly. `useSlotSave` is called once and its result shared by both
 * sections, so a save in one locks the other. Each way of taking a picture ends in `applied`,
 * which updates the store, shows a toast and awaits `onApplied`.
 */
import { type ReactNode, useState } from 'react'
import { countText } from '../../../../common/countText'
import type { GameAsset, Id, UserGame } from '../../../../common/records'
import {
  ArtworkGrid,
  ArtworkPickerCard,
  ArtworkPickerSkeleton,
  ArtworkUploadCard,
} from '../../../game/artwork/ArtworkPickerCard'
import { type ArtworkVariant, artworkSlots, nounCapitalised } from '../../../game/artwork/artworkVariants'
import { withCacheBust } from '../../../game/GameAssetSelect'
import { userGameDisplayTitle } from '../../../game/gameTitles'
import { isUserGameRecord } from '../../../game/portraitGenerate'
import { toastSuccess } from '../../../kit/AppToasts'
import { PlainButton, SearchField } from '../../../kit/ComponentKit'
import { LoadFailure } from '../../../kit/LoadFailure'
import { Spinner } from '../../../kit/Spinner'
import { answerWithin, PICTURE_LIMIT_MS } from '../../../state/loader/answerWithin'
import { useBusyAction } from '../../../state/loader/useBusyAction'
import { useArtworkPickerStore } from './ArtworkPickerStore'
import { ChipSelectRow, ChipSelectSkeleton } from './ChipSelectRow'
import { SteamGridDbArtworkSection } from './SteamGridDbArtworkSection'
import '../../../game/artwork/artwork.css'

interface ArtworkSlotPickerProps {
  variant: ArtworkVariant
  gameId: Id
  /** Awaited after every picture that was taken. */
  onApplied: () => Promise<void>
}

/** Where the player picks one of a game's pictures: from the catalogue, from SteamGridDB or from the disk. */
export function ArtworkSlotPicker({ variant, gameId, onApplied }: ArtworkSlotPickerProps) {
  const { loading, loadError, game, userGame, searchDraft, vantorSearchBusy, ...store } = useArtworkPickerStore()
  // Handed to the SteamGridDB section as a token. It rises with each search, so it differs even
  // when the same text is submitted twice.
  const [submitCount, setSubmitCount] = useState(0)
  // Has to stand above the early returns below, since React needs the same hooks to run in every
  // render.
  const slot = useSlotSave(variant, gameId, onApplied)

  if (loading) return <Spinner className="py-24" />
  // A retry begins the session afresh, which sets the whole state back. The callback is therefore
  // read from the store and passed in again, with null turned into the undefined that the
  // parameter accepts.
  if (loadError || !game)
    return (
      <LoadFailure
        title="Could not load game assets."
        onRetry={() => store.initializeSession({ gameId, onUserGameUpdated: store.onUserGameUpdated ?? undefined })}
      />
    )

  const title = userGameDisplayTitle(game, userGame).trim()
  // One search serves both sources: the store asks the catalogue, and the raised count tells the
  // SteamGridDB section that the text was submitted.
  const search = () => {
    void store.submitVantorSearch()
    setSubmitCount(submitCount + 1)
  }
  return (
    <div className="edit-tab">
      <div className="flex gap-2">
        <SearchField
          label="Search for artwork"
          placeholder={title}
          value={searchDraft}
          onValueChange={store.setSearchDraft}
          onSearch={search}
        />
        <PlainButton disabled={vantorSearchBusy || slot.isBusy} onClick={search}>
          {vantorSearchBusy && <Spinner size={16} />}
          Search
        </PlainButton>
      </div>
      <CatalogArtwork variant={variant} title={title} slot={slot} />
      <ArtworkSection badge="SG" title="SteamGridDB" host="steamgriddb.com">
        <SteamGridDbArtworkSection
          variant={variant}
          gameId={gameId}
          disabled={slot.isBusy}
          externalSearchQuery={searchDraft}
          externalSearchSubmitToken={submitCount}
          onImportBusy={slot.setIsImporting}
          onImportSuccess={slot.imported}
        />
      </ArtworkSection>
    </div>
  )
}

interface ArtworkSectionProps {
  badge: string
  title: string
  host: string
  trailing?: ReactNode
  children: ReactNode
}

const ArtworkSection = ({ badge, title, host, trailing, children }: ArtworkSectionProps) => (
  <section className="kit-card artwork-section">
    <header className="artwork-section-header">
      <span className="artwork-source-badge" aria-hidden>
        {badge}
      </span>
      <h3 className="edit-box-title">{title}</h3>
      <span className="artwork-source-host">{host}</span>
      {trailing}
    </header>
    {children}
  </section>
)

/**
 * Derived from the hook, so the prop's type follows whatever `useSlotSave` returns.
 */
type SlotSave = ReturnType<typeof useSlotSave>

function CatalogArtwork({ variant, title, slot }: { variant: ArtworkVariant; title: string; slot: SlotSave }) {
  const picker = useArtworkPickerStore()
  const { vantorResults, vantorSearchGame, vantorSearchBusy, vantorAssetsBusy, vantorSearchError, userGame } = picker
  // The variant decides which asset types are offered and which field of the player's record holds
  // the override.
  const { types, field } = artworkSlots[variant]
  // Before a result is loaded there is no game, which gives an empty list and a count of 0.
  const assets = (vantorSearchGame?.assets ?? []).filter(({ type }) => types.includes(type))
  // Undefined without a record or an override. The card below therefore tests it for truth before
  // comparing; otherwise a picture without an address would match a missing override and be marked
  // as current.
  const current = userGame?.[field]?.trim()
  // The search and the loading of pictures follow one another, and a single skeleton covers both.
  // The upload card sits in the grid, so it too appears only after loading, and only if there is
  // no search error.
  const isLoading = vantorSearchBusy || vantorAssetsBusy
  return (
    <ArtworkSection
      badge="VA"
      title="Vantor DB"
      host="vantor.example"
      trailing={<span className="ml-auto text-steel">{countText(assets.length, 'result')}</span>}
    >
      {vantorResults.length > 0 ? (
        <ChipSelectRow
          label="Matches"
          items={vantorResults.map(({ id, title }) => ({ key: id, label: title }))}
          activeKey={picker.selectedVantorGameId ?? '__none__'}
          onChange={picker.loadVantorResultGame}
          disabled={vantorSearchBusy || slot.isBusy}
        />
      ) : (
        vantorSearchBusy && <ChipSelectSkeleton label="Matches" count={4} />
      )}
      {isLoading ? (
        <ArtworkPickerSkeleton variant={variant} preset="vantor" />
      ) : vantorSearchError ? (
        <p>{vantorSearchError}</p>
      ) : (
        <ArtworkGrid variant={variant} preset="vantor">
          {assets.map((asset) => (
            <ArtworkPickerCard
              key={asset.id}
              variant={variant}
              imageUrl={withCacheBust(asset.url?.trim() || asset.urlThumb, picker.assetImgCacheBust) || null}
              alt={asset.gameTitle?.trim() || title}
              width={asset.width}
              height={asset.height}
              disabled={slot.isBusy}
              isSelected={Boolean(current) && current === asset.url?.trim()}
              selectedLabel="Current override"
              onClick={() => slot.choose(asset)}
            />
          ))}
          <ArtworkUploadCard variant={variant} disabled={slot.isBusy} isBusy={slot.isBusy} onFile={slot.upload} />
        </ArtworkGrid>
      )}
    </ArtworkSection>
  )
}

/** Stores a picture as the player's choice for the slot; one at a time. */
function useSlotSave(variant: ArtworkVariant, gameId: Id, onApplied: () => Promise<void>) {
  // Covers choosing and uploading, which run through `run`. Imports are tracked apart, and
  // `isBusy` joins the two.
  const [isSaving, run] = useBusyAction()
  // The SteamGridDB section does its import itself and reports it through this setter, so the
  // catalogue cards and the search button are disabled meanwhile.
  const [isImporting, setIsImporting] = useState(false)
  const { noun, field, assetKind } = artworkSlots[variant]
  // The actions are created once with the store and stay the same, so they are read without
  // subscribing to it.
  const { applyUserGameResponse, refreshGameAssets } = useArtworkPickerStore.getState()

  // The store is updated first, so the new override is already in place when the toast appears and
  // `onApplied` runs. `text` completes the toast's sentence after the slot's noun.
  const applied = async (userGame: UserGame, text: string) => {
    applyUserGameResponse(userGame)
    toastSuccess(`${nounCapitalised(variant)} ${text}`)
    await onApplied()
  }

  return {
    isBusy: isSaving || isImporting,
    setIsImporting,
    choose: (asset: GameAsset) => {
      const url = asset.url?.trim()
      const failure = `Could not save ${noun} preference`
      // The saved value is the picture's full address. A card can show a thumbnail alone, and
      // clicking such a card saves nothing.
      if (url)
        void run(async () => {
          // `field` is a computed key, so the patch touches just the slot's own preference.
          const answer = await answerWithin(ipc.apiVantor.userGamePreferencesPatch(gameId, { [field]: url }))
          // An answer that is not a player's record must not reach the store, so it is turned into
          // a failure before `applied`.
          if (!isUserGameRecord(answer)) throw new Error(failure)
          await applied(answer, 'preference saved')
        })
    },
    upload: (file: File) => {
      const failure = `Could not upload ${noun}`
      void run(async () => {
        // The buffer carries neither name nor type, so both are passed beside it.
        const bytes = await file.arrayBuffer()
        const answer = await answerWithin(
          ipc.apiVantor.userGameCustomAssetUpload(gameId, assetKind, bytes, file.name, file.type),
          PICTURE_LIMIT_MS,
        )
        if (!isUserGameRecord(answer)) throw new Error(failure)
        // An upload adds a picture to the game, so its assets are read again. This is not awaited,
        // and it has its own `catch`, so a failed refresh neither holds up nor fails the upload.
        void refreshGameAssets().catch(assetsFailureLog)
        await applied(answer, 'uploaded')
      })
    },
    // The picture has already been stored by the import, so there is no request here: the record
    // it returned goes straight to `applied`.
    imported: async (userGame: UserGame) => {
      void refreshGameAssets().catch(assetsFailureLog)
      await applied(userGame, 'applied')
    },
  }
}

/** The picture is saved all the same. */
const assetsFailureLog = (error: unknown) => console.error('[ArtworkPicker] The game was not read again:', error)
