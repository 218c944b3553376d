// Runs in a process of its own, after the program has ended: puts the new program folder into the place of the old one
// and starts the new program. The old folder stays until the new program has started and removed it; when the new
// program ends before that, the old one comes back.
import { spawn } from 'node:child_process'
import { existsSync } from 'node:fs'
import { appendFile, rename, rm, writeFile } from 'node:fs/promises'
import { setTimeout as delay } from 'node:timers/promises'

export interface HandOverPlan {
  /** The program that must have ended first. */
  processId: number
  programFolder: string
  /** Holds the new program. All three folders lie side by side. */
  nextFolder: string
  previousFolder: string
  /** The new version. */
  version: string
  /** The command that starts the program. */
  restart: string[]
  logFile: string
  /** Keeps the version that could not start, so that it is not offered again. */
  failedVersionFile: string
}

const END_LIMIT_MS = 60_000
const START_LIMIT_MS = 120_000
const PAUSE_MS = 50
// On Windows, a virus scanner or a closing process may hold a folder for a while.
const MOVE_ATTEMPTS = 100

export async function updateHandOver(plan: HandOverPlan): Promise<void> {
  const { programFolder, nextFolder, previousFolder, version, restart } = plan
  try {
    await programEndAwait(plan.processId)
    await rm(previousFolder, { recursive: true, force: true })
    await folderReplace(programFolder, nextFolder, previousFolder)
    const exitCode = await exitBeforeStart(restart, previousFolder)
    if (exitCode === null) return
    await folderReplace(programFolder, previousFolder, nextFolder)
    // Without an error, the player may have closed it at once: he is asked again, and no other window opens now.
    if (exitCode === 0) return
    await writeFile(plan.failedVersionFile, version)
    await rm(nextFolder, { recursive: true, force: true })
    throw new Error(`Version ${version} ended with an error before it had started, and is not offered again`)
  } catch (error) {
    // A full disk must not keep the old program from coming back.
    await appendFile(plan.logFile, `${(error as Error).message}\n`).catch(() => {})
    if (existsSync(programFolder)) programSpawn(restart)
  }
}

async function programEndAwait(processId: number) {
  for (const endsAt = Date.now() + END_LIMIT_MS; isProcessRunning(processId); await delay(PAUSE_MS))
    if (Date.now() > endsAt) throw new Error('The program has not ended')
}

function isProcessRunning(processId: number): boolean {
  try {
    process.kill(processId, 0)
    return true
  } catch {
    return false
  }
}

/** Keeps the folder as `oldAs`, and puts it back when its successor cannot take its place. */
async function folderReplace(folder: string, successor: string, oldAs: string) {
  await folderMove(folder, oldAs)
  try {
    await folderMove(successor, folder)
  } catch (error) {
    await folderMove(oldAs, folder)
    throw error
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

/** The exit code of a program that ended before it removed the previous folder, or null when it did not. */
async function exitBeforeStart(restart: string[], previousFolder: string): Promise<number | null> {
  const program = programSpawn(restart)
  let exitCode = null as number | null
  program.once('error', () => {
    exitCode = 1
  })
  program.once('exit', (code) => {
    exitCode = code ?? 1 // a signal ended it
  })
  for (const endsAt = Date.now() + START_LIMIT_MS; Date.now() < endsAt; await delay(PAUSE_MS)) {
    if (!existsSync(previousFolder)) return null
    if (exitCode !== null) return exitCode
  }
  return null
}
