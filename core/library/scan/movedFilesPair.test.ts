import { expect, test } from 'vitest'
import { movedFilesPair } from './movedFilesPair'

/** `path = hash`; a file without a hash is of a system whose games are not hashed. */
function fileOf(text: string, systemCode: string) {
  const [path = '', fileHash = null] = text.split(' = ')
  const title = path.replace(/^.*\//, '').replace(/\.[^.]*$/, '')
  return { id: path, folderId: path.split('/')[1], path, title, systemCode: fileHash ? 'SNES' : systemCode, fileHash }
}

test.each<[string, { gone: string[]; added: string[]; moved?: string[]; system?: string; matchSource?: string }]>([
  ['into another folder', { gone: ['/a/Hero.sfc = 1'], added: ['/b/x/Hero.sfc = 1'], moved: ['/b/x/Hero.sfc'] }],
  ['and packed', { gone: ['/a/Hero.sfc = 1'], added: ['/b/Hero.zip = 1'], moved: ['/b/Hero.zip'] }],
  ['and renamed', { gone: ['/a/Hero.sfc = 1'], added: ['/a/Hero (USA).sfc = 1'], moved: ['/a/Hero (USA).sfc'] }],
  [
    'renamed beside its copy',
    {
      gone: ['/a/Hero.sfc = 1', '/b/Hero.sfc = 1'],
      added: ['/b/Hero.zip = 1', '/a/Hero (USA).sfc = 1'],
      moved: [],
    },
  ],
  [
    'two files that have exchanged their names',
    {
      gone: ['/a/Hero.sfc = 1', '/a/Ace.sfc = 2'],
      added: ['/a/Hero.sfc = 2', '/a/Ace.sfc = 1'],
      moved: ['/a/Ace.sfc', '/a/Hero.sfc'],
    },
  ],
  [
    'over another file',
    {
      gone: ['/a/Hero.sfc = 1', '/a/Ace.sfc = 2', '/a/Old.sfc = 3'],
      added: ['/a/Hero.sfc = 2', '/a/Ace.sfc = 3'],
      moved: ['/a/Hero.sfc', '/a/Ace.sfc'],
    },
  ],
  ['another game of this name', { gone: ['/a/Hero.sfc = 1'], added: ['/b/Hero.sfc = 2'] }],
  [
    'a collection with copies',
    {
      gone: ['/a/USA/Hero.sfc = 1', '/a/EU/Hero.sfc = 1', '/a/Hero 2.sfc = 2'],
      added: ['/b/EU/Hero.sfc = 1', '/b/USA/Hero.sfc = 1', '/b/Hero 2.sfc = 2'],
      moved: ['/b/USA/Hero.sfc', '/b/EU/Hero.sfc', '/b/Hero 2.sfc'],
    },
  ],
  ['copied to two places', { gone: ['/a/Hero.sfc = 1'], added: ['/b/Hero.sfc = 1', '/c/Hero.sfc = 1'] }],
  ['one of two copies', { gone: ['/a/Hero.sfc = 1', '/b/Hero.sfc = 1'], added: ['/c/Hero.sfc = 1'] }],
  ['a game without a hash', { gone: ['/a/Ace.chd'], added: ['/b/Ace.chd'], moved: ['/b/Ace.chd'] }],
  [
    'two files of one disc',
    { gone: ['/a/A.cue', '/a/A.bin'], added: ['/b/A.bin', '/b/A.cue'], moved: ['/b/A.cue', '/b/A.bin'] },
  ],
  ['matched by hand, without a hash', { gone: ['/a/Ace.chd'], added: ['/b/Ace.chd'], matchSource: 'MANUAL_USER' }],
  [
    'matched by hand, in another letter case',
    { gone: ['/a/Ace.chd'], added: ['/a/ACE.chd'], moved: ['/a/ACE.chd'], matchSource: 'MANUAL_USER' },
  ],
  ['a program of a PC game', { gone: ['/a/Ace.exe'], added: ['/b/Ace.exe'], system: 'PC' }],
  [
    'a set',
    {
      gone: ['/a/ace.zip'],
      added: ['/b/ace.zip'],
      moved: ['/b/ace.zip'],
      system: 'MAME',
      matchSource: 'AUTO_MAME_CODE',
    },
  ],
])('%s', (_what, { gone, added, moved = [], system = 'PS1', matchSource = 'AUTO_TITLE_EXACT' }) => {
  const known = gone.map((text) => ({ ...fileOf(text, system), matchSource }) as never)
  const found = added.map((text) => fileOf(text, system) as never)
  const pairs = new Map(movedFilesPair(known, found).map(({ id, path }) => [id, path]))
  expect(gone.flatMap((text) => pairs.get(text.split(' = ')[0]!) ?? [])).toEqual(moved)
})

test('a title from inside the file says that its name does not tell the game', () => {
  const known = { ...fileOf('/a/EBOOT.BIN', 'PS3'), matchSource: 'AUTO_TITLE_EXACT' } as never
  expect(movedFilesPair([known], [{ ...fileOf('/b/EBOOT.BIN', 'PS3'), title: 'Ace' } as never])).toEqual([])
})
