import toast from 'react-hot-toast'
import { create } from 'zustand'
import type { Id } from '../../common/records'
import { isSessionExpired } from '../../common/serviceAnswer'
import { accountGuard, accountStoreRegister } from '../state/account/accountStores'
import { answerWithin } from '../state/loader/answerWithin'

interface FavoritesData {
  /** A game without an entry has not been asked for yet, and shows as none. */
  favorites: Record<Id, boolean>
  /** The games whose flag is being fetched. */
  loading: Record<Id, boolean>
  /** The games whose flag is being changed; their stars are disabled. */
  pending: Record<Id, boolean>
  /** True once all favourites are known: a game without an entry is none then, and nobody need ask for it. */
  isComplete: boolean
}

export interface FavoritesState extends FavoritesData {
  /** Fetches the game's flag, once. */
  loadFavoriteStatus(gameId: Id): Promise<void>
  /** Flips the game's flag at once, and back when the service refuses. Does nothing while a change is under way. */
  toggleFavorite(gameId: Id): Promise<void>
  /** Takes the whole list of favourites, which spares a request for every card. */
  favoritesTake(gameIds: Id[]): void
}

const favoritesEmpty: FavoritesData = { favorites: {}, loading: {}, pending: {}, isComplete: false }

/** Whether a game is a favourite, the same for every screen that shows a star. */
export const useFavoritesStore = create<FavoritesState>()((set, get) => {
  const entrySet = (field: 'favorites' | 'loading' | 'pending', gameId: Id, value: boolean) =>
    set((state) => ({ [field]: { ...state[field], [gameId]: value } }))

  return {
    ...favoritesEmpty,

    loadFavoriteStatus: async (gameId) => {
      const { favorites, loading, isComplete } = get()
      if (isComplete || gameId in favorites || loading[gameId]) return
      const isCurrentAccount = accountGuard()
      entrySet('loading', gameId, true)
      const answer = await answerAsk(ipc.apiVantor.gameFavoriteGet(gameId))
      // A change that began meanwhile has ended the fetch: its own answer decides.
      if (!isCurrentAccount() || !get().loading[gameId]) return
      const isFavorite = flagOf(answer)
      if (isFavorite !== null) entrySet('favorites', gameId, isFavorite)
      // An expired session leads to the sign-in page, where a toast about a star would only disturb.
      else if (!isSessionExpired(answer)) failureShow('Could not load favorite status.')
      entrySet('loading', gameId, false)
    },

    toggleFavorite: async (gameId) => {
      const { favorites, pending } = get()
      if (pending[gameId]) return
      const isCurrentAccount = accountGuard()
      const flagBefore = favorites[gameId]
      const isAdding = !flagBefore
      entrySet('favorites', gameId, isAdding)
      entrySet('pending', gameId, true)
      entrySet('loading', gameId, false)
      const { gameFavoriteAdd, gameFavoriteRemove } = ipc.apiVantor
      const isFavorite = flagOf(await answerAsk(isAdding ? gameFavoriteAdd(gameId) : gameFavoriteRemove(gameId)))
      if (!isCurrentAccount()) return
      if (isFavorite !== null) entrySet('favorites', gameId, isFavorite)
      else {
        failureShow(isAdding ? 'Could not add this favorite.' : 'Could not remove this favorite.')
        set((state) => ({ favorites: entryRestore(state.favorites, gameId, flagBefore) }))
      }
      entrySet('pending', gameId, false)
    },

    favoritesTake: (gameIds) =>
      set(({ favorites }) => ({
        // Flags that the player has changed are newer than the list.
        favorites: { ...Object.fromEntries(gameIds.map((gameId) => [gameId, true])), ...favorites },
        isComplete: true,
      })),
  }
})

accountStoreRegister(() => useFavoritesStore.setState(favoritesEmpty))

/** The service's answer; null when there is none. */
async function answerAsk(request: Promise<unknown>): Promise<unknown> {
  try {
    return await answerWithin(request)
  } catch (error) {
    console.error('[FavoritesStore] The call failed:', error)
    return null
  }
}

/** The flag in the service's answer; null when the call failed. */
function flagOf(answer: unknown): boolean | null {
  const isFavorite = (answer as { isFavorite?: unknown } | null)?.isFavorite
  return typeof isFavorite === 'boolean' ? isFavorite : null
}

/** A flag that was never loaded is forgotten again, so that the next screen asks for it. */
function entryRestore(favorites: Record<Id, boolean>, gameId: Id, flag: boolean | undefined): Record<Id, boolean> {
  const { [gameId]: _changed, ...others } = favorites
  return flag === undefined ? others : { ...others, [gameId]: flag }
}

// One toast for all cards that fail for the same reason.
const failureShow = (message: string) => toast.error(message, { id: message })

/** What a press on the star of a game does, for screen readers. */
export const favoriteStarLabel = (title: string, isFavorite: boolean): string =>
  isFavorite ? `Remove ${title} from favorites` : `Add ${title} to favorites`
