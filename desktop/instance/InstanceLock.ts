// Only one program may run on a user-data folder. A file lock decides that, since the system releases it however the
// process ends. Through the socket beside it, a second start tells the running program to show its window.
import { createHash } from 'node:crypto'
import { accessSync, constants, mkdirSync, rmSync } from 'node:fs'
import { connect, createServer, type Server } from 'node:net'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import Database from 'libsql'

/** Longer than an ending program takes, which may still be sending the saves of the last game. */
const HAND_OVER_LIMIT_MS = 15_000
const ANSWER_LIMIT_MS = 3000
const RETRY_MS = 50
// The system cuts longer socket paths.
const SOCKET_PATH_LENGTH = 100

export class InstanceLock {
  private lock: Database.Database | null = null
  private server: Server | null = null
  private readonly folder: string

  constructor(
    userDataFolder: string,
    /** Returns whether it has shown a window. If not, the second start waits for the lock. */
    private readonly onSecondStart: () => boolean,
  ) {
    this.folder = resolve(userDataFolder)
  }

  /** False when another program has the folder; that one has then been told of this start. */
  async take(): Promise<boolean> {
    mkdirSync(this.folder, { recursive: true })
    accessSync(this.folder, constants.W_OK) // its error names the folder, unlike that of the database
    const path = this.socketPathGet()
    const startedAt = performance.now()
    while (true) {
      this.lock = fileLock(join(this.folder, 'instance.lock'))
      if (this.lock) break
      // A program that has the lock but does not listen is still starting, or about to end.
      if (performance.now() - startedAt >= HAND_OVER_LIMIT_MS || (await isReached(path))) return false
      await delay(RETRY_MS)
    }
    if (process.platform !== 'win32') rmSync(path, { force: true })
    const server = createServer((socket) => {
      socket.on('error', () => {}) // The second program has ended already.
      socket.end(this.onSecondStart() ? 'shown' : '')
    })
    this.server = server
    await new Promise<void>((listening, reject) => server.once('error', reject).listen(path, listening))
    server.unref()
    return true
  }

  /** Called when the program is about to end: a second start then waits for the lock instead of showing this window. */
  listeningStop() {
    this.server?.close()
    this.server = null
  }

  release() {
    this.listeningStop()
    this.lock?.close()
    this.lock = null
  }

  private socketPathGet(): string {
    const name = `vantor-${createHash('sha256').update(this.folder).digest('hex').slice(0, 16)}`
    if (process.platform === 'win32') return `\\\\.\\pipe\\${name}`
    const path = join(this.folder, 'instance.sock')
    return Buffer.byteLength(path) <= SOCKET_PATH_LENGTH ? path : join(tmpdir(), `${name}.sock`)
  }
}

function fileLock(path: string): Database.Database | null {
  const database = new Database(path)
  try {
    // A lock without a write: the program must start on a full disk, too.
    database.exec('PRAGMA journal_mode = MEMORY; BEGIN EXCLUSIVE')
    return database
  } catch (error) {
    database.close()
    if ((error as { code?: string }).code?.startsWith('SQLITE_BUSY')) return null
    throw error
  }
}

/** Whether the running program has shown its window. One that hangs counts as well: it keeps the lock. */
function isReached(path: string): Promise<boolean> {
  return new Promise((resolve) => {
    const socket = connect(path)
    const reachedTell = () => {
      resolve(true)
      socket.destroy()
    }
    socket.once('data', reachedTell).setTimeout(ANSWER_LIMIT_MS, reachedTell)
    socket.once('close', () => resolve(false)).on('error', () => {}) // `close` follows an error.
  })
}
