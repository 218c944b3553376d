/*
 * Writes empty-handed game folders into a fresh temporary library, runs the PC scanner over them
 * and compares titles, paths and progress. The scan helper does the writing, builds the folder
 * list and shortens the paths, so that a test states just its files and the games it expects.
 */
import { join, sep } from 'node:path'
import { beforeEach, expect, test } from 'vitest'
import { SystemCodeType } from '../../common/enumerations'
import { fileWrite, folderTemporary, pathBelow } from '../../tests/support/temporaryFiles'
import { GameScannerPc } from './GameScannerPc'

let library = ''
beforeEach(() => {
  library = folderTemporary()
})

/**
 * The games that a scan finds, as "title: path". The library's path ends with a separator, as some players write it.
 */
async function scan(files: string[], validExtensions?: string[], missingFolders: string[] = []) {
  for (const file of files) fileWrite(join(library, file))
  // Ids are positions in this list, and the extra folders come first. With one of them the library
  // has the id 1, without any it has 0.
  const folders = [...missingFolders, library + sep].map((path, id) => ({ id: String(id), path }))
  const progress: string[] = []
  const found = await new GameScannerPc({ code: SystemCodeType.PC, validExtensions } as never, folders, {
    onProgress: (current, total) => progress.push(`${current}/${total}`),
  }).filesScan()
  return { progress, found, games: found.map(({ title, path }) => `${title}: ${pathBelow(library, path)}`) }
}

// Bin and x64 together give one game because the search ends at the first such folder with an
// executable. The file five.exe is missing because its folder f lies five levels down, while
// four.exe in d is at the limit of four.
test.each([
  { files: ['Star Quest/sq.exe'], games: ['Star Quest: Star Quest/sq.exe'] },
  { files: ['Star Quest/Bin/sq.exe', 'Star Quest/x64/sq.exe'], games: ['Star Quest: Star Quest/Bin/sq.exe'] },
  { files: ['Star Quest/v1.2/sq.exe'], games: ['Star Quest: Star Quest/v1.2/sq.exe'] },
  { files: ['Makers/Star Quest/Game/sq.exe'], games: ['Star Quest: Makers/Star Quest/Game/sq.exe'] },
  { files: ['SQ/sq.exe'], games: ['SQ: SQ/sq.exe'] },
  { files: ['1942/52.exe'], games: ['1942: 1942/52.exe'] },
  { files: ['sq.exe', 'setup.exe', 'unins003.exe', 'VC_redist.arm64.exe', 'notes.txt'], games: ['sq: sq.exe'] },
  { files: ['a/b/c/d/four.exe', 'a/b/c/e/f/five.exe'], games: ['d: a/b/c/d/four.exe'] },
  { files: ['Redistributables/tool.exe', 'Tech Support Tools/Star Quest/sq.exe'], games: [] },
])('of $files the games are $games', async ({ files, games }) => {
  expect((await scan(files)).games).toEqual(games)
})

test('the executable that starts the game comes first', async () => {
  // The names are given roughly from worst to best, so that the expected order cannot come from
  // the input. The launcher is missing from the result because it counts as a helper program, not
  // as a low rank.
  const names = ['editor', 'launcher', 'restart', 'player', 'mygame', 'starquesthd', 'Star-Quest']
  const { games } = await scan(names.map((name) => `Star Quest/${name}.exe`))
  const ranked = ['Star-Quest', 'starquesthd', 'mygame', 'player', 'restart', 'editor']
  expect(games).toEqual(ranked.map((name) => `Star Quest: Star Quest/${name}.exe`))
})

test('the service says which extensions count, however it writes them', async () => {
  const files = ['one.exe', 'two.BAT', 'three.lnk']
  // Blank entries are dropped and the others lose spaces, dot and case. In the next call nothing
  // is left of the list, so the default extensions apply and one.exe is found.
  expect((await scan(files, [' .Bat ', 'LNK', ''])).games).toEqual(['three: three.lnk', 'two: two.BAT'])
  expect((await scan(files, [' '])).games).toEqual(['one: one.exe'])
})

test('a game belongs to the innermost of its folders', async () => {
  // More is a library folder of its own here, inside the other one. Star Saga must come from it
  // alone and not a second time from the outer scan.
  const { found } = await scan(['Star Quest/sq.exe', 'More/Star Saga/saga.exe'], [], [join(library, 'More')])
  expect(found.map(({ folderId, title }) => [folderId, title])).toEqual([
    ['0', 'Star Saga'],
    ['1', 'Star Quest'],
  ])
})

test('a missing library folder costs only itself', async () => {
  const { progress, found } = await scan(['Star Quest/sq.exe'], [], [join(library, 'missing')])
  // Progress is reported before a folder is read, so the missing one is counted as well.
  expect(progress).toEqual(['1/2', '2/2'])
  expect(found).toEqual([
    { folderId: '1', path: join(library, 'Star Quest/sq.exe'), systemCode: 'PC', title: 'Star Quest', catalogId: null },
  ])
})
