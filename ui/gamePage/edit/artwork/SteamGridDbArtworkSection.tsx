import { useEffect, useRef, useState } from 'react'
import type { Id, SteamGridImage, UserGame } from '../../../../common/records'
import { isServiceFailure } from '../../../../common/serviceAnswer'
import { ArtworkGrid, ArtworkPickerCard, ArtworkPickerSkeleton } from '../../../game/artwork/ArtworkPickerCard'
import { type ArtworkVariant, artworkSlots } from '../../../game/artwork/artworkVariants'
import { isUserGameRecord } from '../../../game/portraitGenerate'
import { toastError } from '../../../kit/AppToasts'
import { answerWithin, PICTURE_LIMIT_MS } from '../../../state/loader/answerWithin'
import { ipcErrorMessage } from '../../../state/loader/channelErrors'
import { ChipSelectRow, ChipSelectSkeleton } from './ChipSelectRow'

const MATCHES_MAX = 4

interface SteamGridDbArtworkSectionProps {
  variant: ArtworkVariant
  gameId: Id
  disabled: boolean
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
  const [importingId, setImportingId] = useState<number | null>(null)
  const isImportingNow = useRef(false)

  const imageImport = async ({ id, url }: SteamGridImage) => {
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
      if (isUserGameRecord(answer)) await onImportSuccess(answer)
      else toastError('Could not import image')
    } catch (error) {
      toastError(ipcErrorMessage(error, 'Could not import image'))
    }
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
  const [hasFailed, setHasFailed] = useState(false)
  const url = image.url?.trim() || null
  const thumb = image.thumb?.trim() || null
  const shown = hasFailed || isAnimatedArtwork(image) ? (url ?? thumb) : (thumb ?? url)
  return (
    <ArtworkPickerCard
      {...card}
      imageUrl={shown}
      width={image.width}
      height={image.height}
      referrerPolicy="no-referrer"
      onImageError={() => {
        if (shown !== url) setHasFailed(true)
      }}
    />
  )
}

export const isAnimatedArtwork = ({ tags, style }: Pick<SteamGridImage, 'tags' | 'style'>): boolean =>
  [tags, style].flat().some((word) => /animated|motion|loop|webp|apng/i.test(word ?? ''))

interface SteamGridGame {
  id: number
  name: string
}

/** The games under the title that the player searched for last, and the one whose pictures are shown. */
function useSteamGridGames(query: string, submitToken: number) {
  const [matches, setMatches] = useState<SteamGridGame[]>([])
  const [selectedId, setSelectedId] = useState<number | null>(null)
  const [isSearching, setIsSearching] = useState(false)
  const selectedBefore = useRef<number | null>(null)

  // biome-ignore lint/correctness/useExhaustiveDependencies: typing alone is no search.
  useEffect(() => {
    const text = query.trim()
    let isCurrent = true
    selectedBefore.current = selectedId ?? selectedBefore.current
    setMatches([])
    setSelectedId(null)
    const search = async () => {
      setIsSearching(true)
      try {
        const answer = await answerWithin(ipc.apiVantor.steamGridDbSearch(text))
        if (isServiceFailure(answer)) throw new Error('The search was refused.')
        if (!isCurrent) return
        const found = Array.isArray(answer) ? answer.slice(0, MATCHES_MAX) : []
        const selected = found.find(({ id }) => id === selectedBefore.current) ?? found[0]
        setMatches(found)
        setSelectedId(selected?.id ?? null)
      } catch (error) {
        if (!isCurrent) return
        console.error('[ArtworkPicker] SteamGridDB was not searched:', error)
        toastError('SteamGridDB search failed. Check that STEAM_GRID_DB_API_KEY is set on your API.')
      }
      setIsSearching(false)
    }
    if (text) void search()
    else setIsSearching(false)
    return () => {
      isCurrent = false
    }
  }, [submitToken])

  return { matches, selectedId, setSelectedId, isSearching }
}

const isPortraitOrUnknown = ({ width, height }: SteamGridImage) => !(width > 0) || !(height > 0) || height >= width

function useSteamGridImages(variant: ArtworkVariant, steamGridDbGameId: number | null) {
  const [images, setImages] = useState<SteamGridImage[]>([])
  const [isLoading, setIsLoading] = useState(false)
  useEffect(() => {
    if (steamGridDbGameId === null) return setImages([])
    let isCurrent = true
    const load = async () => {
      setIsLoading(true)
      try {
        const answer = await answerWithin(artworkSlots[variant].steamImagesGet(steamGridDbGameId))
        if (isServiceFailure(answer)) throw new Error('The pictures were refused.')
        const list = Array.isArray(answer) ? answer : []
        if (isCurrent) setImages(variant === 'cover' ? list.filter(isPortraitOrUnknown) : list)
      } catch (error) {
        if (!isCurrent) return
        console.error('[ArtworkPicker] Pictures of SteamGridDB were not loaded:', error)
        toastError('Could not load SteamGridDB artwork.')
      }
      if (isCurrent) setIsLoading(false)
    }
    void load()
    return () => {
      isCurrent = false
    }
  }, [variant, steamGridDbGameId])
  return { images, isLoading }
}
