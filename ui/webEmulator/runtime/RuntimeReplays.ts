// Replays of the player's input. The core records and plays them; this class finds and writes their files.
import { delay } from './delay'
import type { FileContent } from './LaunchFile'
import type { RuntimeEmulator } from './RuntimeEmulator'
import { RuntimeFileSystem } from './RuntimeFileSystem'

const REPLAY_NAME = /\.replay\d*$/i
const MOVIE = [0x32, 0x56, 0x53, 0x42]
const PACKED_MOVIE = [...'#RZIPv'].map((sign) => sign.charCodeAt(0))
const PACKED_LENGTH_MIN = 8
const PUMP_MS = 50
const HALT_PUMPS_MAX = 20
const READS_MAX = 41
const READ_PAUSE_MS = 100

const startsWith = (bytes: Uint8Array, start: number[]) => start.every((byte, at) => bytes[at] === byte)

/** Save states can have a replay's file name, too. */
export const isReplayMovie = (bytes: Uint8Array): boolean =>
  startsWith(bytes, MOVIE) || (bytes.length >= PACKED_LENGTH_MIN && startsWith(bytes, PACKED_MOVIE))

export class RuntimeReplays {
  constructor(private readonly emulator: RuntimeEmulator) {}

  async recordingStart() {
    this.filesClear()
    this.emulator.sendCommand('RECORD_REPLAY', true)
    await this.commandsPump()
  }

  /** Resolves when the core has written the replay, or after a time without one. */
  async recordingHalt() {
    this.emulator.resume()
    this.emulator.sendCommand('HALT_REPLAY', true)
    for (let pump = 0; pump < HALT_PUMPS_MAX && !this.emulator.hasEnded; pump++) {
      await this.commandsPump()
      if (this.pathsGet().length) return
    }
  }

  /** Reads the replay and deletes it from the core's file system; null when there is none. */
  async recordingRead(): Promise<Blob | null> {
    const { fs } = this.emulator
    for (let read = 0; read < READS_MAX; read++) {
      if (read) await delay(READ_PAUSE_MS)
      for (const path of this.pathsGet()) {
        const bytes = fs.readBytes(path)
        if (!isReplayMovie(bytes)) continue
        fs.unlink(path)
        return new Blob([bytes], { type: 'application/octet-stream' })
      }
      if (this.emulator.hasEnded) break
    }
    return null
  }

  /** Writes a replay for `play`. Returns its path. */
  async write(replay: FileContent): Promise<string> {
    this.filesClear()
    const path = `${this.basePath}0`
    await this.emulator.fs.writeFile(path, replay)
    return path
  }
  play() {
    this.emulator.sendCommand('PLAY_REPLAY', true)
  }

  private get basePath(): string {
    return this.emulator.stateFilePath.replace(/\.state$/, '.replay')
  }

  /** Not all cores write a replay under the expected name, so all folders are searched. */
  private pathsGet(): string[] {
    const { fs } = this.emulator
    const found = fs
      .walkFiles(RuntimeFileSystem.rootDirectory, REPLAY_NAME)
      .flatMap(({ path }) => (path.split('/').at(-1)!.toLowerCase().includes('.state') ? [] : path))
    const expected = ['0', '', '.replay'].map((ending) => this.basePath + ending).filter((path) => fs.stat(path))
    return [...new Set([...found, ...expected])]
  }
  private filesClear() {
    for (const path of this.pathsGet()) this.emulator.fs.unlink(path)
  }

  /** A core runs a command only in its next frame, also while it is paused. */
  private async commandsPump() {
    for (let frame = 0; frame < 2; frame++) {
      this.emulator.sendCommand('FRAMEADVANCE')
      await delay(PUMP_MS)
    }
  }
}
