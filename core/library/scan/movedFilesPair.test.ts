import { expect, test } from 'vitest'
import { movedFilesPair } from './movedFilesPair'

/** `path = hash`; a file without a hash is of a system whose games are not hashed. */
function fileOf(text: string, systemCode: string) {
  const [path = '', fileHash = null] = text.split(' = ')
  const title = path.replace(/^.*\//, '').replace(/\.[^.]*$/, '')
  const system = fileHash ? 'SNES' : systemCode
  return { id: path, folderId: path.split('/')[1], path, title, systemCode: system, fileHash, catalogId: null }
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
  [
    'matched by hand, without a hash, in a folder of the same name',
    { gone: ['/a/PS1/Ace.chd'], added: ['/b/PS1/Ace.chd'], moved: ['/b/PS1/Ace.chd'], matchSource: 'MANUAL_USER' },
  ],
  [
    'matched by hand, without a hash, into another folder',
    { gone: ['/a/Ace.chd'], added: ['/b/Ace.chd'], matchSource: 'MANUAL_USER' },
  ],
  [
    'two games of one name, matched by hand',
    {
      gone: ['/a/US/Ace.chd', '/a/EU/Ace.chd'],
      added: ['/b/EU/Ace.chd', '/b/US/Ace.chd'],
      moved: ['/b/US/Ace.chd', '/b/EU/Ace.chd'],
      matchSource: 'MANUAL_USER',
    },
  ],
  [
    'matched by hand, in another letter case',
    { gone: ['/a/Ace.chd'], added: ['/a/ACE.chd'], moved: ['/a/ACE.chd'], matchSource: 'MANUAL_USER' },
  ],
  [
    'programs of PC games',
    {
      gone: ['/a/Ace/bin/game.exe', '/a/Hero/v1.2/game.exe', '/a/Old/bin/game.exe'],
      added: ['/b/Hero/v1.2/game.exe', '/b/New/bin/game.exe', '/b/Ace/bin/game.exe'],
      moved: ['/b/Ace/bin/game.exe', '/b/Hero/v1.2/game.exe'],
      system: 'PC',
    },
  ],
  [
    'the disc of another game',
    { gone: ['/a/Ace/Disc 1/game.cue'], added: ['/a/Hero/Disc 1/game.cue'], matchSource: '' },
  ],
  ['the only program of a PC game', { gone: ['/a/Ace/bin/game.exe'], added: ['/b/Hero/bin/game.exe'], system: 'PC' }],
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

test('a game that only its path tells goes where the others of its folder have gone', () => {
  const known = ['/a/PS1/Ace.chd', '/a/PS1/Hero.chd'].map((path) => fileOf(path, 'PS1'))
  const matchSources = ['MANUAL_USER', 'AUTO_TITLE_EXACT']
  const found = ['/b/psx/Ace.chd', '/b/psx/Hero.chd', '/b/new/Ace.chd'].map((path) => fileOf(path, 'PS1') as never)
  const gone = known.map((file, at) => ({ ...file, matchSource: matchSources[at] }) as never)
  expect(new Set(movedFilesPair(gone, found).map(({ path }) => path))).toEqual(
    new Set(['/b/psx/Ace.chd', '/b/psx/Hero.chd']),
  )
})

test('games whose files are all called EBOOT.BIN are told by their id, or by the folder of the game', () => {
  const ebootOf = (place: string, catalogId: string | null) => ({
    ...fileOf(`${place}/PS3_GAME/USRDIR/EBOOT.BIN`, 'PS3'),
    catalogId,
    matchSource: 'AUTO_TITLE_EXACT',
  })
  const pathsOf = (gone: object, added: object) => movedFilesPair([gone as never], [added as never]).length
  expect(pathsOf(ebootOf('/a/Ace', 'BLES00001'), ebootOf('/b/Ace (EU)', 'BLES00001'))).toBe(1)
  expect(pathsOf(ebootOf('/a/Ace', 'BLES00001'), ebootOf('/b/Ace', 'BLES00002'))).toBe(0)
  expect(pathsOf(ebootOf('/a/Ace', null), ebootOf('/b/Ace', null))).toBe(1)
  expect(pathsOf(ebootOf('/a/Ace', null), ebootOf('/b/Hero', null))).toBe(0)
})
