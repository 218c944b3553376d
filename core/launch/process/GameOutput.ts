// What a game writes to its error output. It goes to a file: a pipe to this program would break when the program ends,
// and some emulators then end without saving.
import { closeSync, fstatSync, mkdirSync, openSync, readSync } from 'node:fs'
import { join } from 'node:path'
import { loggerGet } from '../../system/LoggerApi'

const PIECE_LENGTH = 64 * 1024
const MESSAGE_LENGTH_MAX = 300

export class GameOutput {
  private readonly path: string
  private readonly buffer = Buffer.alloc(PIECE_LENGTH)
  private position = 0

  constructor(
    userDataFolder: string,
    private readonly name: string,
  ) {
    const folder = join(userDataFolder, 'logs')
    mkdirSync(folder, { recursive: true })
    this.path = join(folder, 'game-output.log')
  }

  /** Runs `start` with the file to write to, which begins empty. */
  use<Result>(start: (file: number) => Result): Result {
    const file = openSync(this.path, 'w')
    try {
      return start(file)
    } finally {
      closeSync(file)
    }
  }

  /** The last line that is not marked as information: the likeliest reason for a failure. Null when there is none. */
  lastMessageGet(): string | null {
    const file = openSync(this.path, 'r')
    try {
      const start = Math.max(0, fstatSync(file).size - PIECE_LENGTH)
      const length = readSync(file, this.buffer, 0, PIECE_LENGTH, start)
      const lines = this.buffer.toString('utf8', 0, length).split('\n')
      const line = lines.findLast((line) => line.trim() && !/^\[?\w* ?(info|debug)\b/i.test(line))
      return line
        ? line
            .replace(/^\W*(fatal )?error(\(s\))?[\]:\s-]+/i, '')
            .trim()
            .slice(0, MESSAGE_LENGTH_MAX)
        : null
    } finally {
      closeSync(file)
    }
  }

  /** Copies new error lines and on-screen messages of the emulator into Vantor's log. */
  errorsLog() {
    const file = openSync(this.path, 'r')
    try {
      for (;;) {
        const length = readSync(file, this.buffer, 0, PIECE_LENGTH, this.position)
        if (!length) return
        this.position += length
        for (const line of this.buffer.toString('utf8', 0, length).split('\n')) {
          const text = line.replace(/[\r\t,]/g, '').trim()
          if (text.startsWith('[ERROR]') || text.includes('SET_MESSAGE')) loggerGet().error(`${this.name}: ${text}`)
        }
      }
    } finally {
      closeSync(file)
    }
  }
}
