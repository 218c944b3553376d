/*
 * Compares the program's scan worker with a bare scan of the same folder, in time and in peak
 * memory. The module has two roles: imported, it offers the bench, and started directly, it
 * performs a single scan. The bench starts it as a child for each scan, and the child hands its
 * figures back as one line of JSON on its standard output.
 */
import { join } from 'node:path'
import { text } from 'node:stream/consumers'
import { fileURLToPath } from 'node:url'
import { root } from '../prepare.mjs'
import { childStart } from './cleanUp.mjs'
import { jobMeasure } from './jobMeasure.mjs'
import { gamesWrite, titlesCreate } from './madeUpLibrary.mjs'
import { median } from './median.mjs'

const ROUNDS = 5
const FILES = 20_000

/** Each scan has a process of its own, whose peak of memory is then the scan's. */
async function scanMeasure(script, library) {
  // The child runs this same module, and finds the script and the library in argv[2] and argv[3].
  const values = [fileURLToPath(import.meta.url), script, library]
  // Errors of the child go straight to the terminal, which keeps the piped output to the JSON
  // alone.
  const { stdout } = childStart(process.execPath, values, { stdio: ['ignore', 'pipe', 'inherit'] })
  return JSON.parse(await text(stdout))
}

async function scanRun(script, library) {
  const system = { code: 'NES', validExtensions: ['nes'] }
  const { result, milliseconds } = await jobMeasure(script, { system, folders: [{ id: 'bench', path: library }] })
  const hashed = result.scannedUserFiles.filter(({ fileHash }) => fileHash).length
  // The worker is a thread of this process, so maxRSS includes its memory. It is given in KiB:
  // 204,800 becomes 200.
  console.log(JSON.stringify({ milliseconds, hashed, megabytes: process.resourceUsage().maxRSS / 1024 }))
}

/** The scan of a folder with many small games, beside a bare loop that does the same. */
export async function scanBench() {
  const library = gamesWrite(titlesCreate({ files: FILES, entries: FILES }).fileTitles)
  const scripts = {
    bare: fileURLToPath(new URL('bareScan.mjs', import.meta.url)),
    scan: join(root, 'build/program/workers/systemGamesScan.js'),
  }
  const runs = { bare: [], scan: [] }
  for (let round = 0; round < ROUNDS; round++)
    for (const [name, script] of Object.entries(scripts)) {
      const run = await scanMeasure(script, library)
      // Both scans must have hashed every file, or their times would not stand for the same work.
      if (run.hashed !== FILES) throw new Error(`The ${name} scan hashed ${run.hashed} of ${FILES} files`)
      runs[name].push(run)
    }
  const of = (name, figure) => median(runs[name].map((run) => run[figure]))
  const [bare, scan] = [of('bare', 'milliseconds'), of('scan', 'milliseconds')]
  console.log(
    `Scan of ${FILES} small games: ${scan.toFixed(0)} ms, ${(scan / bare).toFixed(2)} × a bare walk with the same hashing (${bare.toFixed(0)} ms)`,
  )
  console.log(
    `Peak memory of the scan: ${of('scan', 'megabytes').toFixed(0)} MB (bare walk: ${of('bare', 'megabytes').toFixed(0)} MB)`,
  )
}

// Holds only when this module is the script that was started. An import by another script skips
// it.
if (process.argv[1] === fileURLToPath(import.meta.url)) await scanRun(process.argv[2], process.argv[3])
