import { closeSync, fsyncSync, mkdirSync, openSync, renameSync, writeFileSync } from 'node:fs'
import { dirname } from 'node:path'

const RENAME_ATTEMPTS = 20
const RENAME_PAUSE_MS = 25

/** The file is complete at every moment: the new content is written beside it and takes its place in one step. */
export function fileReplace(path: string, content: string | Uint8Array, mode?: number) {
  mkdirSync(dirname(path), { recursive: true })
  const temporaryPath = `${path}.tmp`
  const file = openSync(temporaryPath, 'w', mode)
  try {
    writeFileSync(file, content)
    fsyncSync(file)
  } finally {
    closeSync(file)
  }
  // On Windows, a virus scanner may hold either file for a moment.
  for (let attempt = 1; ; attempt++) {
    try {
      renameSync(temporaryPath, path)
      return
    } catch (error) {
      if (process.platform !== 'win32' || attempt === RENAME_ATTEMPTS) throw error
      Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, RENAME_PAUSE_MS)
    }
  }
}
