/*
 * Holds the state of the artwork dialog: the game it was opened for, the player's record of that
 * game, and a catalogue search with the pictures of one result. `initializeSession` comes first;
 * it loads both records, takes the search text from their title and starts the first search.
 * Searching and picking a result both end in `resultGameLoad`, which fetches the game whose
 * pictures are offered. Two counters, one for sessions and one for searches, let late answers be
 * recognised and dropped. `resetSession` puts everything back to rest.
 */
import { create } from 'zustand'
import type { Game, Id, UserGame } from '../../../../common/records'
import { accountStoreRegister } from '../../../state/account/accountStores'
import { gameLoad, userGameLoad } from '../../../state/gameDetails/gameRecords'
import { answerWithin } from '../../../state/loader/answerWithin'

const RESULTS_MAX = 12

interface ArtworkPickerData {
  /**
   * Set as soon as a session begins, while `game` stays null until it is loaded.
   */
  gameId: Id | null
  game: Game | null
  /** Null for a game that is not in the library. */
  userGame: UserGame | null
  loading: boolean
  /**
   * Tells that the game itself could not be loaded. A failed search has its own text in
   * `vantorSearchError`.
   */
  loadError: boolean
  /** Part of every address of a catalogue picture: a new one may stand at an old address. 0 leaves them as they are. */
  assetImgCacheBust: number
  /** The title in the search field of all three tabs. */
  searchDraft: string
  /** Games of the catalogue under that title. */
  vantorResults: Game[]
  /**
   * Set before the pictures are fetched, so for a while it can be ahead of `vantorSearchGame`,
   * which still holds the previous game.
   */
  selectedVantorGameId: Id | null
  /** The one whose pictures are offered. */
  vantorSearchGame: Game | null
  vantorSearchBusy: boolean
  vantorAssetsBusy: boolean
  vantorSearchError: string | null
  onUserGameUpdated: ((userGame: UserGame) => void) | null
}

interface ArtworkPickerState extends ArtworkPickerData {
  initializeSession(session: { gameId: Id; onUserGameUpdated?: (userGame: UserGame) => void }): Promise<void>
  resetSession(): void
  setSearchDraft(searchDraft: string): void
  submitVantorSearch(): Promise<void>
  loadVantorResultGame(gameId: Id): Promise<void>
  applyUserGameResponse(userGame: UserGame): void
  refreshGameAssets(): Promise<void>
}

const atRest: ArtworkPickerData = {
  gameId: null,
  game: null,
  userGame: null,
  loading: false,
  loadError: false,
  assetImgCacheBust: 0,
  searchDraft: '',
  vantorResults: [],
  selectedVantorGameId: null,
  vantorSearchGame: null,
  vantorSearchBusy: false,
  vantorAssetsBusy: false,
  vantorSearchError: null,
  onUserGameUpdated: null,
}

/** Where the player looks for a game's cover, logo and background. It belongs to one open dialog. */
export const useArtworkPickerStore = create<ArtworkPickerState>()((set, get) => {
  // An answer counts only while nothing newer has been asked for.
  let loadCount = 0
  // Raised by each search, each picked result and each change of session. If a first search holds
  // 1 and a second raises the count to 2, the first finds 1 !== 2 when its answer comes and leaves
  // the state alone.
  let searchCount = 0

  const catalogArtworkSearch = async (text: string, systemCode: Game['systemCode'] | undefined, idKept: Id | null) => {
    const count = ++searchCount
    const isCurrent = () => count === searchCount
    const title = text.trim()
    set({ vantorSearchError: null })
    // The count has already gone up, so a search still under way will be dropped and will not
    // clear its busy flags. They are cleared here instead.
    if (!title || !systemCode) {
      const resultsNone = { vantorResults: [], selectedVantorGameId: null, vantorSearchGame: null }
      return set({ ...resultsNone, vantorSearchBusy: false, vantorAssetsBusy: false })
    }
    set({ vantorSearchBusy: true })
    const request = answerWithin(ipc.apiVantor.gamesCatalogGet({ title, systemCode, limit: RESULTS_MAX }))
    const answer = await request.catch((error) =>
      console.error('[ArtworkPicker] The catalogue was not searched:', error),
    )
    if (!isCurrent()) return
    // Null is taken as an empty answer. A failed request gives undefined, because the `catch`
    // above returns what `console.error` returns; that is no array and so becomes the error text.
    const vantorResults = answer === null ? [] : answer
    if (!Array.isArray(vantorResults))
      return set({ vantorSearchBusy: false, vantorSearchError: 'Could not search Vantor assets.' })
    set({ vantorResults, vantorSearchBusy: false })
    // Keeps the player's choice if the new results still contain it, and takes the first result
    // otherwise. With results a and b, a kept b stays b, while a kept c gives a.
    const selected = vantorResults.find(({ id }) => id === idKept) ?? vantorResults[0]
    if (selected) return resultGameLoad(selected.id, isCurrent)
    set({
      selectedVantorGameId: null,
      vantorSearchGame: null,
      vantorAssetsBusy: false,
      vantorSearchError: 'No Vantor assets found for this query.',
    })
  }

  // The caller supplies `isCurrent`, so the pictures fall under the same count as the search or
  // pick that asked for them.
  const resultGameLoad = async (gameId: Id, isCurrent: () => boolean) => {
    set({ selectedVantorGameId: gameId, vantorAssetsBusy: true, vantorSearchError: null })
    try {
      const vantorSearchGame = await answerWithin(gameLoad(gameId))
      if (isCurrent()) set({ vantorSearchGame, vantorAssetsBusy: false })
    } catch (error) {
      if (!isCurrent()) return
      console.error('[ArtworkPicker] The pictures of a game were not loaded:', error)
      set({ vantorAssetsBusy: false, vantorSearchError: 'Could not load Vantor game assets.' })
    }
  }

  return {
    ...atRest,

    initializeSession: async ({ gameId, onUserGameUpdated = null }) => {
      const count = ++loadCount
      // Drops searches of the session before, which could otherwise write their results into this
      // one.
      searchCount++
      set({ ...atRest, gameId, onUserGameUpdated, loading: true })
      try {
        // A player's record that cannot be loaded counts as null and the dialog still opens; a
        // failure of the game itself ends in `loadError`.
        const [game, userGame] = await answerWithin(
          Promise.all([gameLoad(gameId), userGameLoad(gameId).catch(() => null)]),
        )
        if (count !== loadCount) return
        // A blank title of the player's falls through to the game's: '  ' with 'Some Game' gives
        // 'Some Game'.
        const searchDraft = (userGame?.title?.trim() || game.title || '').trim()
        set({ game, userGame, searchDraft, assetImgCacheBust: Date.now(), loading: false })
        // `loading` is already false here, so the dialog is usable while the search shows its own
        // progress.
        await catalogArtworkSearch(searchDraft, game.systemCode, null)
      } catch (error) {
        if (count !== loadCount) return
        console.error('[ArtworkPicker] The game was not loaded:', error)
        set({ game: null, userGame: null, loadError: true, loading: false })
      }
    },
    resetSession: () => {
      // Without raising both counts, an answer still on its way would fill the store again after
      // the reset.
      loadCount++
      searchCount++
      set(atRest)
    },
    setSearchDraft: (searchDraft) => set({ searchDraft }),
    submitVantorSearch: async () => {
      const { game, searchDraft, selectedVantorGameId } = get()
      if (game?.systemCode) await catalogArtworkSearch(searchDraft, game.systemCode, selectedVantorGameId)
    },
    loadVantorResultGame: async (gameId) => {
      if (!gameId.trim()) return
      // Picking a second result while the first still loads makes the first outdated.
      const count = ++searchCount
      await resultGameLoad(gameId.trim(), () => count === searchCount)
    },
    applyUserGameResponse: (answer) => {
      const { gameId, userGame: held, game, onUserGameUpdated } = get()
      // The player may have gone on to another game while the picture was on its way.
      if (!game || answer.gameId !== gameId) return
      // The answer may come without the game or the files, so these are taken from the record held
      // so far.
      const userGame = {
        ...answer,
        game: answer.game ?? held?.game ?? game,
        userFiles: answer.userFiles ?? held?.userFiles ?? [],
      }
      set({ userGame, assetImgCacheBust: Date.now() })
      onUserGameUpdated?.(userGame)
    },
    refreshGameAssets: async () => {
      const { gameId } = get()
      if (!gameId) return
      // Read but not raised: a refresh must not make a running load outdated, yet its own answer
      // is dropped once the session has changed. Failures go to the caller.
      const count = loadCount
      const game = await gameLoad(gameId)
      if (count === loadCount) set({ game })
    },
  }
})

accountStoreRegister(() => useArtworkPickerStore.getState().resetSession())
