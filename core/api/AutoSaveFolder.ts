// Save states of one game file on this computer's disk: the automatic ones, and those that undo the loading of a state.
// Only the newest ones are kept. A state gets its final name when it is written whole, so that the list never shows half
// of one.
import { existsSync, mkdirSync, readdirSync, readFileSync, rmdirSync } from 'node:fs'
import { join } from 'node:path'
import type { AutoSaveEntry } from '../../common/channel/saves'
import { pathRemoveSync, pathRenameSync } from '../files/heldPaths'
import { loggerGet } from '../system/LoggerApi'

export const localStateKinds = ['auto-saves', 'undo-states'] as const
export type LocalStateKind = (typeof localStateKinds)[number]

/** Not the system's folder for temporary files: a restart after a power cut would clear it. */
export const localStatesFolderOf = (userDataFolder: string, kind: LocalStateKind) => join(userDataFolder, kind)

const STATE_ENDING = '-state.bin'

export class AutoSaveFolder {
  constructor(private readonly path: string) {}

  /** Newest first. */
  list(): AutoSaveEntry[] {
    return this.timestamps().map((timestamp) => this.entryOf(timestamp))
  }

  /** Takes over the files. Without a limit no older save is deleted. */
  add(statePath: string, thumbPath: string | null, maxStates?: number | null): AutoSaveEntry {
    // A clock that was set back must not make the newest state look like the oldest.
    const timestamp = Math.max(Date.now(), (this.timestamps()[0] ?? 0) + 1)
    mkdirSync(this.path, { recursive: true })
    if (thumbPath) pathRenameSync(thumbPath, this.thumbPathOf(timestamp))
    pathRenameSync(statePath, this.statePathOf(timestamp))
    const keptCount = Math.max(Number(maxStates) || Number.POSITIVE_INFINITY, 1)
    for (const old of this.timestamps().slice(keptCount)) this.filesDelete(old, 'Failed to delete old auto-save')
    return this.entryOf(timestamp)
  }

  deleteAfter(timestamp: number) {
    for (const later of this.timestamps().filter((value) => value > timestamp))
      this.filesDelete(later, 'Failed to delete auto-save after timestamp')
  }

  /** Deletes all states, or only those up to a time: the same game may be running again and save new ones. */
  clear(untilTimestamp = Number.POSITIVE_INFINITY) {
    const isLater = (name: string) => Number.parseInt(name, 10) > untilTimestamp
    for (const name of this.fileNames().filter((name) => !isLater(name)))
      logged('Failed to delete auto-save file', () => pathRemoveSync(join(this.path, name), { force: true }))
    if (existsSync(this.path) && !this.fileNames().length)
      logged('Failed to remove auto-saves dir', () => rmdirSync(this.path))
  }

  private timestamps(): number[] {
    return this.fileNames()
      .filter((name) => /^\d+-state\.bin$/.test(name))
      .map((name) => Number(name.slice(0, -STATE_ENDING.length)))
      .sort((first, second) => second - first)
  }

  private fileNames(): string[] {
    return existsSync(this.path) ? readdirSync(this.path) : []
  }

  private entryOf(timestamp: number): AutoSaveEntry {
    const thumbPath = this.thumbPathOf(timestamp)
    const hasThumb = existsSync(thumbPath)
    return {
      timestamp,
      statePath: this.statePathOf(timestamp),
      thumbPath: hasThumb ? thumbPath : null,
      thumbBase64: hasThumb ? readFileSync(thumbPath, 'base64') : null,
      createdAt: new Date(timestamp).toISOString(),
    }
  }

  private filesDelete(timestamp: number, complaint: string) {
    for (const path of [this.statePathOf(timestamp), this.thumbPathOf(timestamp)])
      logged(complaint, () => pathRemoveSync(path, { force: true }))
  }

  private statePathOf(timestamp: number): string {
    return join(this.path, `${timestamp}${STATE_ENDING}`)
  }

  private thumbPathOf(timestamp: number): string {
    return join(this.path, `${timestamp}-thumb.png`)
  }
}

function logged(complaint: string, work: () => void) {
  try {
    work()
  } catch (error) {
    loggerGet().warn(`${complaint}: ${error}`)
  }
}
