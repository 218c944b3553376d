import { expect, test } from 'vitest'
import { isStoredVideo } from './QuizReveal'
import { tileOrderOf, tilesRevealed } from './tileOrder'

test('the same question uncovers its picture in the same order everywhere', () => {
  expect(tileOrderOf('q1').slice(0, 8)).toEqual([415, 941, 701, 214, 707, 261, 511, 74])
  expect(new Set(tileOrderOf('')).size).toBe(1008)
})

test.each([
  [-5, 60_000, 0],
  [30_000, 60_000, 504],
  [70_000, 60_000, 1008],
  [30_000, 0, 0],
])('after %i of %i ms, %i tiles are gone', (elapsedMs, timeLimitMs, tiles) => {
  expect(tilesRevealed(elapsedMs, timeLimitMs)).toBe(tiles)
})

test.each([
  ['https://Storage.example/film.mp4', true],
  ['https://storage.example/film.M3U8', false],
  ['https://elsewhere.example/film.mp4', false],
])('%s lies in the file storage: %s', (url, isStored) => {
  expect(isStoredVideo(url, ['storage.example'])).toBe(isStored)
})
