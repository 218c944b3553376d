/*
 * Checks which of several nested library folders a path is assigned to.
 */
import { expect, test } from 'vitest'
import { innermostFolderFinder } from './libraryFolders'

// In the first row '/roms/nes/' and '/roms/nes' get the same key; the sort is stable, so the
// earlier one, number 1, wins.
test.each([
  [['/roms', '/roms/nes/', '/roms/nes'], '/roms/nes/a.nes', 1],
  [['/roms/nes', '/roms'], '/roms/nes 2/a.nes', 1],
  [['/roms', '/roms/nes'], '/roms/nes', 0],
  [['/roms'], '/roms', undefined],
  [['/Roms', '/'], '/roms/a.nes', 1],
  [['D:\\Roms', 'd:\\roms\\NES\\'], 'D:\\Roms\\nes\\a.nes', 1],
])('of %j, %s lies in number %s', (paths, path, index) => {
  const folders = paths.map((path, id) => ({ id, path }))
  expect(innermostFolderFinder(folders)(path)?.id).toBe(index)
})
