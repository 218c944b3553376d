// Runs in a process of its own, after the program has ended: puts the new program folder into the place of the old one
// and starts the new program. The old folder stays until the new program has started and removed it; when the new
// program ends before that, the old one comes back. The computer may be switched off meanwhile, and with it this process:
// a later start that fails and still finds the old folder therefore begins it again, with `isFailedStart`.
import { spawn } from 'node:child_process'
import { existsSync } from 'node:fs'
import { appendFile, writeFile } from 'node:fs/promises'
import { setTimeout as delay } from 'node:timers/promises'
import { pathRemove, pathRename } from '../files/heldPaths'

export interface HandOverPlan {
  /** The program that must have ended first. */
  processId: number
  programFolder: string
  /** Holds the new program. All three folders lie side by side. */
  nextFolder: string
  previousFolder: string
  /** The new version. */
  version: string
  /** It is installed already and could not start. */
  isFailedStart: boolean
  /** A program that ran longer before it ended without an error is taken for one that works. */
  startLimitMs: number
  /** The command that starts the program. */
  restart: string[]
  logFile: string
  /** Keeps the version that could not start, so that it is not offered again. */
  failedVersionFile: string
}

const END_LIMIT_MS = 60_000
/** The process that has installed the version may still run, and then takes it back within this time. */
const OTHER_PROCESS_MS = 2000
const PAUSE_MS = 50

export async function updateHandOver(plan: HandOverPlan): Promise<void> {
  const { programFolder, nextFolder, previousFolder, version, restart } = plan
  let canStart = true
  try {
    const exitCode = plan.isFailedStart ? await failedStartEnd(plan) : await newVersionRun(plan)
    if (exitCode === null) return
    canStart = false
    await folderReplace(programFolder, previousFolder, nextFolder)
    canStart = true
    // With exit code 0, the player may have closed the new version himself: it is offered again, and nothing opens now.
    if (exitCode === 0) return
    await writeFile(plan.failedVersionFile, version)
    await pathRemove(nextFolder, { recursive: true, force: true })
    throw new Error(`Version ${version} ended with an error before it had started, and is not offered again`)
  } catch (error) {
    // A full disk must not keep the old program from coming back.
    await appendFile(plan.logFile, `${(error as Error).message}\n`).catch(() => {})
    if (canStart && existsSync(programFolder)) programSpawn(restart)
  }
}

/** Installs the new version and starts it. Answers as `exitBeforeStart`. */
async function newVersionRun(plan: HandOverPlan): Promise<number | null> {
  const { processId, programFolder, nextFolder, previousFolder } = plan
  await programEndAwait(processId, END_LIMIT_MS)
  await pathRemove(previousFolder, { recursive: true, force: true })
  await folderReplace(programFolder, nextFolder, previousFolder)
  return exitBeforeStart(plan)
}

/** Waits until the player has closed the message about the failed start. */
async function failedStartEnd({ processId, nextFolder, previousFolder }: HandOverPlan): Promise<number | null> {
  await programEndAwait(processId, Number.POSITIVE_INFINITY)
  await delay(OTHER_PROCESS_MS)
  if (!existsSync(previousFolder)) return null
  await pathRemove(nextFolder, { recursive: true, force: true })
  return 1
}

async function programEndAwait(processId: number, limitMs: number) {
  for (const endsAt = Date.now() + limitMs; isProcessRunning(processId); await delay(PAUSE_MS))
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
  await pathRename(folder, oldAs)
  try {
    await pathRename(successor, folder)
  } catch (error) {
    await pathRename(oldAs, folder)
    throw error
  }
}

function programSpawn([command, ...values]: string[]) {
  const program = spawn(command, values, { detached: true, stdio: 'ignore' })
  program.unref()
  return program
}

/**
 * The exit code of a program that ended before it removed the previous folder, or null when it works. The message about a
 * failed start may stay on the screen for hours, so there is no limit to the wait.
 */
async function exitBeforeStart({ restart, previousFolder, startLimitMs }: HandOverPlan): Promise<number | null> {
  const program = programSpawn(restart)
  let exitCode = null as number | null
  program.once('error', () => {
    exitCode = 1
  })
  program.once('exit', (code) => {
    exitCode = code ?? 1 // a signal ended it
  })
  for (const limitAt = Date.now() + startLimitMs; existsSync(previousFolder); await delay(PAUSE_MS))
    if (exitCode !== null) return exitCode === 0 && Date.now() > limitAt ? null : exitCode
  return null
}
