import { closeSync, fsyncSync, mkdirSync, openSync, writeFileSync } from 'node:fs'
import { dirname } from 'node:path'
import { pathBeside } from './folders/pathBeside'
import { pathRemoveSync, pathRenameSync } from './heldPaths'

/** The file is complete at every moment: the new content is written beside it and takes its place in one step. */
export function fileReplace(path: string, content: string | Uint8Array, mode?: number) {
  mkdirSync(dirname(path), { recursive: true })
  const temporaryPath = pathBeside(path, '.tmp')
  try {
    fileWrite(temporaryPath, content, mode)
    pathRenameSync(temporaryPath, path)
  } catch (error) {
    // An unfinished temporary file would only fill a full disk further.
    pathRemoveSync(temporaryPath, { recursive: true, force: true })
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
