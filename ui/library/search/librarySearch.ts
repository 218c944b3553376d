/*
 * Asks the service for games whose title matches and cuts each answer down to the fields of a
 * result row. The call runs under a time limit, then through a check that throws on a failed
 * answer, and only then are the hits mapped to rows. A search that found something also leaves a
 * usage event.
 */
import { UsageEventSource, UsageEventType } from '../../../common/enumerations'
import { apiListOrThrow } from '../../../common/serviceAnswer'
import type { SearchResultRow } from '../../game/SearchResultHelpers'
import { usageEventRecord } from '../../state/achievements/usageEvents'
import { answerWithin } from '../../state/loader/answerWithin'
import { keyedLoaderCreate } from '../../state/loader/keyedLoader'

/**
 * Sent along with the request, so a result of exactly 100 rows may not be the whole list.
 */
const RESULTS_LIMIT = 100
/** A search without an answer counts as failed after this time, also while the service answers other calls. */
const ANSWER_LIMIT_MS = 20_000

/** The games of the library that match a title, the best match first. */
export const searchLoader = keyedLoaderCreate('[LibrarySearch] The search failed', async (title: string) => {
  const answer = await answerWithin(ipc.apiVantor.gamesSearch({ title, limit: RESULTS_LIMIT }), ANSWER_LIMIT_MS)
  const hits = apiListOrThrow(answer, 'The search could not be carried out.')
  // Not awaited, so the rows do not wait for the event to be stored.
  if (hits.length > 0) searchRecord()
  return hits.map(
    ({ game, userGame }): SearchResultRow => ({
      game: {
        id: game.id,
        systemCode: game.systemCode,
        title: game.title,
        year: game.year,
        rating: game.rating,
        rom: game.rom,
        versions: game.versions,
        urlFrontCoverPortrait: game.urlFrontCoverPortrait,
        urlFrontCover: game.urlFrontCover,
        gamePublishers: game.gamePublishers,
      },
      userGame: userGame ? { timesPlayedCount: userGame.timesPlayedCount } : undefined,
    }),
  )
})

/**
 * Catches its own error because the caller lets go of the promise: a failed record ends in the
 * console and the search still succeeds.
 */
function searchRecord(): void {
  usageEventRecord({
    uid: 'library-search',
    source: UsageEventSource.APP,
    event: UsageEventType.LIBRARY_SEARCH,
  }).catch((error) => console.error('[LibrarySearch] The search could not be recorded:', error))
}
