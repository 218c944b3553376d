import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { Game, GameAsset } from '../../../common/records'
import { ipcStandIn } from '../../testing/ipcStandIn'
import { dropLoneSecondaryTrailer, getPrefetchedTrailerUrl, prefetchGameTrailer } from './trailerPrefetch'

const trailer = (id: string, fields: Partial<GameAsset> = {}) =>
  ({ id, type: 'VIDEO_TRAILER', url: `https://media.example/${id}.mp4`, primary: true, ...fields }) as GameAsset
const picture = { id: 'picture', type: 'SCREENSHOT_GAMEPLAY' } as GameAsset

const addresses: Record<string, string> = {
  stream: 'https://media.example/stream.m3u8',
  site: 'https://www.youtube.com/watch?v=1',
}
const revoked: string[] = []
/**
 * Declared Content-Length by file name; a name without an entry gets 4, the true size of the body
 * 'film'.
 */
let lengths: Record<string, number>

beforeEach(() => {
  lengths = {}
  let count = 0
  vi.stubGlobal(
    'URL',
    Object.assign(URL, {
      createObjectURL: () => `blob:${++count}`,
      revokeObjectURL: (url: string) => revoked.push(url),
    }),
  )
  // A new mock for each test, so the call counts start from zero.
  vi.stubGlobal(
    'fetch',
    vi.fn(async (url: string) => {
      const name = url.split('/').at(-1)!
      return new Response('film', { headers: { 'Content-Length': String(lengths[name] ?? 4) } })
    }),
  )
  ipcStandIn({
    apiVantor: {
      // The one trailer bears the game's id and is primary, so it is not dropped as a lone
      // secondary one.
      gameGet: (id) => ({ id, assets: [trailer(id, addresses[id] ? { url: addresses[id] } : {})] }) as unknown as Game,
    },
  })
})
afterEach(() => vi.unstubAllGlobals())

test.each([
  { why: 'a lone trailer of another version', assets: [trailer('a', { primary: false }), picture], left: ['picture'] },
  { why: 'a lone primary trailer', assets: [trailer('a'), picture], left: ['a', 'picture'] },
  {
    why: 'two trailers',
    assets: [trailer('a', { primary: false }), trailer('b', { primary: false })],
    left: ['a', 'b'],
  },
])('$why', ({ assets, left }) => {
  expect(dropLoneSecondaryTrailer(assets).map(({ id }) => id)).toEqual(left)
})

test('four trailers are kept, and the one used longest ago makes room', async () => {
  const copyOf = (id: string) => getPrefetchedTrailerUrl(`https://media.example/${id}.mp4`)
  // The second call of each pair starts while the first is still under way and returns without a
  // download: eight calls, four fetches.
  for (const id of ['a', 'b', 'c', 'd']) await Promise.all([prefetchGameTrailer(id), prefetchGameTrailer(id)])
  expect(fetch).toHaveBeenCalledTimes(4)
  // Looking a copy up marks it as used, so the order becomes b, c, d, a and the arrival of e
  // pushes out b.
  const first = copyOf('a')
  expect(first).toMatch(/^blob:/)
  await prefetchGameTrailer('e')
  expect([copyOf('a'), copyOf('b')]).toEqual([first, null])
  expect(revoked).toHaveLength(1)
})

test('streams, videos of the site and films above 50 MB are not downloaded', async () => {
  // One byte above the limit, while the next is exactly at it and still allowed.
  lengths['large.mp4'] = 52_428_801
  lengths['fits.mp4'] = 52_428_800
  for (const id of ['stream', 'site', 'large', 'fits']) await prefetchGameTrailer(id)
  expect(fetch).toHaveBeenCalledTimes(2)
  expect(getPrefetchedTrailerUrl('https://media.example/large.mp4')).toBeNull()
  expect(getPrefetchedTrailerUrl('https://media.example/fits.mp4')).toMatch(/^blob:/)
})
