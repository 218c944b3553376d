/*
 * Holds the search against fixed expectations and against `scorePlain`, a slow reference that
 * fills the whole table of edit distances. The two share no code, so the bit arithmetic, the
 * skipping by letters and the falling threshold of the index must not change a single hit.
 */
import { expect, test } from 'vitest'
import { TitleFuzzyIndex } from './TitleFuzzyIndex'

const settings = { threshold: 0.6, distance: 100 }
const rows = (...titles: string[]) => titles.map((titleCompare) => ({ titleCompare }))
const found = (titles: string[], text: string, limit = 8) =>
  new TitleFuzzyIndex(rows(...titles), settings)
    .search(text, limit)
    .map(({ item, score }) => [item.titleCompare, Number(score.toFixed(4))])

test('the same text is best, then what begins with it, then what has errors or begins later', () => {
  const titles = ['starquest2', 'mystarquest', 'zzzzzzzzz', 'starquist', 'starquest', '']
  expect(found(titles, 'starquest')).toEqual([
    ['starquest', 0],
    ['starquest2', 0.001],
    ['mystarquest', 0.02],
    ['starquist', 0.1111],
  ])
  expect(found(titles, 'starquest', 1)).toEqual([['starquest', 0]])
  expect(found(titles, '')).toEqual([])
  const far = 'x'.repeat(60)
  // Position 60 divided by 100 gives exactly the threshold of 0.6, which is still a hit. One
  // letter later gives 0.61 and is none.
  expect(found([`${far}quest`, `x${far}quest`], 'quest')).toEqual([[`${far}quest`, 0.6]])
})

/** The plain algorithm: at each place of the title, the edit distance between the wanted text and what begins there. */
function scorePlain(text: string, title: string): number {
  if (text === title) return 0
  // Behind the end of the title nothing is left to match, so the last `left` letters of the text
  // cost one error each.
  let edits = Array.from({ length: text.length + 1 }, (_, left) => left)
  let score = 1
  for (let at = title.length - 1; at >= 0; at--) {
    // No wanted letters cost nothing at any place, so what the title has behind the match is free.
    const next = [0]
    for (let left = 1; left <= text.length; left++) {
      const isSame = text.at(-left) === title[at]
      next[left] = Math.min(edits[left - 1]! + (isSame ? 0 : 1), edits[left]! + 1, next[left - 1]! + 1)
    }
    edits = next
    score = Math.min(score, edits[text.length]! / text.length + at / settings.distance)
  }
  return Math.max(0.001, score)
}

test('the hits are those of a plain comparison with every title, short or long', () => {
  let seed = 1
  const random = (below: number) => {
    seed = (Math.imul(seed, 1_103_515_245) + 12_345) >>> 0
    // The low bits of such a generator repeat after few steps, so they are dropped. The fixed seed
    // gives the same titles in every run.
    return (seed >>> 8) % below
  }
  const syllables = ['ka', 'ro', 'mi', 'star', 'dra', 'gon', 'tle', 'qu', 'est', '2', 'x', 'a']
  const titleRandom = (most: number) =>
    Array.from({ length: 1 + random(most) }, () => syllables[random(syllables.length)]).join('')
  // About a quarter of the titles may have up to 40 syllables, to get beyond the 32 letters of one
  // part.
  const titles = rows(...Array.from({ length: 400 }, () => titleRandom(random(4) ? 7 : 40)))
  const index = new TitleFuzzyIndex(titles, settings)
  for (let round = 0; round < 150; round++) {
    // Half of the texts come from a stored title whose first "a" became "o", which gives near
    // hits; a title without "a" stays the same text.
    const text = random(2) ? titleRandom(random(2) ? 7 : 40) : titles[random(400)]!.titleCompare.replace(/a/, 'o')
    const plain = titles
      .map((item) => ({ item, score: scorePlain(text, item.titleCompare) }))
      .filter(({ score }) => score <= settings.threshold)
      .sort((one, other) => one.score - other.score)
    // Short titles repeat among the 400 rows. The sort is stable, so equal scores stay in row
    // order, as the search promises.
    expect(index.search(text, 8), text).toEqual(plain.slice(0, 8))
  }
})
