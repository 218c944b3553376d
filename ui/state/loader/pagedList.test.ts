import { expect, test } from 'vitest'
import { accountStoresClear } from '../account/accountStores'
import { pagedListCreate } from './pagedList'

const settle = () => new Promise((resolve) => setTimeout(resolve))

/** A list whose service answers the pages given, or fails for a page that is an error. */
function listCreate(pages: (string[] | Error)[], restored?: Parameters<typeof pagedListCreate<{ id: string }>>[2]) {
  const asked: number[] = []
  const list = pagedListCreate<{ id: string }>(
    'Test',
    async (page) => {
      asked.push(page)
      const ids = pages.shift() ?? []
      if (ids instanceof Error) throw ids
      return { items: ids.map((id) => ({ id })), hasMore: (count) => count < 5 }
    },
    restored,
  )
  return { list, asked, ids: () => list.stateGet().items.map(({ id }) => id) }
}

test('pages come one after the other until the list is whole, and nothing stands twice', async () => {
  const { list, asked, ids } = listCreate([['a', 'b'], ['b', 'c', 'd'], ['e']])
  expect(list.stateGet().isLoading).toBe(true)
  list.loadMore()
  list.start()
  list.start()
  await settle()
  for (let call = 0; call < 4; call++) {
    list.loadMore()
    list.loadMore()
    await settle()
  }
  expect(ids()).toEqual(['a', 'b', 'c', 'd', 'e'])
  expect(asked).toEqual([1, 2, 3])
})

test('a page without items ends a list whose total says otherwise', async () => {
  const { list, asked } = listCreate([['a'], []])
  list.start()
  await settle()
  list.loadMore()
  await settle()
  list.loadMore()
  expect(asked).toEqual([1, 2])
  expect(list.stateGet().hasMore).toBe(false)
})

test('a page that failed is asked for again only on request', async () => {
  const { list, asked, ids } = listCreate([new Error('Service is down'), ['a'], new Error('Again'), ['b']])
  list.start()
  await settle()
  expect(list.stateGet()).toMatchObject({ error: 'Service is down', isLoading: false, items: [] })
  list.start()
  list.loadMore()
  list.retry()
  await settle()
  list.loadMore()
  await settle()
  list.loadMore()
  expect(list.stateGet()).toMatchObject({ error: 'Again', isLoadingMore: false })
  list.retry()
  await settle()
  expect(asked).toEqual([1, 1, 2, 2])
  expect(ids()).toEqual(['a', 'b'])
  expect(list.stateGet().error).toBeUndefined()
})

test('a list goes on where it was left, and an answer for the last player is dropped', async () => {
  const { list, asked, ids } = listCreate([['c']], { items: [{ id: 'a' }], nextPage: 4, hasMore: true })
  list.start()
  expect(asked).toEqual([])
  list.loadMore()
  accountStoresClear()
  await settle()
  expect(asked).toEqual([4])
  expect(ids()).toEqual(['a'])
})

test('a refresh during a slow page waits for it, and asks for each page once', async () => {
  const asked: number[] = []
  let pageArrive = (_page: { items: { id: string }[]; hasMore: () => boolean }) => {}
  const list = pagedListCreate<{ id: string }>('Test', (page) => {
    asked.push(page)
    if (asked.length === 2) return new Promise((resolve) => (pageArrive = resolve))
    if (asked.length > 9) return new Promise(() => {})
    return Promise.resolve({ items: [{ id: `${page} of call ${asked.length}` }], hasMore: () => true })
  })
  list.start()
  await settle()
  list.loadMore()
  list.refresh()
  await settle()
  expect(asked).toEqual([1, 2])
  pageArrive({ items: [{ id: 'late' }], hasMore: () => true })
  await settle()
  expect(asked).toEqual([1, 2, 1, 2])
  expect(list.stateGet().items).toEqual([{ id: '1 of call 3' }, { id: '2 of call 4' }])
})
