import toast from 'react-hot-toast'
import { beforeEach, expect, test, vi } from 'vitest'
import type { Game, UserCollection } from '../../../common/records'
import { SERVICE_FAILURE_FALLBACK } from '../../../common/serviceAnswer'
import { useFavoritesStore } from '../../game/FavoritesStore'
import { accountStoresClear } from '../../state/account/accountStores'
import { countCollectionsWithGame } from '../../state/collections/collectionRecords'
import { answerLater } from '../../testing/answerLater'
import { type IpcAnswers, ipcStandIn } from '../../testing/ipcStandIn'
import { membershipKey, useUserCollectionsStore } from './UserCollectionsStore'

const toasts: string[] = []
for (const kind of ['success', 'error'] as const)
  vi.spyOn(toast, kind).mockImplementation((message) => {
    toasts.push(String(message))
    return ''
  })

beforeEach(() => {
  accountStoresClear()
  toasts.length = 0
})

const store = () => useUserCollectionsStore.getState()

function collectionCreate(id: string, gameIds: string[] = [], kind: UserCollection['kind'] = 'CUSTOM'): UserCollection {
  const game = {} as Game
  const collectionGames = gameIds.map((gameId) => {
    return { id: `${id}.${gameId}`, collectionId: id, gameId, game, order: 1, sortOrder: 1 }
  })
  const counts = { numItems: gameIds.length, gameCount: gameIds.length }
  const texts = { title: `Title ${id}`, name: id, slug: id, type: kind, description: null }
  return { id, kind, sortOrder: 1, ...texts, ...counts, collectionGames }
}

async function collectionsShow(collections: UserCollection[], answers: IpcAnswers['apiVantor'] = {}) {
  const core = ipcStandIn({ apiVantor: { userCollectionsGet: () => ({ data: collections, total: 0 }), ...answers } })
  await store().loadUserCollections()
  return core
}

const shown = () => store().collections.map(({ id, title, numItems }) => [id, title, numItems])

test('the list is loaded once, again after a failure, and tells which games are favourites', async () => {
  const core = ipcStandIn({ apiVantor: { userCollectionsGet: () => SERVICE_FAILURE_FALLBACK } })
  await store().loadUserCollections()
  // The title bar and the screen's own notice tell of a service that is out of reach.
  expect(toasts).toEqual([])
  core.answersAdd({ apiVantor: { userCollectionsGet: () => ({ statusCode: 500, message: 'Broken' }) } })
  await store().loadUserCollections()
  expect(toasts).toEqual(['Could not load collections.'])
  const data = [
    collectionCreate('f', ['7'], 'FAVORITES'),
    collectionCreate('a', ['7', '8']),
    collectionCreate('b', ['8']),
  ]
  core.answersAdd({ apiVantor: { userCollectionsGet: () => ({ data, total: 3 }) } })
  await Promise.all([store().loadUserCollections(), store().loadUserCollections()])
  await store().loadUserCollections()
  expect(core.callsOf('apiVantor', 'userCollectionsGet')).toHaveLength(3)
  expect(['7', '8', '9'].map((gameId) => countCollectionsWithGame(store().collections, gameId))).toEqual([1, 2, 0])
  expect(useFavoritesStore.getState()).toMatchObject({ favorites: { 7: true }, isComplete: true })
})

test('the count of the favourites follows the stars', async () => {
  const core = await collectionsShow([collectionCreate('f', ['7'], 'FAVORITES')], {
    gameFavoriteAdd: () => ({ isFavorite: true }),
    gameFavoriteRemove: () => SERVICE_FAILURE_FALLBACK,
  })
  await useFavoritesStore.getState().toggleFavorite('8')
  await useFavoritesStore.getState().toggleFavorite('7')
  expect(store().collections[0]!.numItems).toBe(2)
  core.answersAdd({ apiVantor: { gameFavoriteAdd: () => SERVICE_FAILURE_FALLBACK } })
  await useFavoritesStore.getState().toggleFavorite('9')
  expect(store().collections[0]!.numItems).toBe(2)
})

test('a new collection is named without spaces around it and holds its first game', async () => {
  const core = await collectionsShow([collectionCreate('a')], {
    userCollectionCreate: ({ title }) => ({ ...collectionCreate('new'), title }),
    collectionGameAdd: () => ({ numItems: 1 }),
  })
  expect(await store().createUserCollection('  ', '7')).toBeNull()
  expect(await store().createUserCollection(' Retro ', '7')).toMatchObject({ id: 'new', numItems: 1, gameCount: 1 })
  expect(core.callsOf('apiVantor', 'userCollectionCreate')).toEqual([[{ title: 'Retro' }]])
  expect(shown()).toEqual([
    ['a', 'Title a', 0],
    ['new', 'Retro', 1],
  ])
  expect(countCollectionsWithGame(store().collections, '7')).toBe(1)
  expect(toasts).toEqual(['Created Retro.'])
})

test('a new collection stays when its first game could not be added', async () => {
  await collectionsShow([], {
    userCollectionCreate: () => collectionCreate('new'),
    collectionGameAdd: () => ({ statusCode: 500, message: 'Broken' }),
  })
  expect(await store().createUserCollection('Retro', '7')).toMatchObject({ id: 'new', numItems: 0 })
  expect(shown()).toEqual([['new', 'Title new', 0]])
  expect(toasts).toEqual(['Could not add to collection.', 'Created Retro.'])
})

test.each([
  { change: 'adding', gameId: '9', count: 3, text: 'Added to Title a.', failure: 'Could not add to collection.' },
  {
    change: 'removing',
    gameId: '7',
    count: 1,
    text: 'Removed from Title a.',
    failure: 'Could not remove from collection.',
  },
])('$change a game shows at once and is undone by a refusal', async ({ gameId, count, text, failure }) => {
  let answer: { numItems: number } | typeof SERVICE_FAILURE_FALLBACK = SERVICE_FAILURE_FALLBACK
  const core = await collectionsShow([collectionCreate('a', ['7', '8'])], {
    collectionGameAdd: () => answer,
    collectionGameRemove: () => answer,
  })
  const countBefore = countCollectionsWithGame(store().collections, gameId)
  const [collection] = store().collections
  const changes = [
    store().toggleGameInCollection(collection!, gameId),
    // A second press before the row is seen to be disabled.
    store().toggleGameInCollection(collection!, gameId),
  ]
  expect(store().pendingGameIds[membershipKey('a', gameId)]).toBe(true)
  expect(shown()[0]![2]).toBe(count)
  expect(await Promise.all(changes)).toEqual([false, false])
  expect(shown()[0]![2]).toBe(2)
  expect(countCollectionsWithGame(store().collections, gameId)).toBe(countBefore)
  expect(toasts).toEqual([failure])

  answer = { numItems: 12 }
  expect(await store().toggleGameInCollection(store().collections[0]!, gameId)).toBe(true)
  expect(shown()[0]![2]).toBe(12)
  expect(countCollectionsWithGame(store().collections, gameId)).toBe(1 - countBefore)
  expect(toasts.at(-1)).toBe(text)
  // The refusal may have been an answer that was lost.
  await store().loadUserCollections()
  expect(core.callsOf('apiVantor', 'userCollectionsGet')).toHaveLength(2)
})

test('collections are renamed and deleted, and stay as they are when the service refuses', async () => {
  const core = await collectionsShow([collectionCreate('a', ['7']), collectionCreate('b')], {
    userCollectionUpdate: () => SERVICE_FAILURE_FALLBACK,
    userCollectionDelete: () => SERVICE_FAILURE_FALLBACK,
  })
  expect(await store().renameUserCollection('a', ' ')).toBe(false)
  expect(await store().renameUserCollection('a', 'New')).toBe(false)
  expect(await store().deleteUserCollection('b')).toBe(false)
  expect(store().collections).toHaveLength(2)
  core.answersAdd({
    apiVantor: {
      userCollectionUpdate: (_id, { title }) => ({ ...collectionCreate('a', ['7']), title }),
      userCollectionDelete: () => '',
    },
  })
  expect(await store().renameUserCollection('a', ' New ')).toBe(true)
  expect(await store().deleteUserCollection('b')).toBe(true)
  expect(shown()).toEqual([['a', 'New', 1]])
  expect(toasts).toEqual([
    'Could not rename collection.',
    'Could not delete collection.',
    'Renamed to New.',
    'Deleted Title b.',
  ])
})

test('a list that was asked for before a change does not undo it', async () => {
  const listed = answerLater<{ data: UserCollection[]; total: number }>()
  const core = await collectionsShow([collectionCreate('a'), collectionCreate('b'), collectionCreate('c')], {
    userCollectionCreate: () => collectionCreate('new'),
    userCollectionDelete: () => null,
    collectionGameAdd: () => ({ numItems: 1 }),
  })
  core.answersAdd({ apiVantor: { userCollectionsGet: listed.answer } })
  const load = store().loadUserCollections(true)
  await store().createUserCollection('New')
  await store().deleteUserCollection('b')
  await store().toggleGameInCollection(store().collections[0]!, '7')
  listed.resolve({ data: ['a', 'b', 'c', 'd'].map((id) => collectionCreate(id)), total: 4 })
  await load
  expect(shown().map(([id, , count]) => [id, count])).toEqual([
    ['a', 1],
    ['c', 0],
    ['d', 0],
    ['new', 0],
  ])
})
