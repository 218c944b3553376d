import { expect, test } from 'vitest'
import { knownSystemCodes, orderPopularSystemCollections, popularCollectionLabel } from './popularSystemCollections'

const collection = (slugEnd: string, name = slugEnd, id = name) => ({ id, name, slug: `top-library-games-${slugEnd}` })

const collections = [
  collection('everywhere'),
  collection('ps1'),
  collection('gba'),
  collection('nes'),
  collection('snes'),
  collection('nes', 'nes again'),
  collection('n64'),
]

test.each([
  { max: undefined, ordered: ['nes', 'snes', 'gba', 'ps1', 'nes again', 'everywhere', 'n64'] },
  // A system without a collection takes its place all the same.
  { max: 4, ordered: ['nes', 'snes', 'gba'] },
])("the player's systems come first, then the community's: at most $max", ({ max, ordered }) => {
  const user = knownSystemCodes([{ systemCode: 'NES' }, { systemCode: 'NO_SYSTEM' }, { systemCode: 'SNES' }])
  const names = orderPopularSystemCollections(collections, user, ['GBA', 'NES', 'GENESIS', 'PS1'], max)
  expect(names.map(({ name }) => name)).toEqual(ordered)
})

test('a collection is named after its system', () => {
  expect(popularCollectionLabel({ name: 'Popular Game Boy games' })).toBe('Game Boy')
})
