// Which folder may import which. Tests keep to the table of sides, but may import any room of the UI.
import { readdirSync, readFileSync } from 'node:fs'
import { join, posix } from 'node:path'
import { root } from './prepare.mjs'

const sides = [
  {
    of: ['common/'],
    never: ['core/', 'ui/', 'desktop/', 'service/', 'workers/', 'node:'],
    why: 'common/ runs in the page and in the core',
  },
  {
    of: ['core/', 'desktop/', 'workers/'],
    never: ['ui/', 'service/'],
    why: 'the core knows neither the UI nor the local service',
  },
  {
    of: ['core/', 'workers/'],
    never: ['desktop/'],
    but: 'desktop/Desktop',
    why: 'the core sees only desktop/Desktop.ts',
  },
  {
    of: ['ui/'],
    never: ['core/', 'desktop/', 'service/', 'workers/', 'node:'],
    why: 'the UI reaches the core only through ipc',
  },
  {
    of: ['service/'],
    never: ['core/', 'desktop/', 'ui/', 'workers/'],
    why: 'the local service stands in for a server that knows nothing of this program',
  },
]
// The rooms of ui/: each imports only itself and rooms before it. What a second room needs moves to the lowest that fits.
const rooms = [
  ['ui/kit/', 'ui/input/'],
  ['ui/state/'],
  ['ui/game/'],
  ['ui/bigPictureKit/'],
  ['ui/music/'],
  ['ui/achievements/'],
  ['ui/emulators/'],
  ['ui/folders/'],
  ['ui/firstRun/'],
  ['ui/gamePage/'],
  ['ui/library/'],
  ['ui/webEmulator/runtime/'],
  ['ui/webEmulator/memory/'],
  ['ui/webEmulator/session/'],
  ['ui/webEmulator/panels/'],
  ['ui/webEmulator/achievements/'],
  ['ui/trackers/'],
  ['ui/challengeAuthor/'],
  ['ui/playScreen/debug/'],
  ['ui/playScreen/column/'],
  ['ui/playScreen/player/'],
  ['ui/challenges/'],
  ['ui/rewards/'],
  ['ui/bigPicture/'],
  ['ui/settings/'],
  ['ui/shell/'],
]
// These stand around all rooms, and no room imports them.
const AROUND_ROOMS = ['ui/main', 'ui/routes', 'ui/gallery', 'ui/ipc', 'ui/styles/', 'ui/testing/', 'ui/bridge/']

const IMPORT = /(?:\bfrom|\bimport)\s*\(?\s*'([^']+)'/g
const FOLDERS = ['common', 'core', 'desktop', 'workers', 'service', 'ui']

const files = FOLDERS.flatMap(sourceFilesGet)
const findings = files.flatMap((file) => {
  const isTest = /\.test\.tsx?$/.test(file)
  return importsGet(file).flatMap((imported) => {
    const broken = sides
      .filter(({ of, never, but }) => isBelow(file, of) && isBelow(imported, never) && imported !== but)
      .map(({ why }) => why)
    const findings = broken.map((why) => `${file} imports ${imported}, but ${why}.`)
    if (!isTest && roomOf(imported) > roomOf(file))
      findings.push(`${file} imports ${imported}, whose room comes later in the order of scripts/importsCheck.mjs.`)
    return findings
  })
})
const foldersWithoutRoom = new Set(files.filter((file) => roomOf(file) === undefined).map(posix.dirname))
for (const folder of foldersWithoutRoom)
  findings.push(
    `${folder} stands in no room of the UI: give it a row in the order at the head of scripts/importsCheck.mjs.`,
  )
// Windows and macOS take `names.ts` for `Names.tsx`, and an import then gets the wrong file.
const moduleNames = files.map((file) => file.toLowerCase().replace(/\.tsx?$/, ''))
for (const [index, name] of moduleNames.entries())
  if (moduleNames.indexOf(name) !== index)
    findings.push(`${files[index]} has the name of another file but for its capitals.`)
for (const finding of findings) console.error(finding)
process.exitCode = findings.length > 0 ? 1 : 0

/** The place of a file's room in the order, if it has one. Files outside ui/ stand before all rooms. */
function roomOf(path) {
  if (!path.startsWith('ui/')) return -1
  if (isBelow(path, AROUND_ROOMS)) return rooms.length
  // A room can stand inside another's folder, so the longest name that fits decides.
  const [room] = rooms
    .flat()
    .filter((name) => path.startsWith(name))
    .sort((a, b) => b.length - a.length)
  return room && rooms.findIndex((names) => names.includes(room))
}

function isBelow(path, starts) {
  return starts.some((start) => path.startsWith(start))
}

function sourceFilesGet(folder) {
  return readdirSync(join(root, folder), { withFileTypes: true }).flatMap((entry) => {
    const path = `${folder}/${entry.name}`
    if (entry.isDirectory()) return sourceFilesGet(path)
    return /\.tsx?$/.test(entry.name) ? [path] : []
  })
}

/** The project's own files as paths from its root, everything else as it is written. */
function importsGet(file) {
  const text = readFileSync(join(root, file), 'utf8')
  return [...text.matchAll(IMPORT)].map(([, name]) =>
    name.startsWith('.') ? posix.join(posix.dirname(file), name) : name,
  )
}
