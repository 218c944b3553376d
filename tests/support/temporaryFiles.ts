import { existsSync, mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { dirname, join, relative, sep } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import { afterAll, test } from 'vitest'

const folders: string[] = []

/** Windows lets only administrators and developers make links. */
export const testWithLinks = test.skipIf(process.platform === 'win32')

/** For the name of a file that must not be taken for a pattern or a query. Windows has no such names. */
export const wildcards = process.platform === 'win32' ? '' : '*?'

/** An empty folder, which goes by itself once the tests of the file have run. */
export function folderTemporary(parent = tmpdir()): string {
  const folder = mkdtempSync(join(parent, 'vantor-'))
  folders.push(folder)
  return folder
}

afterAll(() => {
  for (const folder of folders) rmSync(folder, { recursive: true, force: true, maxRetries: 10 })
})

/** The browser's helpers write their last files a moment after the program has ended, even into a folder that is gone. */
export async function folderRemove(folder: string) {
  for (let tries = 0; tries < 20 && existsSync(folder); tries++) {
    await rm(folder, { recursive: true, force: true }).catch(() => {}) // Tried again as long as the folder is there.
    await delay(200)
  }
}

/** The way from the folder to the path, with "/" on every system. */
export const pathBelow = (folder: string, path: string) => relative(folder, path).replaceAll(sep, '/')

/** Writes a file, with the folders that lead to it, and answers its path. */
export function fileWrite(path: string, content: string | Buffer = '', mode?: number): string {
  mkdirSync(dirname(path), { recursive: true })
  writeFileSync(path, content, { mode })
  return path
}
