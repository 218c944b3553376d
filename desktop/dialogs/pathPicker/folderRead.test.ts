/*
 * Checks that placesRead lists Windows drives by letter, with the label in front where a drive has
 * one.
 */
import { expect, test } from 'vitest'
import { placesRead } from './folderRead'

test('on Windows, every drive can be chosen', async () => {
  const drives = [
    { letter: 'C:', label: '' },
    { letter: 'D:', label: 'Games' },
  ]
  const places = await placesRead('win32', async () => drives)
  // The first place is Home, whose path differs between computers.
  expect(places.map(({ name, path }) => [name, path]).slice(1)).toEqual([
    ['C:', 'C:\\'],
    ['Games (D:)', 'D:\\'],
  ])
})
