// The running game, noted on the disk until its saves have been sent. If Vantor ends before that, its next start watches the
// game again and sends them.
import { existsSync, readFileSync } from 'node:fs'
import type { LauncherDescriptor, UserFile } from '../../../common/records'
import { fileReplace } from '../../files/fileReplace'
import { pathRemoveSync } from '../../files/heldPaths'
import { loggerGet } from '../../system/LoggerApi'
import { processAlive } from './processAlive'
import { processStartedAtGet } from './processStartedAtGet'
import { processProgramWindows } from './windowsProcesses'

export interface PlayNote {
  pid: number
  /** Process ids are used again: the same id with another start time is another process. Empty where Windows hides it. */
  startedAt: string
  /** The name of the running program, which Windows always tells. */
  program?: string | null
  /** Null for an emulator without a game. */
  userFile: UserFile | null
  userEmulator: LauncherDescriptor
  /** The account of the player who has started it. Notes of versions before the first release have none. */
  player?: string | null
}

export type Played = Omit<PlayNote, 'pid' | 'startedAt' | 'program'>

export class UnfinishedPlay {
  /** The note on the disk is that of this one. Uploads of the game before it may still be under way. */
  private latest: Played | undefined

  constructor(private readonly path: string) {}

  async started(pid: number, played: Played) {
    this.latest = played
    let startedAt = await processStartedAtGet(pid)
    while (startedAt === undefined && processAlive(pid)) startedAt = await processStartedAtGet(pid)
    const program = await processProgramWindows(pid)
    const isHidden = process.platform === 'win32' && processAlive(pid)
    if (!(startedAt || isHidden) || this.latest !== played) return
    try {
      fileReplace(this.path, JSON.stringify({ pid, startedAt: startedAt ?? '', program, ...played } satisfies PlayNote))
    } catch (error) {
      loggerGet().warn(`The running game cannot be noted: ${(error as Error).message}`)
    }
  }

  /** The saves of this game have been sent. */
  finished(played: Played) {
    if (this.latest && this.latest !== played) return
    this.latest = undefined
    pathRemoveSync(this.path, { force: true })
  }

  noteGet(): PlayNote | null {
    if (!existsSync(this.path)) return null
    try {
      const note = JSON.parse(readFileSync(this.path, 'utf8')) as PlayNote
      return note.userEmulator ? note : null
    } catch (error) {
      loggerGet().warn(`The note of a running game cannot be read: ${(error as Error).message}`)
      return null
    }
  }
}

export async function isStillPlayed({ pid, startedAt, program }: PlayNote): Promise<boolean> {
  const now = startedAt ? await processStartedAtGet(pid) : undefined
  if (now || (now === null && process.platform !== 'win32')) return now === startedAt
  // Saves that are sent too early lack what the game still writes.
  return processAlive(pid) && (!program || [program, null].includes(await processProgramWindows(pid)))
}
