/*
 * Lets the player search SteamGridDB and import one of its pictures into an artwork slot of the
 * game. A submitted query goes through `useSteamGridGames`, which yields a few matches and the
 * selected one; that id feeds `useSteamGridImages`, whose pictures are drawn as cards. A click on
 * a card sends its address off for upload and hands the updated record to `onImportSuccess`.
 * Failed lookups and failed imports are told as toasts.
 */
import { useEffect, useRef, useState } from 'react'
import type { Id, SteamGridImage, UserGame } from '../../../../common/records'
import { serviceAnswerOrThrow } from '../../../../common/serviceAnswer'
import { ArtworkGrid, ArtworkPickerCard, ArtworkPickerSkeleton } from '../../../game/artwork/ArtworkPickerCard'
import { type ArtworkVariant, artworkSlots } from '../../../game/artwork/artworkVariants'
import { isUserGameRecord } from '../../../game/portraitGenerate'
import { toastError } from '../../../kit/AppToasts'
import { answerWithin, PICTURE_LIMIT_MS } from '../../../state/loader/answerWithin'
import { ipcErrorMessage } from '../../../state/loader/channelErrors'
import { keyedLoaderCreate } from '../../../state/loader/keyedLoader'
import { useLoaded } from '../../../state/loader/useLoaded'
import { ChipSelectRow, ChipSelectSkeleton } from './ChipSelectRow'

const MATCHES_MAX = 4

interface SteamGridDbArtworkSectionProps {
  variant: ArtworkVariant
  gameId: Id
  disabled: boolean
  /**
   * Follows the typing, but is taken up only when `externalSearchSubmitToken` changes.
   */
  externalSearchQuery: string
  /** Another number is another search. */
  externalSearchSubmitToken: number
  onImportBusy: (isBusy: boolean) => void
  onImportSuccess: (userGame: UserGame) => Promise<void>
}

/** Pictures that the players of SteamGridDB have made. */
export function SteamGridDbArtworkSection({
  variant,
  gameId,
  disabled,
  externalSearchQuery,
  externalSearchSubmitToken,
  onImportBusy,
  onImportSuccess,
}: SteamGridDbArtworkSectionProps) {
  const { matches, selectedId, setSelectedId, isSearching } = useSteamGridGames(
    externalSearchQuery,
    externalSearchSubmitToken,
  )
  const { images, isLoading } = useSteamGridImages(variant, selectedId)
  // Id of the picture on its way; it marks that card as busy and disables the other cards and the
  // matches.
  const [importingId, setImportingId] = useState<number | null>(null)
  // A ref beside the state, because a second click can arrive before React has drawn the disabled
  // cards. The ref is already true by then.
  const isImportingNow = useRef(false)

  const imageImport = async ({ id, url }: SteamGridImage) => {
    // A card may show its thumb although `url` is blank. A click on such a card does nothing.
    if (!url?.trim() || disabled || isImportingNow.current) return
    isImportingNow.current = true
    setImportingId(id)
    onImportBusy(true)
    try {
      const { assetKind } = artworkSlots[variant]
      const answer = await answerWithin(
        ipc.apiVantor.userGameSteamGridAssetUpload(gameId, assetKind, url.trim()),
        PICTURE_LIMIT_MS,
      )
      // Only a user game record counts as success. `onImportSuccess` is awaited inside the try, so
      // the cards stay locked until it is done, and its failure is told as a failed import.
      if (isUserGameRecord(answer)) await onImportSuccess(answer)
      else toastError('Could not import image')
    } catch (error) {
      toastError(ipcErrorMessage(error, 'Could not import image'))
    }
    // Reached after success and failure alike, since the catch does not throw again. Without these
    // three resets the picker would stay locked.
    isImportingNow.current = false
    setImportingId(null)
    onImportBusy(false)
  }

  return (
    <>
      {isSearching ? (
        <ChipSelectSkeleton label="Matches" count={3} />
      ) : (
        matches.length > 0 && (
          <ChipSelectRow
            label="Matches"
            items={matches.map(({ id, name }) => ({ key: String(id), label: name }))}
            activeKey={String(selectedId)}
            onChange={(key) => setSelectedId(Number(key))}
            disabled={disabled || isLoading || importingId !== null}
          />
        )
      )}
      {(selectedId !== null || isSearching) && (
        <div style={{ minHeight: `${artworkSlots[variant].steamMinHeight}rem` }}>
          {isSearching || isLoading ? (
            <ArtworkPickerSkeleton variant={variant} preset="steam" />
          ) : images.length === 0 ? (
            <p>No artwork returned for this game.</p>
          ) : (
            <ArtworkGrid variant={variant} preset="steam">
              {images.map((image) => (
                <SteamGridCard
                  key={image.id}
                  variant={variant}
                  image={image}
                  disabled={disabled || importingId !== null}
                  isBusy={image.id === importingId}
                  onClick={() => imageImport(image)}
                />
              ))}
            </ArtworkGrid>
          )}
        </div>
      )}
    </>
  )
}

interface SteamGridCardProps {
  variant: ArtworkVariant
  image: SteamGridImage
  disabled: boolean
  isBusy: boolean
  onClick: () => void
}

/** Shows the small copy, unless it is missing or stands still where the picture moves. */
function SteamGridCard({ image, ...card }: SteamGridCardProps) {
  // Set once the thumb could not be loaded, and kept while the card is mounted.
  const [hasFailed, setHasFailed] = useState(false)
  const url = image.url?.trim() || null
  const thumb = image.thumb?.trim() || null
  // A still picture with both addresses shows its thumb. After a failure, or with a tag such as
  // `animated`, it shows the full address. Either one stands in for the other when that is
  // missing, and null is left when both are.
  const shown = hasFailed || isAnimatedArtwork(image) ? (url ?? thumb) : (thumb ?? url)
  return (
    <ArtworkPickerCard
      {...card}
      imageUrl={shown}
      width={image.width}
      height={image.height}
      referrerPolicy="no-referrer"
      onImageError={() => {
        // Only a failing thumb leads to a second try. When the full address itself fails, there is
        // nothing else to turn to.
        if (shown !== url) setHasFailed(true)
      }}
    />
  )
}

/**
 * Judges by words alone: tags and style become one list, and a match anywhere in one word is
 * enough. `webp` counts too, so a still picture tagged that way is shown by its full address.
 */
export const isAnimatedArtwork = ({ tags, style }: Pick<SteamGridImage, 'tags' | 'style'>): boolean =>
  [tags, style].flat().some((word) => /animated|motion|loop|webp|apng/i.test(word ?? ''))

interface SteamGridGame {
  id: number
  name: string
}

/**
 * Keyed by the trimmed search text.
 */
const steamGridGamesLoader = keyedLoaderCreate(
  '[ArtworkPicker] SteamGridDB was not searched',
  async (text: string): Promise<SteamGridGame[]> => {
    // An error body has to become a thrown error here; otherwise the next line would take it for a
    // search without matches and no toast would appear.
    const answer = serviceAnswerOrThrow(await answerWithin(ipc.apiVantor.steamGridDbSearch(text)))
    return Array.isArray(answer) ? answer.slice(0, MATCHES_MAX) : []
  },
)

/** The games under the title that the player searched for last, and the one whose pictures are shown. */
function useSteamGridGames(query: string, submitToken: number) {
  // The text last submitted. It is kept apart from `query`, which changes while the player types.
  const [text, setText] = useState('')
  // Not cleared by a new search. With game 7 chosen, a search that finds 3 and 7 keeps 7; one that
  // finds 3 and 5 selects 3, and 7 returns with a later search that finds it.
  const [chosenId, setSelectedId] = useState<number | null>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: typing alone is no search.
  useEffect(() => setText(query.trim()), [submitToken])
  // A blank query becomes a null key, so there is no text to search for.
  const { value, isLoading, error } = useLoaded(steamGridGamesLoader, text || null)
  useFailureToast(error, 'SteamGridDB search failed. Check that STEAM_GRID_DB_API_KEY is set on your API.')
  const matches = value ?? []
  // The chosen game stays chosen through the next searches, as long as they find it.
  const selected = matches.find(({ id }) => id === chosenId) ?? matches[0]
  // Loading counts as searching only while there is no value, so matches already at hand are not
  // replaced by the skeleton.
  return { matches, selectedId: selected?.id ?? null, setSelectedId, isSearching: !value && isLoading }
}

/**
 * Written as `!(width > 0)` so that undefined and NaN pass as unknown, like zero. 600 by 900 and
 * squares pass as well; 920 by 430 does not.
 */
const isPortraitOrUnknown = ({ width, height }: SteamGridImage) => !(width > 0) || !(height > 0) || height >= width

/**
 * The variant is part of the key because it decides both which call is made and whether landscape
 * pictures are dropped, which happens for `cover` alone.
 */
const steamGridImagesLoader = keyedLoaderCreate(
  '[ArtworkPicker] Pictures of SteamGridDB were not loaded',
  async ({ variant, steamGridDbGameId }: { variant: ArtworkVariant; steamGridDbGameId: number }) => {
    const answer = serviceAnswerOrThrow(await answerWithin(artworkSlots[variant].steamImagesGet(steamGridDbGameId)))
    const images = Array.isArray(answer) ? answer : []
    return variant === 'cover' ? images.filter(isPortraitOrUnknown) : images
  },
)

function useSteamGridImages(variant: ArtworkVariant, steamGridDbGameId: number | null) {
  const key = steamGridDbGameId === null ? null : { variant, steamGridDbGameId }
  const { value, isLoading, error } = useLoaded(steamGridImagesLoader, key)
  useFailureToast(error, 'Could not load SteamGridDB artwork.')
  return { images: value ?? [], isLoading: !value && isLoading }
}

/**
 * The toast belongs to an effect, so it appears when the error or the text changes and not on each
 * render. The same message again, with no undefined in between, brings no second toast.
 */
function useFailureToast(error: string | undefined, text: string) {
  useEffect(() => {
    if (error !== undefined) toastError(text)
  }, [error, text])
}
