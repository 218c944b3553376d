// Transfers large files between the page and the core: as text through the request channel, 64 MB would block all other
// calls for seconds. The page uploads a file and names its path in the call that follows. Only the page knows the URL.
import { randomUUID } from 'node:crypto'
import { mkdir, readdir, rm, stat, writeFile } from 'node:fs/promises'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { join } from 'node:path'
import { finished } from 'node:stream/promises'
import { localStatesFolderOf } from '../api/AutoSaveFolder'
import { diskErrorMessage } from '../files/diskErrorMessage'
import { isPathBelow } from '../files/folders/pathInside'
import { pathRemove } from '../files/heldPaths'
import { loggerGet } from '../system/LoggerApi'
import { fileOpen, fileSend } from './fileSend'

const LEFT_OVER_MS = 3_600_000

export class PageFiles {
  readonly route = `/files/${randomUUID()}`
  /** On the same disk as the auto-saves, so that files can be moved there without a copy. */
  private readonly folder: string
  private readonly stateFolders: string[]

  constructor(userDataFolder: string) {
    this.folder = join(userDataFolder, 'page-files')
    this.stateFolders = [
      localStatesFolderOf(userDataFolder, 'auto-saves'),
      localStatesFolderOf(userDataFolder, 'undo-states'),
    ]
  }

  /** Returns whether the request was one for these files. */
  async answer(request: IncomingMessage, response: ServerResponse, pathname: string): Promise<boolean> {
    if (pathname === this.route && request.method === 'PUT') {
      const path = await this.store(request)
      response.writeHead(200, { 'Content-Type': 'text/plain; charset=utf-8' }).end(path)
      return true
    }
    if (!pathname.startsWith(`${this.route}/`)) return false
    const path = decodeURIComponent(pathname.slice(this.route.length + 1))
    const isState = this.stateFolders.some((folder) => isPathBelow(folder, path))
    const opened = isState ? await fileOpen(path) : null
    if (!opened) return false
    await fileSend(request, response, opened)
    return true
  }

  /** Stores an upload. An incomplete one is removed. */
  private async store(request: IncomingMessage): Promise<string> {
    const path = join(this.folder, randomUUID())
    try {
      await mkdir(this.folder, { recursive: true })
      void leftOversDelete(this.folder)
      await writeFile(path, request.iterator({ destroyOnReturn: false }), { flush: true })
      return path
    } catch (error) {
      // Answered before it has sent everything, the page would see a broken connection and not learn that the disk is full.
      if (!request.destroyed) await finished(request.resume())
      await pathRemove(path, { force: true })
      throw new Error(diskErrorMessage(error), { cause: error })
    }
  }
}

/** Deletes old uploads that no call has used. */
async function leftOversDelete(folder: string) {
  try {
    for (const name of await readdir(folder)) {
      const path = join(folder, name)
      const { mtimeMs } = await stat(path)
      if (Date.now() - mtimeMs > LEFT_OVER_MS) await rm(path, { force: true })
    }
  } catch (error) {
    loggerGet().warn(`Old files of the page were not deleted: ${(error as Error).message}`)
  }
}
