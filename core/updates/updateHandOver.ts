// Runs in a process of its own, after the program has ended: puts the new program folder into the place of the old one
// and starts the new program when the player waits for it. The old folder stays until the new program has started and
// removed it; when the new program fails before that, the old one comes back.
import { spawn } from 'node:child_process'
import { existsSync } from 'node:fs'
import { appendFile, rename, rm } from 'node:fs/promises'
import { setTimeout as delay } from 'node:timers/promises'

export interface HandOverPlan {
  /** The program that must have ended first. */
  processId: number
  programFolder: string
  /** Holds the new program. All three folders lie side by side. */
  nextFolder: string
  previousFolder: string
  /** The command that starts the program, or none when it shall not start again. */
  restart: string[] | null
  logFile: string
}

const END_LIMIT_MS = 60_000
const START_LIMIT_MS = 120_000
const PAUSE_MS = 50
// On Windows, a virus scanner or a closing process may hold a folder for a while.
const MOVE_ATTEMPTS = 100

export async function updateHandOver(plan: HandOverPlan): Promise<void> {
  const { programFolder, nextFolder, previousFolder, restart } = plan
  try {
    await programEndAwait(plan.processId)
    await rm(previousFolder, { recursive: true, force: true })
    await folderMove(programFolder, previousFolder)
    try {
      await folderMove(nextFolder, programFolder)
    } catch (error) {
      await folderMove(previousFolder, programFolder)
      throw error
    }
    if (!restart || (await programStarts(restart, previousFolder))) return
    await folderMove(programFolder, nextFolder)
    await folderMove(previousFolder, programFolder)
    await rm(nextFolder, { recursive: true, force: true })
    throw new Error('The new version ended with an error before it had started')
  } catch (error) {
    // A full disk must not keep the old program from coming back.
    await appendFile(plan.logFile, `${(error as Error).message}\n`).catch(() => {})
    if (restart && existsSync(programFolder)) programSpawn(restart)
  }
}

async function programEndAwait(processId: number) {
  for (const endsAt = Date.now() + END_LIMIT_MS; processRuns(processId); await delay(PAUSE_MS))
    if (Date.now() > endsAt) throw new Error('The program has not ended')
}

function processRuns(processId: number): boolean {
  try {
    process.kill(processId, 0)
    return true
  } catch {
    return false
  }
}

async function folderMove(from: string, to: string) {
  for (let attempt = 1; ; attempt++) {
    try {
      return await rename(from, to)
    } catch (error) {
      if (process.platform !== 'win32' || attempt === MOVE_ATTEMPTS) throw error
      await delay(PAUSE_MS)
    }
  }
}

function programSpawn([command, ...values]: string[]) {
  const program = spawn(command, values, { detached: true, stdio: 'ignore' })
  program.unref()
  return program
}

/** False when the program ended with an error before it removed the previous folder. */
async function programStarts(restart: string[], previousFolder: string): Promise<boolean> {
  const program = programSpawn(restart)
  let hasFailed = false
  program.once('error', () => {
    hasFailed = true
  })
  program.once('exit', (code) => {
    hasFailed = code !== 0
  })
  for (const endsAt = Date.now() + START_LIMIT_MS; Date.now() < endsAt; await delay(PAUSE_MS)) {
    if (!existsSync(previousFolder)) return true
    if (hasFailed) return false
  }
  return true
}
