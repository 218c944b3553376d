// Renames and deletes files and folders that another program may hold for a moment. On Windows, virus scanners and search
// indexes open each new file, and until they are through neither the file nor a folder around it can be moved or deleted.
import { accessSync, constants, type RmOptions, renameSync, rmSync } from 'node:fs'
import { rename, rm } from 'node:fs/promises'
import { setTimeout as delay } from 'node:timers/promises'

/** For synchronous work, the whole process stands still meanwhile. */
const LIMIT_MS = 5000
const PAUSE_MS = 25

export const pathRename = (from: string, to: string): Promise<void> => heldRetry(() => rename(from, to))

export const pathRenameSync = (from: string, to: string) => heldRetrySync(() => renameSync(from, to))

export const pathRemove = (path: string, options: RmOptions = {}): Promise<void> =>
  heldRetry(() => rm(path, options), options)

export const pathRemoveSync = (path: string, options: RmOptions = {}) =>
  heldRetrySync(() => rmSync(path, options), options)

export async function heldRetry(work: () => Promise<void>, options?: RmOptions): Promise<void> {
  for (const endsAt = performance.now() + LIMIT_MS; ; await delay(PAUSE_MS))
    try {
      return await work()
    } catch (error) {
      if (!isHeld(error, options) || performance.now() > endsAt) throw error
    }
}

function heldRetrySync(work: () => void, options?: RmOptions) {
  const pause = () => Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, PAUSE_MS)
  for (const endsAt = performance.now() + LIMIT_MS; ; pause())
    try {
      return work()
    } catch (error) {
      if (!isHeld(error, options) || performance.now() > endsAt) throw error
    }
}

/** Whether a refusal may pass. Elsewhere than on Windows, "busy" is what a disk or folder is mounted on, and stays so. */
export function isHeld(error: unknown, { recursive }: RmOptions = {}, platform = process.platform): boolean {
  const { code = '', dest } = error as NodeJS.ErrnoException & { dest?: string }
  // Another program writes into the folder just now, or Windows still lists a file that was deleted while it was open.
  if (code === 'ENOTEMPTY') return recursive === true
  // Windows also says "no permission" for what is merely open.
  return platform === 'win32' && ['EBUSY', 'EPERM', 'EACCES'].includes(code) && !(dest && isWriteProtected(dest))
}

/** Windows never replaces such a file. */
function isWriteProtected(path: string): boolean {
  try {
    accessSync(path, constants.W_OK)
    return false
  } catch (error) {
    return (error as NodeJS.ErrnoException).code !== 'ENOENT'
  }
}
