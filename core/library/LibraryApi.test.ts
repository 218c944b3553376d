import { expect, test, vi } from 'vitest'
import { titleAdjust } from '../../common/library/titleAdjust'
import type { CatalogTitleRow, UserFile } from '../../common/records'
import { SERVICE_FAILURE_FALLBACK } from '../../common/serviceAnswer'
import { fileTitleAdjust } from './fileTitleAdjust'
import { LibraryApi } from './LibraryApi'

type Vantor = ConstructorParameters<typeof LibraryApi>[0]

const row = (title: string) => ({ gameId: title, title, titleCompare: titleAdjust(title) }) as CatalogTitleRow
const file = { id: 'file', systemCode: 'NES', path: 'C:\\roms\\Sonic (Europe) [!].md', gameId: 'sonic' } as UserFile

function libraryCreate(answers: Partial<Record<keyof Vantor, unknown>>) {
  const calls: unknown[] = []
  const answer = (name: keyof Vantor) =>
    vi.fn(async (...values: unknown[]) => {
      calls.push([name, ...values])
      return answers[name]
    })
  const names = ['catalogWithGamesGet', 'userFilesGet', 'userFileUpdate', 'userFilesUpdate'] as const
  const vantor = Object.fromEntries(names.map((name) => [name, answer(name)])) as unknown as Vantor
  return { library: new LibraryApi(vantor), calls }
}

test.each([
  ['The Legend of Zelda (USA)', 'legendofzelda'],
  ['Sonic the Hedgehog 2 [!]', 'sonichedgehog2'],
  ['Saga Vol. 2: Theme (a) of (b)', 'saga2theme'],
  ['Legend III', 'legend3'],
])('%s is looked for as %s', (title, adjusted) => expect(fileTitleAdjust(title)).toBe(adjusted))

test('a title gets its three best games, and a longer one counts less', async () => {
  const titles = ['Mega Man Mega Man', 'Mega Man', 'Mega Man 2', 'Mega Man 3', 'Mega Man 4', 'Tetris']
  const { library } = libraryCreate({ catalogWithGamesGet: titles.map(row) })
  const matches = await library.fileMatchesGet(file, 'Mega Man (USA)')
  expect(matches).toHaveLength(3)
  expect(matches[0]).toMatchObject({ gameId: 'file', score: 100, fuseMatch: { item: { title: 'Mega Man' } } })
  const long = matches.find(({ fuseMatch }) => fuseMatch.item.title === 'Mega Man Mega Man')
  expect(long?.score).toBe(50)
  expect(await library.fileMatchesGet(file, 'ロックマン')).toEqual([])
  expect(
    await libraryCreate({ catalogWithGamesGet: SERVICE_FAILURE_FALLBACK }).library.fileMatchesGet(file, 'x'),
  ).toEqual([])
})

test('a matched file joins the files of its game', async () => {
  const match = { fuseMatch: { item: row('Sonic'), score: 0 }, gameId: 'file', score: 100 }
  const parentIs = (id: string) => ({ userFilesGet: { data: [{ id, numChildren: 1 }] }, userFileUpdate: { id } })
  const other = libraryCreate(parentIs('parent'))
  await other.library.fileMatchSet(match)
  expect(other.calls.slice(1)).toEqual([
    ['userFileUpdate', 'file', expect.objectContaining({ parentId: 'parent', gameId: 'Sonic', title: 'Sonic' })],
    ['userFileUpdate', 'parent', { numChildren: 2 }],
  ])
  const same = libraryCreate(parentIs('file'))
  await same.library.fileMatchSet(match)
  expect(same.calls).toHaveLength(1)
  await expect(libraryCreate({ userFilesGet: SERVICE_FAILURE_FALLBACK }).library.fileMatchSet(match)).rejects.toThrow()
})

test.each([
  [file.path, 'Sonic'],
  ['/roms/Super_Mario_Bros.nes', 'Super_Mario_Bros'],
])('without its match, %s is called %s again', async (path, title) => {
  const { library } = libraryCreate({ userFilesUpdate: {} })
  expect(await library.fileMatchRemove({ ...file, path })).toMatchObject({ title, gameId: null, matchMode: 'FAILED' })
})
