import toast from 'react-hot-toast'
import { beforeEach, expect, test, vi } from 'vitest'
import { SERVICE_FAILURE_FALLBACK, SESSION_EXPIRED } from '../../common/serviceAnswer'
import { accountStoresClear } from '../state/account/accountStores'
import { answerLater } from '../testing/answerLater'
import { ipcStandIn } from '../testing/ipcStandIn'
import { useFavoritesStore } from './FavoritesStore'

const toastError = vi.spyOn(toast, 'error')

// The store lives as long as the module, so a flag left by one test would keep the next from
// asking. Clearing the account stores runs the reset that the favourites store registers when it
// is imported.
beforeEach(() => {
  accountStoresClear()
  toastError.mockClear()
})

/**
 * Reads the state afresh on each call, because every change replaces the state object and a kept
 * one would show old flags.
 */
const store = () => useFavoritesStore.getState()

test('a star pressed twice quickly is filled with one request', async () => {
  const add = answerLater<{ isFavorite: boolean }>()
  const core = ipcStandIn({ apiVantor: { gameFavoriteAdd: add.answer } })
  const presses = [store().toggleFavorite('7'), store().toggleFavorite('7')]
  // Both entries are set before the first await, so they show while the answer is still open. The
  // second press finds `pending` set and returns without a request.
  expect(store()).toMatchObject({ favorites: { 7: true }, pending: { 7: true } })
  add.resolve({ isFavorite: true })
  await Promise.all(presses)
  expect(store()).toMatchObject({ favorites: { 7: true }, pending: { 7: false } })
  expect(core.callsOf('apiVantor', 'gameFavoriteAdd')).toEqual([['7']])
})

test.each([
  { name: 'a lost connection', answer: () => SERVICE_FAILURE_FALLBACK },
  { name: 'a channel error', answer: () => Promise.reject(new Error('gone')) },
])('after $name the star falls back', async ({ answer }) => {
  ipcStandIn({
    apiVantor: { gameFavoriteGet: () => ({ isFavorite: true }), gameFavoriteRemove: answer, gameFavoriteAdd: answer },
  })
  // Game 7 is known as a favourite, so the press removes it and the failure puts true back. Game 8
  // was never loaded, so the press adds it and the failure drops its entry altogether.
  await store().loadFavoriteStatus('7')
  await store().toggleFavorite('7')
  expect(store().favorites['7']).toBe(true)
  expect(toastError.mock.lastCall![0]).toBe('Could not remove this favorite.')
  await store().toggleFavorite('8')
  expect(store().favorites['8']).toBeFalsy()
  expect(toastError.mock.lastCall![0]).toBe('Could not add this favorite.')
})

test('a flag is fetched once, again after a failure, and not at all once every favourite is known', async () => {
  const core = ipcStandIn({ apiVantor: { gameFavoriteGet: () => SERVICE_FAILURE_FALLBACK } })
  await store().loadFavoriteStatus('7')
  expect(toastError.mock.lastCall![0]).toBe('Could not load favorite status.')
  core.answersAdd({ apiVantor: { gameFavoriteGet: () => ({ isFavorite: true }) } })
  // Of these three calls one sends a request: the second finds `loading` set, the third finds the
  // flag known. With the failed call before, that makes two.
  await Promise.all([store().loadFavoriteStatus('7'), store().loadFavoriteStatus('7')])
  await store().loadFavoriteStatus('7')
  expect(core.callsOf('apiVantor', 'gameFavoriteGet')).toHaveLength(2)

  // With the list complete, 9 is neither asked for nor given an entry, and 7 keeps its flag though
  // the list lacks it.
  store().favoritesTake(['8'])
  await Promise.all(['7', '8', '9'].map((gameId) => store().loadFavoriteStatus(gameId)))
  expect(store().favorites).toEqual({ 7: true, 8: true })
  expect(core.callsOf('apiVantor', 'gameFavoriteGet')).toHaveLength(2)
})

test('a flag that an expired session refuses shows no toast over the sign-in page', async () => {
  ipcStandIn({ apiVantor: { gameFavoriteGet: () => SESSION_EXPIRED } })
  await store().loadFavoriteStatus('7')
  expect(toastError).not.toHaveBeenCalled()
  // The refused fetch must still end its loading state, or later calls for this game would return
  // at once.
  expect(store().loading['7']).toBe(false)
})

test('a change overtakes the fetch before it, and an answer never reaches the next player', async () => {
  const fetched = answerLater<{ isFavorite: boolean }>()
  const changed = answerLater<{ isFavorite: boolean }>()
  ipcStandIn({ apiVantor: { gameFavoriteGet: fetched.answer, gameFavoriteAdd: changed.answer } })
  const load = store().loadFavoriteStatus('7')
  // The press sets `loading` to false, by which the open fetch knows that it was overtaken: its
  // false is dropped and the true of the press stays.
  const change = store().toggleFavorite('7')
  fetched.resolve({ isFavorite: false })
  await load
  expect(store().favorites).toEqual({ 7: true })

  // Clearing the stores stands for a change of account. The answer that comes afterwards must
  // write nothing, not even the end of `pending`.
  accountStoresClear()
  changed.resolve({ isFavorite: true })
  await change
  expect(store()).toMatchObject({ favorites: {}, pending: {}, loading: {} })
})
