/*
 * Tests reading and saving of configuration files on real files in a temporary folder. For changes
 * to existing files, `edited` writes a text, alters its parsed record and saves it. The result is
 * compared with the original text in which only the listed pieces are swapped, so a byte altered
 * anywhere else fails the test, too. The other tests cover new files, links, permissions,
 * encodings, unreadable input and long lines.
 */
import { chmodSync, readdirSync, readFileSync, statSync, symlinkSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { beforeEach, expect, test } from 'vitest'
import type { ConfigRecord } from '../../../common/channel/fileSystem'
import { folderTemporary, testWithLinks } from '../../../tests/support/temporaryFiles'
import { configFileRead, configFileSave } from './configFiles'

let folder = ''
const at = (name: string) => join(folder, name)

beforeEach(() => {
  folder = folderTemporary()
})

/** Changes the parsed record of a file, saves it, and returns the file's new bytes. */
async function edited(name: string, text: string | Buffer, change: (record: never) => void) {
  // The text has to be on disk before the save, which compares the record with what the file holds
  // at that time.
  writeFileSync(at(name), text)
  const { parsed } = await configFileRead(at(name))
  // `never` fits every parameter type, so each callback can declare the shape of record that it
  // expects.
  change(parsed as never)
  expect(await configFileSave(at(name), parsed!)).toEqual({ success: true, path: at(name) })
  return readFileSync(at(name))
}

/**
 * Gathers what a rewrite would lose: a line without an equals sign, uneven blanks, a value with
 * `;` and `#` in it, a repeated key, an empty value and line breaks with returns.
 */
const INI = `; my notes\r\n\ufeffOdd\r\nTop=1\r\n\r\n[UI]\r\n  Theme = a;b #c\r\nFull = true\r\n[Games]\r\nPath = /a\r\nPath = /b\r\n[Last.One]\r\nKey =\r\n`
/**
 * The folder ends with a backslash right before the closing quote, which must not be taken for an
 * escaped quote. The last line has no line break, so an added key needs one first.
 */
const RETROARCH = `# by hand
video_driver = "null"
system_directory = "C:\\new\\roms\\"
title = "say \\"hi\\""  # note
plain = 3`
/**
 * `1.0` and `0x0012` are read as numbers, so their spelling survives only if the text is edited in
 * place. `Empty` has no value text that could be replaced.
 */
const YAML = `# mine
Core:
  Threads: 2   # two
  Scale: 1.0
  Id: 0x0012
Audio: {Device: "", Volume: 80}
Empty:
`

test.each<{
  file: string
  text: string
  change: (record: Record<string, ConfigRecord>) => void
  pieces: [from: string, to: string][]
}>([
  {
    file: 'a.ini',
    text: INI,
    change: (record) => {
      expect(record).toEqual({
        Top: '1',
        UI: { Theme: 'a;b #c', Full: true },
        Games: { Path: '/b' },
        'Last.One': { Key: '' },
      })
      record.UI.Full = 'false'
      // Of the two `Path` lines the last one counts, so only `/b` is replaced and `/a` stays.
      record.Games.Path = '/c'
      // The start of the line is kept as it is. `Key =` has no blank after the equals sign, which
      // gives `Key =x`.
      record['Last.One'].Key = 'x'
      // A new key follows the last line with content in its section, here ahead of `[Last.One]`. A
      // new section goes to the end of the file after an empty line.
      record.Games.New = '1'
      record.More = { Key: 'y' }
    },
    pieces: [
      ['Full = true', 'Full = false'],
      ['Path = /b\r\n', 'Path = /c\r\nNew = 1\r\n'],
      ['Key =\r\n', 'Key =x\r\n\r\n[More]\r\nKey = y\r\n'],
    ],
  },
  {
    file: 'a.ini',
    text: INI,
    change: (record) => {
      delete record.Top
      // Deleting a section takes its heading and both `Path` lines with it.
      delete record.Games
    },
    pieces: [
      ['Top=1\r\n', ''],
      ['[Games]\r\nPath = /a\r\nPath = /b\r\n', ''],
    ],
  },
  {
    file: 'RetroArch.cfg',
    text: RETROARCH,
    change: (record) => {
      expect(record).toEqual({
        video_driver: 'null',
        system_directory: 'C:\\new\\roms\\',
        title: 'say "hi"',
        plain: '3',
      })
      // Quotes inside a value are escaped, the unquoted `3` gets quotes because of the file's
      // name, and null is written as an empty value. The note after `title` stays.
      Object.assign(record, { title: '"2"', plain: 4, added: null })
    },
    pieces: [
      ['"say \\"hi\\""', '"\\"2\\""'],
      ['plain = 3', 'plain = "4"\nadded = ""\n'],
    ],
  },
  {
    file: 'a.yml',
    text: YAML,
    change: (record) => {
      // The text '4' replaces a number and is expected without quotes, so it is read as a number
      // again.
      record.Core.Threads = '4'
      // Inside a YAML list, `a, b: c` would be read as two items, so it needs quotes, while `no`
      // below is a plain text and needs none.
      record.Audio.Device = 'a, b: c'
      Object.assign(record, { Empty: 'no' })
    },
    pieces: [
      ['Threads: 2 ', 'Threads: 4 '],
      ['Device: ""', 'Device: "a, b: c"'],
      ['Empty:', 'Empty: no'],
    ],
  },
  {
    file: 'a.yaml',
    text: YAML,
    change: (record) => {
      // A record is no single value, so the whole document is written by the YAML library.
      // Comments stay, but blanks and the spelling of `0x0012` change.
      record.Core.New = { Key: [1] }
      delete record.Empty
    },
    pieces: [
      ['2   #', '2 #'],
      ['Id: 0x0012\n', 'Id: 0x12\n  New:\n    Key:\n      - 1\n'],
      ['{Device: "", Volume: 80}', '{ Device: "", Volume: 80 }'],
      ['Empty:\n', ''],
    ],
  },
  {
    file: 'a.json',
    text: '{\n\t"version": 1.0, "id": 12345678901234567890,\n\t"full": true, "list": [{"a": "x"}]\n}',
    // Parsing and writing the whole text would turn `1.0` into `1` and round the long `id`. The
    // list is a new object, yet only the value inside it that differs is written.
    change: (record) => Object.assign(record, { full: 'false', list: [{ a: 'y"' }] }),
    pieces: [
      ['true', 'false'],
      ['"x"', '"y\\""'],
    ],
  },
])('of $file only what changed is written', async ({ file, text, change, pieces }) => {
  const expected = pieces.reduce((whole, [from, to]) => {
    // `replace` does nothing if the piece is missing, so a mistyped piece would otherwise go
    // unnoticed.
    expect(whole).toContain(from)
    // As a function, the replacement is taken literally, even with a `$` in it.
    return whole.replace(from, () => to)
  }, text)
  expect(String(await edited(file, text, change))).toBe(expected)
})

/**
 * Mixes single and double quotes, a comment with a tag in it, both forms of an empty element, and
 * CDATA. `007` and `0x10` must stay texts.
 */
const XML = `<?xml version="1.0" encoding="UTF-8"?>
<!-- by <hand> -->
<content version='2' enabled="true">
\t<name>007</name> <!-- the game -->
\t<full>true</full><path></path><none/>
\t<Entry id="0x10" title="a &gt; b">first</Entry>
\t<Entry id="0x11"><![CDATA[second]]></Entry>
\t<Audio><Volume>50</Volume></Audio>
</content>
`

test.each<{ why: string; change: (content: ConfigRecord, record: ConfigRecord) => void; pieces: [string, string][] }>([
  {
    why: 'values',
    change: (content, record) => {
      expect(record).toEqual({
        content: {
          '@_version': 2,
          '@_enabled': true,
          name: '007',
          full: true,
          path: '',
          none: '',
          Entry: [
            { '#text': 'first', '@_id': '0x10', '@_title': 'a > b' },
            { '#text': 'second', '@_id': '0x11' },
          ],
          Audio: { Volume: 50 },
        },
      })
      Object.assign(content, { full: 'false', path: 'a & b', none: 'x', '@_version': '3' })
      Object.assign(content.Audio as ConfigRecord, { Volume: 70 })
    },
    pieces: [
      ["version='2'", "version='3'"],
      ['<full>true', '<full>false'],
      ['<path></path><none/>', '<path>a &amp; b</path><none>x</none>'],
      ['50', '70'],
    ],
  },
  {
    why: 'elements of a list, and attributes',
    // `content` is a shallow copy here, but `Entry` and `Audio` are still the objects of the
    // record, so changes inside them are saved.
    change: ({ Entry, ...content }) => {
      const [first, second] = Entry as ConfigRecord[]
      Object.assign(second!, { '#text': '2nd', '@_new': true })
      delete first!['@_title']
      Object.assign(content.Audio as ConfigRecord, { '@_on': false })
    },
    pieces: [
      [' title="a &gt; b"', ''],
      ['id="0x11"><![CDATA[second]]>', 'id="0x11" new="true">2nd'],
      ['<Audio>', '<Audio on="false">'],
    ],
  },
  {
    why: 'elements that come and go',
    change: (content) => {
      // The line break and indentation before a removed element go with it, so no empty line is
      // left, while the comment beside `name` stays.
      delete content.name
      delete content.Entry
      // New elements follow the last one and take over its tab; the levels inside them are
      // indented by four blanks.
      Object.assign(content, { Video: { Size: { '@_x': 1 }, Full: true }, last: 1 })
    },
    pieces: [
      ['\n\t<name>007</name>', ''],
      ['\n\t<Entry id="0x10" title="a &gt; b">first</Entry>\n\t<Entry id="0x11"><![CDATA[second]]></Entry>', ''],
      [
        '</Audio>',
        '</Audio>\n\t<Video>\n\t    <Size x="1"></Size>\n\t    <Full>true</Full>\n\t</Video>\n\t<last>1</last>',
      ],
    ],
  },
])('of an XML file only what changed is written: $why', async ({ change, pieces }) => {
  const saved = await edited('a.xml', XML, (record: { content: ConfigRecord }) => change(record.content, record))
  const expected = pieces.reduce((whole, [from, to]) => {
    expect(whole).toContain(from)
    return whole.replace(from, () => to)
  }, XML)
  expect(String(saved)).toBe(expected)
})

test('a bare attribute, as versions before the first release wrote it, means "true" and is mended', async () => {
  const text = '<?xml version="1.0"?>\n<content enabled shown size="1">\n    <path>a</path>\n</content>\n'
  const saved = await edited('a.xml', text, (record: { content: ConfigRecord }) => {
    expect(record.content).toEqual({ '@_enabled': true, '@_shown': true, '@_size': 1, path: 'a' })
    record.content['@_shown'] = 'false'
  })
  // `enabled` gets its value written out although only `shown` was changed, since the bare form is
  // not valid XML.
  expect(String(saved)).toBe(text.replace('enabled shown', 'enabled="true" shown="false"'))
  await configFileSave(at('new.xml'), { content: { '@_enabled': true } })
  expect(readFileSync(at('new.xml'), 'utf8')).toContain('<content enabled="true">')
})

test('letters of an old code page survive, whatever is changed beside them', async () => {
  // In Latin-1, `é` is a single byte that is not valid UTF-8 at this place, so reading the file as
  // UTF-8 would destroy it.
  const text = Buffer.from('Path = C:\\Jeux Vidéo\nSize = 1\n', 'latin1')
  const saved = await edited('a.ini', text, (record: ConfigRecord) => Object.assign(record, { Size: '2' }))
  expect(saved.toString('latin1')).toBe('Path = C:\\Jeux Vidéo\nSize = 2\n')
})

test('a record makes a new file in the form of its emulator', async () => {
  // The backslash stays single and only the quotes get one in front: `C:\"x"` becomes `C:\\"x\"`.
  await configFileSave(at('new/retroarch.cfg'), { a: 1, core: { path: 'C:\\"x"', none: null } })
  expect(readFileSync(at('new/retroarch.cfg'), 'utf8')).toBe('a = "1"\n[core]\npath = "C:\\\\"x\\""\nnone = ""\n')
  // `top` comes last in the record but must stand above the heading, or it would be read as a key
  // of `UI`.
  await configFileSave(at('new.ini'), { UI: { a: 'b' }, top: true })
  expect(readFileSync(at('new.ini'), 'utf8')).toBe('top = true\n[UI]\na = b\n')
})

testWithLinks('a save through a link changes the file to which it leads', async () => {
  writeFileSync(at('real.ini'), 'a = 1')
  symlinkSync('real.ini', at('link.ini'))
  expect(await configFileSave(at('link.ini'), 'b = 2')).toMatchObject({ success: true })
  // If the save had replaced the link itself, this file would still hold `a = 1`.
  expect(readFileSync(at('real.ini'), 'utf8')).toBe('b = 2')
})

test('a save keeps permissions, and a copy when asked; what cannot be saved says so', async () => {
  writeFileSync(at('a.ini'), 'a = 1')
  // A usual umask gives new files fewer permissions than 0o666, so a save that forgot the old mode
  // would show.
  chmodSync(at('a.ini'), 0o666)
  expect(await configFileSave(at('a.ini'), 'b = 2', { createBackup: true })).toMatchObject({ success: true })
  expect([readFileSync(at('a.ini'), 'utf8'), statSync(at('a.ini')).mode & 0o777]).toEqual(['b = 2', 0o666])
  const copy = readdirSync(folder).find((name) => /^a\.ini\.backup\.\d+$/.test(name))!
  expect(readFileSync(at(copy), 'utf8')).toBe('a = 1')
  // `.toml` is treated as `txt`, for which a record has no written form.
  expect(await configFileSave(at('a.toml'), { a: 1 })).toMatchObject({
    success: false,
    error: 'a.toml takes only a text',
  })
  // A folder cannot be read as a file; the error has to come back as a result, not as a rejected
  // promise.
  expect(await configFileSave(folder, 'text')).toMatchObject({ success: false, path: folder })
})

test.each([
  ['missing.ini', null, { type: 'ini', exists: false, content: '', parsed: null, lastModified: null }],
  ['blank.JSON', ' \n', { type: 'json', exists: true, content: ' \n', parsed: null, lastModified: expect.any(String) }],
  ['broken.xml', '<a><b></a>', { type: 'xml', exists: true, parsed: null }],
  ['xemu.toml', 'a = 1', { type: 'txt', content: 'a = 1', parsed: null }],
])('%s is read as what it is', async (name, text, expected) => {
  // A null text means that no file is written, unlike a blank one, which exists but has nothing to
  // parse.
  if (text !== null) writeFileSync(at(name), text)
  expect(await configFileRead(at(name))).toMatchObject({ path: at(name), name, ...expected })
})

test('lines of any length are read at once', async () => {
  // A pattern that tries every split of the blanks takes time with the square of their number, far
  // beyond the limit below.
  const blanks = ' '.repeat(300_000)
  writeFileSync(at('long.ini'), `a${blanks}x\na = 1${blanks}x\n`)
  const startedAt = performance.now()
  expect((await configFileRead(at('long.ini'))).parsed).toEqual({ a: `1${blanks}x` })
  expect(performance.now() - startedAt).toBeLessThan(2000)
})
