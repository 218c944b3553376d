/*
 * Runs GameScannerSwitch over generated files in a temporary folder and checks the titles, the
 * title ids and the warnings that come out. Tests build their files with the create helpers and
 * hand them to scan, which writes them, runs the scanner once and returns its records together
 * with what was logged. The temporary folder is shared between a test and scan, so a second scan
 * in one test still meets the files of the first. The cases go from readable headers over ids
 * taken from the path to damaged containers and the places of the key file.
 */
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { fileWrite, folderTemporary } from '../../tests/support/temporaryFiles'
import { logger } from '../protocol/logger'
import { prodKeysCandidatePaths } from '../readers/switch/prodKeys'
import { ncaCreate, nspCreate, SWITCH_TEST_KEY_FILE, xciCreate } from '../testing/switchFilesCreate'
import { GameScannerSwitch } from './GameScannerSwitch'

const ID = '0100ABCDEF012000'
const OTHER_ID = '0100ABCDEF0138AB'
/**
 * An archive header made with this key does not decrypt with SWITCH_TEST_KEY_FILE, so its id must
 * not show up in a result.
 */
const OTHER_KEY = Buffer.alloc(32, 7)

let folder = ''
// A new folder for each test keeps the games and key files of one test out of the scans of the
// next.
beforeEach(() => {
  folder = folderTemporary()
})
// Puts back logger.warn and, after the test of broken files, Buffer.alloc, which other code uses
// too.
afterEach(() => void vi.restoreAllMocks())

/** The title ids that a scan finds, by title. */
async function scan(files: Record<string, Buffer>, keyFile: string | null = SWITCH_TEST_KEY_FILE) {
  // Games get a subfolder of their own, so that the key file and the made-up home folder beside it
  // are not scanned.
  for (const [name, content] of Object.entries(files)) fileWrite(join(folder, 'games', name), content)
  const warnings: string[] = []
  vi.spyOn(logger, 'warn').mockImplementation((message) => void warnings.push(message))
  // With keyFile null no path is given, and the key file can come only from the usual places. The
  // environment is empty and home lies in the temporary folder, so a key file in the real home
  // folder does not change the outcome.
  const found = await new GameScannerSwitch(
    { code: 'SWITCH', validExtensions: ['nsp', 'xci', 'nca', 'nro'] },
    [{ id: 'f', path: join(folder, 'games') }],
    {
      prodKeysPath: keyFile === null ? null : fileWrite(join(folder, 'keys/prod.keys'), keyFile),
      prodKeysEnvironment: { environment: {}, home: join(folder, 'home'), workingFolder: join(folder, 'work/program') },
    },
  ).filesScan()
  // The ids are keyed by title, so two files with the same title would leave one entry. Files in
  // one test therefore need different titles.
  return { found, warnings, ids: Object.fromEntries(found.map(({ title, catalogId }) => [title, catalogId])) }
}

// In Star Quest and Cartridge the .cnmt.nca wins over a.nca, although it comes second. In Second
// it cannot be decrypted, so the id comes from a.nca instead. The short id 1234 is filled up with
// zeros to 16 digits.
test('the encrypted header of a game tells its title id', async () => {
  const { found, ids, warnings } = await scan({
    'Archive.nca': ncaCreate('1234', undefined, 'NCA2'),
    'Star Quest (USA) [v0].NSP': nspCreate({
      'info.xml': Buffer.from('x'),
      'a.nca': ncaCreate(OTHER_ID),
      'b.cnmt.nca': ncaCreate(ID),
    }),
    'Cartridge.xci': xciCreate({ 'a.nca': ncaCreate(OTHER_ID), 'b.cnmt.nca': ncaCreate(ID) }),
    'Second.nsp': nspCreate({ 'a.nca': ncaCreate(ID), 'b.cnmt.nca': ncaCreate(OTHER_ID, OTHER_KEY) }),
    'Homebrew.nro': Buffer.from('x'),
  })
  expect(ids).toEqual({
    Archive: '0000000000001234',
    'Star Quest': ID,
    Cartridge: ID,
    Second: ID,
    Homebrew: null,
  })
  // The one mismatch comes from b.cnmt.nca in Second.nsp. It also shows that this archive is tried
  // although a readable one stands before it.
  expect(warnings).toEqual([expect.stringMatching(/NCA magic mismatch: 0x[\da-f]+ \(expected/)])
  // The tags (USA) and [v0] are cut from the title but stay in the path, and the extension matches
  // in upper case as well.
  expect(found.find(({ title }) => title === 'Star Quest')).toEqual({
    folderId: 'f',
    path: join(folder, 'games/Star Quest (USA) [v0].NSP'),
    systemCode: 'SWITCH',
    title: 'Star Quest',
    catalogId: ID,
  })
})

test('a game whose name is nothing but tags goes by it', async () => {
  // Cutting the tags would leave an empty title, so the whole name without its extension is kept.
  // The file has no bytes, which means that the id can come from its name alone.
  expect((await scan({ [`[${ID}][v0].nsp`]: Buffer.alloc(0) })).ids).toEqual({ [`[${ID}][v0]`]: ID })
})

test('without a key file no game has an id, not even from its name', async () => {
  // The id stands both in the name and in a header that the test key would open, and still the
  // result is null.
  const { ids, warnings } = await scan({ [`Star [${ID}].nsp`]: nspCreate({ 'a.nca': ncaCreate(ID) }) }, null)
  expect(ids).toEqual({ Star: null })
  expect(warnings).toEqual([
    expect.stringContaining('prod.keys not found in candidates: '),
    expect.stringContaining('Missing prod.keys; falling back to title matching for '),
  ])
})

test('a header that tells nothing leaves the id to the path', async () => {
  // The header inside has OTHER_ID, so a result of ID proves that the path was used.
  const locked = nspCreate({ 'a.nca': ncaCreate(OTHER_ID, OTHER_KEY) })
  // One takes its id from the folder name and turns it into upper case. In Two the id has no
  // brackets and therefore stays in the title. Three shows that an id need not begin with 01. Four
  // has 17 hexadecimal digits in a row, one too many, and gets no id.
  const { ids } = await scan({
    [`one [${ID.toLowerCase()}]/One.nsp`]: locked,
    [`Two ${ID}.nsp`]: locked,
    'Three 05ABCDEF01234567.xci': xciCreate({ 'a.nca': ncaCreate(ID) }, 'normal'),
    [`Four ${ID}7.nsp`]: locked,
  })
  expect(ids).toEqual({
    One: ID,
    [`Two ${ID}`]: ID,
    'Three 05ABCDEF01234567': '05ABCDEF01234567',
    [`Four ${ID}7`]: null,
  })
  // The key file exists here but has no entry named exactly header_key. Unlike a missing key file,
  // this still lets the path give the id. Four is in the result because its file remains from the
  // scan above.
  const withoutKey = await scan({ [`Two ${ID}.nsp`]: locked }, `header_key_old = ${'0'.repeat(64)}\n`)
  expect(withoutKey.ids).toMatchObject({ [`Two ${ID}`]: ID, [`Four ${ID}7`]: null })
  expect(withoutKey.warnings).toContain('[SwitchReader] header_key not found in prod.keys')
})

test('broken files cost only themselves, and no memory is taken for what they claim to hold', async () => {
  const good = nspCreate({ 'a.nca': ncaCreate(ID) })
  // Copies the good container and overwrites four bytes of its header, so that each case has a
  // single wrong field and good itself stays intact.
  const claiming = (offset: number, value: number) => {
    const bytes = Buffer.from(good)
    bytes.writeUInt32LE(value, offset)
    return bytes
  }
  // Five thousand entries of no length, to see how many of them the reader tries.
  const manyArchives = nspCreate(
    Object.fromEntries(Array.from({ length: 5000 }, (_, at) => [`${at}.nca`, Buffer.alloc(0)])),
  )
  // The spy still calls the real function and only records the sizes. It is set after the large
  // container is built, so that building it does not count.
  const allocated = vi.spyOn(Buffer, 'alloc')
  // Offset 4 holds the number of entries, 8 the size of the name table, 20 the upper half of the
  // first entry's data offset and 32 the place of its name. The 0x400 bytes behind Many give its
  // empty archives something to be read as a header.
  const { ids, warnings } = await scan({
    'Names.nsp': claiming(8, 0xffffffff),
    'Entries.nsp': claiming(4, 0xffffffff),
    'Offset.nsp': claiming(20, 0xffffffff),
    'Name.nsp': claiming(32, 0xffffffff),
    'Many.nsp': Buffer.concat([manyArchives, Buffer.alloc(0x400)]),
    'Short.xci': Buffer.from('HEAD'),
    'Empty.nca': Buffer.alloc(0),
    'Good.nsp': good,
  })
  expect(ids).toEqual({
    Names: null,
    Entries: null,
    Offset: null,
    Name: null,
    Many: null,
    Short: null,
    Empty: null,
    Good: ID,
  })
  // A claimed size of 0xffffffff would be about 4 GiB. The limit of 1 MiB shows that sizes are
  // checked before memory is taken.
  expect(Math.max(...allocated.mock.calls.map(([size]) => size))).toBeLessThan(1024 * 1024)
  expect(warnings).toContainEqual(expect.stringMatching(/NSP read failed: .*Names\.nsp :: No 4294967/))
  // Many.nsp holds 5000 archives, but the reader gives up after 100 of them.
  expect(warnings.filter((message) => message.includes('magic mismatch'))).toHaveLength(100)
})

test('the key file is looked for where the player and the emulators keep it', async () => {
  const place = {
    environment: { SWITCH_PROD_KEYS_PATH: '/set/keys' },
    home: '/home/p',
    workingFolder: '/games/program',
  }
  const paths = prodKeysCandidatePaths('/bios/prod.keys', place)
  // The order matters: the path set by the player comes first, then the environment variable, then
  // the folders of the emulators.
  expect(paths.slice(0, 3)).toEqual([
    '/bios/prod.keys',
    '/set/keys',
    join('/home/p/AppData/Roaming/Ryujinx/system/prod.keys'),
  ])
  expect(paths).toHaveLength(13)
  expect(paths).toContain(join(process.cwd(), '../resources/prod/prod.keys'))
  // This is the home folder that scan passes on, so the key file is found although no path is
  // given.
  fileWrite(join(folder, 'home/.switch/prod.keys'), SWITCH_TEST_KEY_FILE)
  expect((await scan({ 'Star.nsp': nspCreate({ 'a.nca': ncaCreate(ID) }) }, null)).ids).toEqual({ Star: ID })
})
