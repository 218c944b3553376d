// Ends all processes and deletes all files of the bench when it ends, also after Ctrl+C.
import { spawn } from 'node:child_process'
import { existsSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

const children = new Set()

/** A child that does not outlive the bench. */
export function childStart(command, values, options) {
  const child = spawn(command, values, options)
  children.add(child)
  child.once('exit', () => children.delete(child))
  return child
}

/** From here on, all temporary files are made in a folder of the bench's own, also those of its children. */
export function cleanUpPrepare() {
  const folder = mkdtempSync(join(tmpdir(), 'vantor-bench-'))
  for (const name of ['TMPDIR', 'TEMP', 'TMP']) process.env[name] = folder
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.once(signal, () => process.exit(1))
  process.once('exit', () => {
    for (const child of children) child.kill()
    folderRemove(folder)
  })
}

// A browser's helpers write their last files a moment after it has ended, even into a folder that is gone.
function folderRemove(folder) {
  const clock = new Int32Array(new SharedArrayBuffer(4))
  const endsAt = Date.now() + 5000
  while (existsSync(folder) && Date.now() < endsAt) {
    try {
      rmSync(folder, { recursive: true, force: true })
    } catch {} // Tried again as long as the folder is there.
    Atomics.wait(clock, 0, 0, 100)
  }
  if (existsSync(folder)) console.error(`${folder} could not be removed`)
}
