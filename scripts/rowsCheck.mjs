// Finds rows whose other half is missing in a folder that theirs may not import, so that no type can tell.
import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { root } from './prepare.mjs'

const read = (path) => readFileSync(join(root, path), 'utf8')
/**
 * Without `recursive` only the folder's own files count, so `workers/protocol/` adds no job names.
 */
const namesIn = (folder, options) =>
  readdirSync(join(root, folder), options).filter((name) => name.endsWith('.ts') && !name.endsWith('.test.ts'))
/**
 * Answers the first group of each match. The pattern needs the `g` flag, or matchAll throws.
 */
const rowsOf = (text, pattern) => [...text.matchAll(pattern)].map(([, name]) => name)

const findings = [...workersCheck(), ...callsCheck(), ...emulatorsCheck()]
for (const finding of findings) console.error(finding)
process.exitCode = findings.length > 0 ? 1 : 0

function workersCheck() {
  // Takes the lines up to the first brace at the start of a line, so the interface must keep this
  // layout.
  const [, table] = /interface WorkerJobs \{\n(.*?)\n\}/s.exec(read('workers/protocol/WorkerJobs.ts'))
  // Exactly two spaces of indentation leave out the fields of nested types.
  const jobs = rowsOf(table, /^ {2}(\w+):/gm)
  const files = namesIn('workers').map((name) => name.slice(0, -3))
  return [
    ...jobs.filter((job) => !files.includes(job)).map((job) => `The worker job ${job} needs a file workers/${job}.ts.`),
    ...files
      .filter((file) => !jobs.includes(file))
      .map((file) => `workers/${file}.ts has no row of its name in workers/protocol/WorkerJobs.ts.`),
  ]
}

function callsCheck() {
  // Each route becomes a pattern: `GET /files/{id}` turns into `^GET /files/[^/]+$`, which also
  // fits a call that writes `{id}` itself. Parts like `${name}` are replaced first, because the
  // second replacement would take their braces and leave the dollar sign.
  const endpoints = namesIn('service/endpoints', { recursive: true })
    .flatMap((name) => rowsOf(read(`service/endpoints/${name}`), /endpoint\(\s*['`]([A-Z]+ \/[^'`]*)/gi))
    .map((route) => new RegExp(`^${route.replaceAll(/\$\{[^}]*\}/g, '.+').replaceAll(/\{\w+\}/g, '[^/]+')}$`))
  return namesIn('core/api/table').flatMap((name) =>
    rowsOf(read(`core/api/table/${name}`), /\bcall: '([^']*)'/g)
      .filter((call) => !endpoints.some((endpoint) => endpoint.test(call)))
      .map((call) => `core/api/table/${name} calls ${call}, which no row in service/endpoints/ answers.`),
  )
}

function emulatorsCheck() {
  const launchers = ['emulatorFacts', 'launcherKeys'].map((name) => read(`core/launch/launchers/${name}.ts`)).join('\n')
  // Keys count with or without quotes, but only at two spaces of indentation.
  const known = rowsOf(launchers, /^ {2}'?([\w-]+)'?: /gm)
  // Cuts the text at each line that opens a row, so that `available: false` drops just its own
  // row.
  const offered = read('service/data/emulators.ts')
    .split(/^ {2}\{$/m)
    .filter((row) => !row.includes('available: false'))
    .flatMap((row) => rowsOf(row, /^ {4}path: '([^']*)'/gm))
  return offered
    .filter((path) => !known.includes(path))
    .map(
      (path) => `service/data/emulators.ts offers ${path}, which core/launch/launchers/emulatorFacts.ts does not know.`,
    )
}
