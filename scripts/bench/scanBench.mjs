import { execFileSync } from 'node:child_process'
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { Worker } from 'node:worker_threads'
import { root } from '../prepare.mjs'

const ROUNDS = 5
const FILES = 20_000
const FOLDERS = 200

const median = (values) => values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)]

/** Small games of 8 to 32 KiB, no two alike. */
function gamesMake(library) {
  const content = Buffer.alloc(32 * 1024, 'a game of the bench ')
  for (let number = 0; number < FOLDERS; number++) mkdirSync(join(library, String(number)))
  for (let number = 0; number < FILES; number++) {
    content.writeUInt32LE(number)
    const length = 8192 + ((number * 977) % (content.length - 8192))
    writeFileSync(join(library, String(number % FOLDERS), `Game ${number} (USA).nes`), content.subarray(0, length))
  }
}

/** Each scan has a process of its own, whose peak of memory is then the scan's. */
function scanMeasure(script, library) {
  const output = execFileSync(process.execPath, [fileURLToPath(import.meta.url), script, library], { encoding: 'utf8' })
  return JSON.parse(output)
}

function scanRun(script, library) {
  const system = { code: 'NES', validExtensions: ['nes'] }
  const startedAt = performance.now()
  const worker = new Worker(script, { workerData: { system, folders: [{ id: 'bench', path: library }] } })
  worker.on('message', ({ type, scannedUserFiles }) => {
    if (type) return
    const milliseconds = performance.now() - startedAt
    const hashed = scannedUserFiles.filter(({ fileHash }) => fileHash).length
    console.log(JSON.stringify({ milliseconds, hashed, megabytes: process.resourceUsage().maxRSS / 1024 }))
  })
}

/** The scan of a folder with many small games, beside a bare loop that does the same. */
export function scanBench() {
  const library = mkdtempSync(join(tmpdir(), 'vantor-scan-bench-'))
  const scripts = {
    bare: fileURLToPath(new URL('bareScan.mjs', import.meta.url)),
    scan: join(root, 'build/program/workers/systemGamesScan.js'),
  }
  try {
    gamesMake(library)
    const runs = { bare: [], scan: [] }
    for (let round = 0; round < ROUNDS; round++)
      for (const [name, script] of Object.entries(scripts)) {
        const run = scanMeasure(script, library)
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
  } finally {
    rmSync(library, { recursive: true })
  }
}

if (process.argv[1] === fileURLToPath(import.meta.url)) scanRun(process.argv[2], process.argv[3])
