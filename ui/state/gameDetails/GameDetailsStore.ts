import { create } from 'zustand'
import { useShallow } from 'zustand/react/shallow'
import type { UserGamesQuery } from '../../../common/channel'
import { RegionType } from '../../../common/enumerations'
import type { Album, Game, Id, UserFile, UserGame } from '../../../common/records'
import { apiListOrThrow, serviceContentOrThrow } from '../../../common/serviceAnswer'
import { accountGuard, accountStoreRegister } from '../account/accountStores'
import { useUserEmulatorStore } from '../emulators/UserEmulatorStore'
import { ipcErrorMessage } from '../loader/channelErrors'
import { uiLogAdd } from '../log/uiLog'
import { type GameRecords, gameRecordsLoad, userGameLoad } from './gameRecords'
import { prefetchGameTrailer } from './trailerPrefetch'

/** Set by a page that opens its games in the order of a collection. */
export interface CollectionNavContext {
  type: 'collection'
  collectionId: Id
  orderedGames: { gameId: Id; systemCode: string }[]
  /** The game around which previous and next are taken. */
  anchorGameId: Id
}

export type NavDirection = 'prev' | 'next'

/** The library filters under which the player sees the game; `sortBy` may end in "_desc". */
export interface GameNavigationFilters extends Omit<UserGamesQuery, 'sortBy' | 'sortDirection'> {
  sortBy?: string
}

interface GameDetailsData {
  game: Game | null
  userGame: UserGame | null
  albums: Album[]
  /** Cheats of the game, without patches. */
  cheatCount: number
  /** True while a game loads and none is shown yet. */
  isLoading: boolean
  /** The game is shown as the last page knew it, and its records may still come. */
  isOutdated: boolean
  /** Why there is no game to show, for the player to read. It can be asked for again. */
  error: string | null
  isLoadingAlbums: boolean
  /** Why the albums are not known, for the player to read. */
  albumsError: string | null
  currentGameId: Id | null
  prevGameId: Id | null
  nextGameId: Id | null
  isLoadingNav: boolean
  collectionNavContext: CollectionNavContext | null
  /** The neighbours, as far as they have been loaded ahead. */
  gamesAhead: readonly GameRecords[]
}

interface GameDetailsState extends GameDetailsData {
  /** Does nothing for the game that is there or under way, unless `force` asks anew. One that failed is asked for again. */
  fetchGameData(gameId: Id, options?: { force?: boolean }): Promise<void>
  fetchGameNavigation(gameId: Id, filters: GameNavigationFilters): Promise<void>
  fetchGameAlbums(gameId: Id): Promise<void>
  /** Rejects when the service refuses the change. */
  userFileUpdate(userFileId: Id, changes: Partial<UserFile>): Promise<void>
  userFilesUpdate(userFiles: (Partial<UserFile> & { id: Id })[]): Promise<void>
  setGame(game: Game): void
  setUserGame(userGame: UserGame | null): void
  setCollectionNavContext(context: CollectionNavContext | null): void
  setCollectionNavAnchor(gameId: Id): void
  setNavDirection(direction: NavDirection): void
  /** The direction of the last step to another game; null when it is asked for again. */
  takeNavDirection(): NavDirection | null
  /** The page is left. */
  clearGameDetails(): void
  /** The next player finds nothing of this one. */
  accountLeave(): void
}

const NEIGHBOUR_LIMIT_MS = 5000
/** How long the last game stays while the next one loads. Later, the player would take it for the next one. */
const LAST_GAME_LIMIT_MS = 2000
/** So long nothing is begun with what the last page knew of a game: its records usually come sooner. */
const OUTDATED_LIMIT_MS = 1000
/** The neighbours are loaded ahead only for a game on which the player stays for this long. */
const PREFETCH_DELAY_MS = 150
/** Records that were loaded ahead longer ago are not used: the player may have changed the game elsewhere. */
const AHEAD_AGE_MS = 60_000

const gameDetailsEmpty: GameDetailsData = {
  game: null,
  userGame: null,
  albums: [],
  cheatCount: 0,
  isLoading: false,
  isOutdated: false,
  error: null,
  isLoadingAlbums: false,
  albumsError: null,
  currentGameId: null,
  prevGameId: null,
  nextGameId: null,
  isLoadingNav: false,
  collectionNavContext: null,
  gamesAhead: [],
}

/** The one game that the game pages and their dialogs show. */
export const useGameDetailsStore = create<GameDetailsState>()((set, get) => {
  let navDirection: NavDirection | null = null
  let navigationCount = 0
  let loadCount = 0
  let prefetchTimer: ReturnType<typeof setTimeout> | undefined
  /** The game of the last page, which can be shown and played while the service is away. */
  let recordsLast: GameRecords | null = null
  const recordsAhead = new Map<Id, { records: Promise<GameRecords>; loadedAt: number }>()

  /** Returns a function that tells, after an answer, whether the page still shows this game to the same player. */
  const currentGuard = (gameId: Id | null) => {
    const isCurrentAccount = accountGuard()
    return () => isCurrentAccount() && get().currentGameId === gameId
  }

  const cheatsCount = async (gameId: Id) => {
    const systemCode = get().game?.systemCode
    if (get().currentGameId !== gameId || !systemCode) return
    const isCurrent = currentGuard(gameId)
    try {
      const answer = await ipc.apiVantor.gameCheatForLaunchGet({ gameId, systemCode, region: RegionType.UNKNOWN })
      const cheats = apiListOrThrow(answer, 'The cheats could not be loaded.').filter(({ kind }) => kind !== 'PATCH')
      if (isCurrent()) set({ cheatCount: cheats.reduce((count, cheat) => count + (cheat.cheatCount ?? 0), 0) })
    } catch (error) {
      failureLog('[fetchGameCheats]', gameId, error)
      if (isCurrent()) set({ cheatCount: 0 })
    }
  }

  /** Has the neighbours ready, so that the step to one of them shows it at once. */
  const neighboursPrefetchSoon = (gameId: Id, { prevGameId, nextGameId }: Neighbours) => {
    clearTimeout(prefetchTimer)
    const isCurrent = currentGuard(gameId)
    prefetchTimer = setTimeout(() => {
      if (!isCurrent()) return
      recordsAhead.clear()
      set({ gamesAhead: [] })
      for (const neighbourId of [prevGameId, nextGameId]) {
        if (!neighbourId) continue
        const records = gameRecordsLoad(neighbourId)
        records.then(
          (loaded) => isCurrent() && set({ gamesAhead: [...get().gamesAhead, loaded] }),
          // A neighbour that could not be loaded ahead is asked for again when the player steps to it.
          (error) => console.warn('[fetchGameData] Not loaded ahead:', neighbourId, error),
        )
        recordsAhead.set(neighbourId, { records, loadedAt: Date.now() })
        void prefetchGameTrailer(neighbourId, async () => (await records).game)
      }
    }, PREFETCH_DELAY_MS)
  }
  /** What was loaded ahead, unless it is too old or has failed. */
  const recordsTake = async (gameId: Id): Promise<GameRecords> => {
    const ahead = recordsAhead.get(gameId)
    recordsAhead.delete(gameId)
    const isFresh = ahead && Date.now() - ahead.loadedAt < AHEAD_AGE_MS
    return (isFresh && (await ahead.records.catch(() => null))) || gameRecordsLoad(gameId)
  }

  const userGameRefresh = async (isCurrent: () => boolean) => {
    const gameId = get().currentGameId
    if (!gameId || !isCurrent()) return
    try {
      const userGame = await userGameLoad(gameId)
      if (isCurrent()) set({ userGame })
    } catch (error) {
      console.error('Error refreshing userGame:', error)
    }
  }

  /** Stores changed files, and then shows what follows from them. */
  const filesChange = async (updates: () => Promise<unknown>[]) => {
    const isCurrent = currentGuard(get().currentGameId)
    await Promise.all(updates())
    await Promise.all([userGameRefresh(isCurrent), useUserEmulatorStore.getState().refreshEmulators()])
  }

  return {
    ...gameDetailsEmpty,

    fetchGameData: async (gameId, { force = false } = {}) => {
      if (get().currentGameId === gameId && get().error === null && !force) return
      const known = recordsLast?.game.id === gameId && get().game?.id !== gameId ? recordsLast : null
      set({
        ...known,
        currentGameId: gameId,
        isLoading: !get().game && !known,
        isOutdated: known !== null,
        error: null,
        albums: [],
        albumsError: null,
        cheatCount: 0,
        prevGameId: null,
        nextGameId: null,
        isLoadingNav: true,
      })
      const isCurrentGame = currentGuard(gameId)
      const count = ++loadCount
      const isCurrent = () => isCurrentGame() && count === loadCount
      const lastGameTimer = setTimeout(() => {
        if (isCurrent() && get().game?.id !== gameId) set({ game: null, userGame: null, isLoading: true })
      }, LAST_GAME_LIMIT_MS)
      const outdatedTimer = setTimeout(() => isCurrent() && set({ isOutdated: false }), OUTDATED_LIMIT_MS)
      try {
        const { game, userGame } = await (force ? gameRecordsLoad(gameId) : recordsTake(gameId))
        if (!isCurrent()) return
        set({ game, userGame, isLoading: false, isOutdated: false, error: null })
        void cheatsCount(gameId)
      } catch (error) {
        failureLog('[fetchGameData]', gameId, error)
        if (!isCurrent()) return
        if (get().game?.id === gameId) return set({ isLoading: false, isOutdated: false })
        const gameNone = { game: null, userGame: null, albums: [], cheatCount: 0, isLoading: false }
        set({ ...gameNone, error: ipcErrorMessage(error) })
      } finally {
        clearTimeout(lastGameTimer)
        clearTimeout(outdatedTimer)
      }
    },

    fetchGameNavigation: async (gameId, filters) => {
      if (get().currentGameId !== gameId) return
      set({ isLoadingNav: true })
      const isCurrentGame = currentGuard(gameId)
      const count = ++navigationCount
      // With new filters the neighbours under the old ones no longer count, even when their answer is the later one.
      const isCurrent = () => isCurrentGame() && count === navigationCount
      try {
        const neighbours =
          collectionNeighbours(get().collectionNavContext, gameId) ?? (await libraryNeighboursLoad(gameId, filters))
        if (!isCurrent()) return
        set({ ...neighbours, isLoadingNav: false })
        neighboursPrefetchSoon(gameId, neighbours)
      } catch (error) {
        failureLog('[fetchGameNavigation]', gameId, error)
        if (isCurrent()) set({ isLoadingNav: false })
      }
    },

    fetchGameAlbums: async (gameId) => {
      if (get().currentGameId !== gameId) return
      set({ isLoadingAlbums: true, albumsError: null })
      const isCurrent = currentGuard(gameId)
      try {
        const albums = apiListOrThrow(await ipc.apiVantor.gameAlbumsGet(gameId), 'The albums could not be loaded.')
        if (isCurrent()) set({ albums, isLoadingAlbums: false })
      } catch (error) {
        failureLog('[fetchGameAlbums]', gameId, error)
        if (isCurrent()) set({ albums: [], isLoadingAlbums: false, albumsError: ipcErrorMessage(error) })
      }
    },

    userFileUpdate: (userFileId, changes) => filesChange(() => [userFileStore(userFileId, changes)]),
    userFilesUpdate: (userFiles) => filesChange(() => userFiles.map((file) => userFileStore(file.id, file))),

    setGame: (game) => set({ game }),
    setUserGame: (userGame) => set({ userGame }),
    setCollectionNavContext: (collectionNavContext) => set({ collectionNavContext }),
    setCollectionNavAnchor: (anchorGameId) => {
      const { collectionNavContext: context } = get()
      if (context) set({ collectionNavContext: { ...context, anchorGameId } })
    },
    setNavDirection: (direction) => {
      navDirection = direction
    },
    takeNavDirection: () => {
      const direction = navDirection
      navDirection = null
      return direction
    },
    clearGameDetails: () => {
      const { game, userGame } = get()
      if (game) recordsLast = { game, userGame }
      clearTimeout(prefetchTimer)
      recordsAhead.clear()
      set(gameDetailsEmpty)
    },
    accountLeave: () => {
      get().clearGameDetails()
      recordsLast = null
    },
  }
})

accountStoreRegister(() => useGameDetailsStore.getState().accountLeave())

const userFileStore = async (userFileId: Id, changes: Partial<UserFile>) =>
  serviceContentOrThrow(await ipc.apiVantor.userFileUpdate(userFileId, changes), 'The file could not be updated.')

type Neighbours = Pick<GameDetailsData, 'prevGameId' | 'nextGameId'>

function collectionNeighbours(context: CollectionNavContext | null, gameId: Id): Neighbours | null {
  const ids = context?.orderedGames.map((game) => game.gameId) ?? []
  const anchorIndex = ids.indexOf(context?.anchorGameId ?? '')
  const index = anchorIndex >= 0 ? anchorIndex : ids.indexOf(gameId)
  return index < 0 ? null : { prevGameId: ids[index - 1] ?? null, nextGameId: ids[index + 1] ?? null }
}

async function libraryNeighboursLoad(gameId: Id, { sortBy = 'title', ...filters }: GameNavigationFilters) {
  const query: UserGamesQuery = {
    ...filters,
    sortBy: sortBy.startsWith('rating') ? 'rating' : 'title',
    sortDirection: sortBy.endsWith('_desc') ? 'DESC' : 'ASC',
  }
  const [prev, next] = await Promise.all([
    withinLimit(ipc.apiVantor.userGamePrevGet(gameId, query)),
    withinLimit(ipc.apiVantor.userGameNextGet(gameId, query)),
  ])
  const gameIdOrNull = (answer: unknown) => (typeof answer === 'string' ? answer : null)
  return { prevGameId: gameIdOrNull(prev), nextGameId: gameIdOrNull(next) }
}

/** A slow look-up counts as no neighbour, so that the arrow on the other side need not wait for it. */
async function withinLimit<T>(request: Promise<T>): Promise<T | null> {
  let timer: ReturnType<typeof setTimeout> | undefined
  const limit = new Promise<null>((resolve) => {
    timer = setTimeout(() => resolve(null), NEIGHBOUR_LIMIT_MS)
  })
  return Promise.race([request, limit]).finally(() => clearTimeout(timer))
}

function failureLog(tag: string, gameId: Id, error: unknown): void {
  const errorText = error instanceof Error ? `${error.message}\n${error.stack ?? ''}` : String(error)
  uiLogAdd('error', `${tag} gameId=${gameId}\n${errorText}`)
}

export const useGameDetails = () =>
  useGameDetailsStore(
    useShallow((state) => ({
      game: state.game,
      userGame: state.userGame,
      albums: state.albums,
      cheatCount: state.cheatCount,
      isLoading: state.isLoading,
      isLoadingAlbums: state.isLoadingAlbums,
      albumsError: state.albumsError,
      setGame: state.setGame,
      userFileUpdate: state.userFileUpdate,
      fetchGameAlbums: state.fetchGameAlbums,
    })),
  )
