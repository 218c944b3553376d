// A neighbour's trailer is downloaded before the player steps to it, so that it starts at once.
import { AssetType } from '../../../common/enumerations'
import type { GameAsset, Id } from '../../../common/records'
import { gameLoad } from './gameRecords'

const ENTRIES_LIMIT = 4
const BYTES_LIMIT = 52_428_800

interface PrefetchedTrailer {
  blobUrl: string
  trailerUrl: string
}

/** By game, the one used longest ago first. */
const trailers = new Map<Id, PrefetchedTrailer>()
const underWay = new Set<Id>()

/** A game whose only trailer is not its primary one shows none: it is often that of another version. */
export function dropLoneSecondaryTrailer(assets: readonly GameAsset[] | null | undefined): readonly GameAsset[] {
  const all = assets ?? []
  const [trailer, ...others] = all.filter(({ type }) => type === AssetType.VIDEO_TRAILER)
  if (!trailer || others.length > 0 || trailer.primary === true) return all
  return all.filter(({ id }) => id !== trailer.id)
}

export const isVideoSiteUrl = (url: string): boolean => url.includes('youtube') || url.includes('youtu.be/')
export const isStreamUrl = (url: string): boolean => url.includes('.m3u8')

/** Downloads the game's trailer, if it is a plain file of a sensible size. Never fails. */
export async function prefetchGameTrailer(gameId: Id | null | undefined, gameGet = gameLoad): Promise<void> {
  if (!gameId || underWay.has(gameId) || entryUse(gameId)) return
  underWay.add(gameId)
  try {
    const game = await gameGet(gameId)
    const trailerUrl = dropLoneSecondaryTrailer(game.assets).find(
      ({ type, url }) => type === AssetType.VIDEO_TRAILER && url && !isVideoSiteUrl(url) && !isStreamUrl(url),
    )?.url
    if (!trailerUrl || entryFind(trailerUrl)) return
    const film = await trailerDownload(trailerUrl)
    if (!film) return
    trailers.set(gameId, { blobUrl: URL.createObjectURL(film), trailerUrl })
    for (const [id, { blobUrl }] of [...trailers].slice(0, -ENTRIES_LIMIT)) {
      trailers.delete(id)
      URL.revokeObjectURL(blobUrl)
    }
  } catch (error) {
    console.warn('[trailerPrefetch] failed for', gameId, error)
  } finally {
    underWay.delete(gameId)
  }
}

/** Where the downloaded copy of a trailer is; null when there is none. */
export function getPrefetchedTrailerUrl(trailerUrl: string | null | undefined): string | null {
  const gameId = trailerUrl ? entryFind(trailerUrl) : undefined
  return gameId ? entryUse(gameId)!.blobUrl : null
}

const entryFind = (trailerUrl: string): Id | undefined =>
  [...trailers].find(([, entry]) => entry.trailerUrl === trailerUrl)?.[0]

/** Marks the entry as the one used last. */
function entryUse(gameId: Id): PrefetchedTrailer | undefined {
  const entry = trailers.get(gameId)
  if (!entry) return undefined
  trailers.delete(gameId)
  trailers.set(gameId, entry)
  return entry
}

async function trailerDownload(url: string): Promise<Blob | null> {
  const stop = new AbortController()
  const response = await fetch(url, { credentials: 'omit', signal: stop.signal })
  if (response.ok && !(Number(response.headers.get('Content-Length')) > BYTES_LIMIT)) {
    const film = await response.blob()
    return film.size > BYTES_LIMIT ? null : film
  }
  stop.abort()
  return null
}
