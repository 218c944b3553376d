/*
 * Serves a made-up package from a local server and times its install by the program's worker
 * against bareInstall.mjs, once for a zip and once for a 7z. Both scripts get the same job and the
 * same target folder, which is emptied after each run, so they take turns and never find files of
 * the other. A run counts only if it reports success and leaves the expected number of files.
 */
import { execFileSync } from 'node:child_process'
import { randomBytes } from 'node:crypto'
import {
  chmodSync,
  createReadStream,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  rmSync,
  statSync,
  writeFileSync,
} from 'node:fs'
import { createServer } from 'node:http'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { path7za } from '7zip-bin'
import { root } from '../prepare.mjs'
import { jobMeasure } from './jobMeasure.mjs'
import { median } from './median.mjs'

const ROUNDS = 5
const FILES = 300
const FILE_BYTES = 2_000_000
/** Programs can be packed to about half of their size. */
const RANDOM_BYTES = 1_000_000

/** An emulator's package of 300 MB, with many files. */
function packageCreate(folder, name) {
  const source = join(folder, 'source')
  mkdirSync(source)
  for (let file = 0; file < FILES; file++) {
    // The first half is then overwritten with random bytes, which do not shrink, while the
    // repeated text packs to almost nothing: 2 MB become about 1 MB.
    const bytes = Buffer.alloc(FILE_BYTES, 'all the same ')
    randomBytes(RANDOM_BYTES).copy(bytes)
    // File 0 gets the name that the job gives as exe, the others are 1.bin to 299.bin.
    writeFileSync(join(source, file ? `${file}.bin` : 'emulator'), bytes)
  }
  const path = join(folder, name)
  // 7-Zip can only be started if its file has the right to be executed.
  chmodSync(path7za, 0o755)
  // The ending of the path decides between zip and 7z. With `/.` the files lie at the top of the
  // package and not in a folder `source`, which the count after the install relies on.
  execFileSync(path7za, ['a', '-mx1', path, `${source}/.`])
  rmSync(source, { recursive: true })
  return path
}

/** The install of an emulator beside a bare download and unpacking. */
export async function installBench() {
  const folder = mkdtempSync(join(tmpdir(), 'install-'))
  const scripts = {
    bare: fileURLToPath(new URL('bareInstall.mjs', import.meta.url)),
    install: join(root, 'build/program/workers/emulatorInstall.js'),
  }
  const server = createServer((request, answer) => {
    const path = join(folder, request.url)
    answer.setHeader('Content-Length', statSync(path).size)
    createReadStream(path).pipe(answer)
  })
  await new Promise((resolve) => server.listen(0, '127.0.0.1', resolve))
  for (const name of ['emulator.zip', 'emulator.7z']) {
    const package_ = packageCreate(folder, name)
    const times = { bare: [], install: [] }
    for (let round = 0; round < ROUNDS; round++)
      for (const [kind, script] of Object.entries(scripts)) {
        const pathBase = join(folder, 'emulators/emulator/1')
        const packageFileUrl = `http://127.0.0.1:${server.address().port}/${name}`
        const emulator = { title: 'Emulator', exe: 'emulator', packageFileUrl }
        const { result, milliseconds } = await jobMeasure(script, { emulator, pathBase, pathData: pathBase })
        // Counts the entries at the top of the folder, so a package left behind there would fail
        // the run as well, with 301 instead of 300.
        if (!result.success || readdirSync(pathBase).length !== FILES) throw new Error(`Not installed: ${result.error}`)
        times[kind].push(milliseconds)
        rmSync(pathBase, { recursive: true })
      }
    const [bare, install] = [median(times.bare), median(times.install)]
    console.log(
      `Install of ${(FILES * RANDOM_BYTES) / 1e6} MB in a ${name.split('.').at(-1)}: ${(install / 1000).toFixed(1)} s, ${(install / bare).toFixed(2)} × a bare download and unpacking (${(bare / 1000).toFixed(1)} s)`,
    )
    rmSync(package_)
  }
  server.close()
}
