/*
 * Checks how GameScannerWiiU turns installed title folders and .wua archives into records, and
 * what it logs when one of them fails. titleInstall and menuOf lay out titles on disk, and scan
 * runs the scanner and collects warnings and errors in one list. Archives are opened by an outside
 * program, so the last test writes a small script that plays its part. Every failure is expected
 * to cost no more than the title or archive it belongs to.
 */
import { chmodSync, mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { folderTemporary } from '../../tests/support/temporaryFiles'
import { logger } from '../protocol/logger'
import { GameScannerWiiU } from './GameScannerWiiU'

let library = ''
// Tests write straight into the library, so each needs an empty one.
beforeEach(() => {
  library = folderTemporary()
})
afterEach(() => void vi.restoreAllMocks())

/**
 * Values go in as they are, without escaping, so a test can pass entities such as &amp; and see
 * them decoded.
 */
const menuOf = (values: Record<string, string>) =>
  `<?xml version="1.0"?>\n<menu type="complex">${Object.entries(values)
    .map(([name, value]) => `<${name} type="string" length="512">${value}</${name}>`)
    .join('')}</menu>`

/**
 * Makes the two folders by which a title is known. Without metaXml there is no meta.xml at all,
 * while an empty string gives an empty file; the two are different cases.
 */
function titleInstall(name: string, metaXml?: string) {
  for (const part of ['code', 'meta']) mkdirSync(join(library, name, part), { recursive: true })
  if (metaXml !== undefined) writeFileSync(join(library, name, 'meta/meta.xml'), metaXml)
}

/**
 * Folder ids are the positions in the list, so the first folder has the id 0.
 */
async function scan(wuaToolPath?: string, folders = [library]) {
  const logs: string[] = []
  for (const level of ['warn', 'error'] as const)
    vi.spyOn(logger, level).mockImplementation((message) => void logs.push(message))
  const found = await new GameScannerWiiU(
    { code: 'WIIU', validExtensions: ['wua'] },
    folders.map((path, id) => ({ id: String(id), path })),
    { wuaToolPath },
  ).filesScan()
  return { found, logs }
}

test('installed titles are told by their folders and named by their meta.xml', async () => {
  // The English name is blank, so the French one is taken. Its line break becomes a space and both
  // entities are decoded.
  titleInstall('a', menuOf({ title_id: '0005000010101000', longname_en: ' ', longname_fr: 'Star &amp;\nQu&#234;te' }))
  titleInstall('b Deep Star [v1] (EU)')
  // A document that declares its own entities is refused, and the title falls back to the folder
  // name.
  titleInstall('c Bomb (EU)', '<!DOCTYPE menu [<!ENTITY a "aaaa">]><menu><longname_en>&a;</longname_en></menu>')
  titleInstall('d Broken', '<menu><longname_en')
  titleInstall('e Empty', '')
  // Neither this nor g gives a record: the first lies one level too deep, the second has no meta
  // folder.
  titleInstall('f/nested')
  mkdirSync(join(library, 'g/code'), { recursive: true })
  const { found, logs } = await scan()
  expect(found.map(({ title, catalogId }) => [title, catalogId]).sort()).toEqual([
    ['Star & Quête', '0005000010101000'],
    ['b Deep Star', null],
    ['c Bomb', null],
    ['d Broken', null],
    ['e Empty', null],
  ])
  expect(found.find(({ catalogId }) => catalogId)).toEqual({
    folderId: '0',
    path: join(library, 'a'),
    systemCode: 'WIIU',
    title: 'Star & Quête',
    catalogId: '0005000010101000',
  })
  // A missing or empty meta.xml is no reason for a warning, so only c and d are logged.
  expect(logs.sort()).toEqual([
    expect.stringMatching(/c Bomb .*meta\.xml cannot be read: .*entities/),
    expect.stringMatching(/d Broken.*meta\.xml cannot be read/),
  ])
})

test('without an archive tool archives give no records, and the log says so once', async () => {
  writeFileSync(join(library, 'Star.wua'), '')
  titleInstall('Deep Star')
  // Scanning the same folder twice leaves out two archives but must log only once. The installed
  // title is found both times.
  const { found, logs } = await scan(undefined, [library, library])
  expect(found.map(({ title }) => title)).toEqual(['Deep Star', 'Deep Star'])
  expect(logs).toEqual(['[WUA] No archive tool is set, so .wua archives are left out'])
})

test('an archive tool that cannot be started costs the archives only', async () => {
  writeFileSync(join(library, 'Star.wua'), '')
  titleInstall('Deep Star')
  const { found, logs } = await scan(join(library, 'no-such-tool'))
  expect(found.map(({ title }) => title)).toEqual(['Deep Star'])
  // The reader and the scanner each log the failure, under different prefixes.
  expect(logs).toEqual([
    expect.stringMatching(/^\[WUA Reader\] Process error: .*ENOENT/),
    expect.stringMatching(/^\[WUA\] ERROR processing .*Star\.wua: /),
  ])
})

// A stand-in for the external program. It takes a text file for an archive.
const TOOL = `#!${process.execPath}
const [command, archive, path] = process.argv.slice(2)
const { list, files = {} } = JSON.parse(require('fs').readFileSync(archive, 'utf8'))
if (command === 'list') process.stdout.write(typeof list === 'string' ? list : JSON.stringify(list))
else if (path in files) process.stdout.write(files[path])
else { process.stderr.write('no ' + path); process.exit(3) }
`

// Windows does not run a script by its first line, which is how the tool is started here.
test.skipIf(process.platform === 'win32')('each title of an archive has a record of its own', async () => {
  const tool = join(library, 'tool')
  writeFileSync(tool, TOOL)
  // Without the right to execute, the tool could not be started. It lies in the library but has no
  // .wua extension, so it is not scanned.
  chmodSync(tool, 0o755)
  const archiveWrite = (name: string, content: unknown) => writeFileSync(join(library, name), JSON.stringify(content))
  // The semicolon and the $(id) below mean something to a shell. The names must reach the tool
  // unchanged, as single arguments.
  const titles = ['game; touch x', 'update'].map((folderName, at) => ({ titleId: `000${at}`, folderName }))
  // The meta.xml of the first title replaces the listed id 0000 by 0005. The second has none and
  // keeps 0001, with a title from the archive name, where (id) and (EU) are cut as tags.
  archiveWrite('Star $(id) (EU).WUA', {
    list: titles,
    files: { 'game; touch x/meta/meta.xml': menuOf({ title_id: '0005', longname_ja: 'スター' }) },
  })
  archiveWrite('empty.wua', { list: [] })
  archiveWrite('odd.wua', { list: [{ titleId: 5 }] })
  // Two MiB of output is more than the reader accepts, so it ends with an error and not with a
  // list.
  archiveWrite('endless.wua', { list: 'x'.repeat(2 * 1024 * 1024) })
  writeFileSync(join(library, 'broken.wua'), 'x')
  const { found, logs } = await scan(tool)
  const record = { folderId: '0', path: join(library, 'Star $(id) (EU).WUA'), systemCode: 'WIIU' }
  expect(found).toEqual([
    { ...record, title: 'スター', catalogId: '0005' },
    { ...record, title: 'Star $', catalogId: '0001' },
  ])
  // The prefix with its space leaves out the lines of the reader, which begin with [WUA Reader].
  // Sorting is needed because the archives are read at the same time. An empty list is no error,
  // so empty.wua is not logged.
  expect(logs.filter((message) => message.startsWith('[WUA] ')).sort()).toEqual([
    expect.stringMatching(/ERROR processing .*broken\.wua: Failed to list titles \(exit code 1\): .*SyntaxError/s),
    expect.stringMatching(/ERROR processing .*endless\.wua: Process error: .*maxBuffer/),
    expect.stringMatching(/ERROR processing .*odd\.wua: Failed to parse list output: /),
    '[WUA] Error extracting/parsing meta.xml for update: Failed to extract file (exit code 3): no update/meta/meta.xml',
  ])
})
