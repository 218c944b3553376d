import { closeSync, fsyncSync, mkdirSync, openSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { dirname } from 'node:path'

const RENAME_ATTEMPTS = 20
const RENAME_PAUSE_MS = 25

/** The file is complete at every moment: the new content is written beside it and takes its place in one step. */
export function fileReplace(path: string, content: string | Uint8Array, mode?: number) {
  mkdirSync(dirname(path), { recursive: true })
  const temporaryPath = `${path}.tmp`
  try {
    fileWrite(temporaryPath, content, mode)
    fileRename(temporaryPath, path)
  } catch (error) {
    // An unfinished temporary file would only fill a full disk further.
    rmSync(temporaryPath, { recursive: true, force: true })
    throw error
  }
}

function fileWrite(path: string, content: string | Uint8Array, mode?: number) {
  const file = openSync(path, 'w', mode)
  try {
    writeFileSync(file, content)
    fsyncSync(file)
  } finally {
    closeSync(file)
  }
}

function fileRename(from: string, to: string) {
  // On Windows, a virus scanner may hold either file for a moment.
  for (let attempt = 1; ; attempt++) {
    try {
      renameSync(from, to)
      return
    } catch (error) {
      if (process.platform !== 'win32' || attempt === RENAME_ATTEMPTS) throw error
      Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, RENAME_PAUSE_MS)
    }
  }
}
