import { expect, test, vi } from 'vitest'
import { accountStoresClear } from '../account/accountStores'
import { type KeyedLoadState, keyedLoaderCreate } from './keyedLoader'

/** A service whose answers come when the test says so. */
function serviceCreate() {
  const requests: { key: string; answer(text: string): void; fail(message: string): void }[] = []
  const fetch = (key: string) =>
    new Promise<string>((resolve, reject) => {
      requests.push({ key, answer: resolve, fail: (message) => reject(new Error(message)) })
    })
  return { requests, fetch }
}

test('an answer is asked for once, shared while it is under way, and held afterwards', async () => {
  const { requests, fetch } = serviceCreate()
  const loader = keyedLoaderCreate('test', fetch)
  const both = Promise.all([loader.load('a'), loader.load('a')])
  requests[0]!.answer('first')
  expect(await both).toEqual(['first', 'first'])
  expect(await loader.load('a')).toBe('first')
  expect(requests).toHaveLength(1)

  const other = loader.load('b')
  requests[1]!.fail('no connection')
  await expect(other).rejects.toThrow('no connection')
  expect(loader.stateGet('b')).toEqual({ isLoading: false, error: 'no connection' })
  void loader.load('b')
  expect(requests).toHaveLength(3)
})

test('a forced load overtakes the one before it, whichever answers first', async () => {
  const { requests, fetch } = serviceCreate()
  const states: KeyedLoadState<string>[] = []
  const loader = keyedLoaderCreate('test', fetch)
  loader.subscribe(() => states.push(loader.stateGet('a')))
  const old = loader.load('a')
  const forced = loader.load('a', { force: true })
  requests[1]!.answer('new')
  await forced
  requests[0]!.answer('old')
  await old
  expect(loader.stateGet('a')).toEqual({ isLoading: false, value: 'new' })
  expect(states.map((state) => state.value)).toEqual([undefined, undefined, 'new'])
})

test('after a change of account nothing of the last player is held, shown or handed out', async () => {
  const { requests, fetch } = serviceCreate()
  const loader = keyedLoaderCreate('test', fetch)
  const states: unknown[] = []
  loader.subscribe(() => states.push(loader.stateGet('held'), loader.stateGet('late')))
  const held = loader.load('held')
  requests[0]!.answer('of the first player')
  await held
  const late = loader.load('late')
  states.length = 0

  accountStoresClear()
  const next = loader.load('late')
  requests[1]!.answer('of the first player')
  await expect(late).rejects.toThrow('The account has changed.')
  requests[2]!.answer('of the second player')
  expect(await next).toBe('of the second player')

  expect(loader.stateGet('held')).toEqual({ isLoading: false })
  expect(loader.stateGet('late').value).toBe('of the second player')
  expect(JSON.stringify(states)).not.toContain('first player')
})

test('what is outdated is shown until the next load has answered, and an answer under way comes too late', async () => {
  const { requests, fetch } = serviceCreate()
  const loader = keyedLoaderCreate('test', fetch)
  loader.valueSet('a', 'before the game')
  const old = loader.load('a', { force: true })
  loader.outdate()
  const next = loader.load('a')
  requests[0]!.answer('too old')
  await old
  expect(loader.stateGet('a')).toEqual({ isLoading: true, value: 'before the game', error: undefined })
  requests[1]!.answer('after the game')
  await next
  expect(loader.stateGet('a').value).toBe('after the game')
})

test.each(['outdate', 'reload'] as const)(
  'after "%s" what is under way starts again, so that it arrives, and what has failed stays',
  async (change) => {
    vi.spyOn(console, 'error').mockImplementation(() => undefined)
    const { requests, fetch } = serviceCreate()
    const loader = keyedLoaderCreate('test', fetch)
    const failed = loader.load('failed')
    requests[0]!.fail('no connection')
    await expect(failed).rejects.toThrow()
    const first = loader.load('first')
    loader[change]()
    expect(requests.map(({ key }) => key)).toEqual(['failed', 'first', 'first'])
    requests[1]!.answer('too old')
    await first
    expect(loader.stateGet('first')).toMatchObject({ isLoading: true })
    requests[2]!.answer('new')
    await loader.load('first')
    expect(loader.stateGet('first')).toEqual({ isLoading: false, value: 'new' })
    expect(loader.stateGet('failed')).toMatchObject({ isLoading: false, error: 'no connection' })

    // Nobody waits for the second start, and its failure is caught.
    const late = loader.load('late')
    loader[change]()
    for (const request of requests.slice(3)) request.fail('gone')
    await expect(late).rejects.toThrow('gone')
  },
)
