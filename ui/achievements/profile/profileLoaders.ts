/*
 * Fetches a player's profile and the pages of its game lists, each through a keyed loader that
 * asks the ipc API and turns a failed answer into a thrown error. The profile comes as one record
 * whose missing lists are filled in as empty. The three page loaders share pageGet, which brings
 * differently named answers into one shape of games and total. Page keys count from 0 while the
 * requests count from 1, so each of them adds 1 on the way out.
 */
import type { SystemCodeType } from '../../../common/enumerations'
import type { CollectionGame, Id, UserGame, UserProfile } from '../../../common/records'
import { isServiceFailure, type ServiceAnswer } from '../../../common/serviceAnswer'
import { answerWithin } from '../../state/loader/answerWithin'
import { keyedLoaderCreate } from '../../state/loader/keyedLoader'

const PROFILE_FAILED = 'Failed to load profile.'
const GAMES_FAILED = 'Could not load games.'

export const RECENT_PAGE_SIZE = 8
export const COLLECTION_PAGE_SIZE = 14

/** What a player shows of himself; null when there is no such player. */
export const profileLoader = keyedLoaderCreate(
  '[UserProfile] Not loaded',
  async (userId: Id): Promise<UserProfile | null> => {
    const answer = await answerWithin(ipc.apiVantor.userProfileGet(userId))
    // This has to stand before the next line, which would turn a 404 into an error like any other
    // failure.
    if (isServiceFailure(answer) && answer?.statusCode === 404) return null
    if (isServiceFailure(answer) || !answer?.user) throw new Error(PROFILE_FAILED)
    // The tabs count on every list.
    return {
      ...answer,
      recentlyPlayed: answer.recentlyPlayed ?? [],
      favorites: { collectionGames: answer.favorites?.collectionGames ?? [] },
      collections: answer.collections ?? [],
      playlists: answer.playlists ?? [],
      vantorUnlocks: answer.vantorUnlocks ?? [],
      recentAchievements: answer.recentAchievements ?? [],
    }
  },
)

export interface GamesPage<Game> {
  games: Game[]
  total: number
}

/**
 * Waits for the answer, lets read pick the list and its total out of it, and throws one message
 * for whatever goes wrong.
 */
async function pageGet<Answer, Game>(
  request: Promise<ServiceAnswer<Answer>>,
  read: (answer: Answer) => { games: Game[] | undefined; total: number | undefined },
): Promise<GamesPage<Game>> {
  const answer = await answerWithin(request)
  if (isServiceFailure(answer)) throw new Error(GAMES_FAILED)
  const { games, total } = read(answer as Answer)
  // An answer without a list counts as a failure and not as an empty page.
  if (!Array.isArray(games)) throw new Error(GAMES_FAILED)
  // A missing total falls back to the length of this page, while a total of 0 is kept.
  return { games, total: total ?? games.length }
}

interface PageKey {
  userId: Id
  /** Counted from 0. */
  page: number
}

export const recentPageLoader = keyedLoaderCreate(
  '[UserProfile] Recent games not loaded',
  ({ userId, page }: PageKey) =>
    pageGet<{ items: UserGame[]; total: number }, UserGame>(
      ipc.apiVantor.userProfileRecentlyPlayedGet(userId, { page: page + 1, limit: RECENT_PAGE_SIZE }),
      ({ items, total }) => ({ games: items, total }),
    ),
)

interface CollectionAnswer {
  collectionGames: CollectionGame[]
  gameCount: number
}
/**
 * Favorites and collections answer with the same two fields, so they share this reader.
 */
const collectionRead = ({ collectionGames, gameCount }: CollectionAnswer) => ({
  games: collectionGames,
  total: gameCount,
})

export const favoritesPageLoader = keyedLoaderCreate(
  '[UserProfile] Favourites not loaded',
  ({ userId, page, systemCode }: PageKey & { systemCode?: SystemCodeType }) =>
    pageGet(
      ipc.apiVantor.userProfileFavoritesGet(userId, { page: page + 1, limit: COLLECTION_PAGE_SIZE, systemCode }),
      collectionRead,
    ),
)

export const collectionPageLoader = keyedLoaderCreate(
  '[UserProfile] Collection not loaded',
  ({ userId, page, collectionId }: PageKey & { collectionId: Id }) =>
    pageGet(
      ipc.apiVantor.userProfileCollectionGet(userId, collectionId, { page: page + 1, limit: COLLECTION_PAGE_SIZE }),
      collectionRead,
    ),
)
