// The battery memory of the running game, and what else it saves. Every few seconds it goes to the disk, where no crash
// reaches it, and every few minutes to the cloud.
import type { UserFile } from '../../../common/records'
import { toastError } from '../../kit/AppToasts'
import { ipcErrorMessage } from '../../state/loader/channelErrors'
import type { Corvane } from '../runtime/Corvane'
import { delay } from '../runtime/delay'
import { RuntimeFileSystem } from '../runtime/RuntimeFileSystem'

const LOOK_MS = 3000
const SEND_MS = 300_000
/** A core may need a frame or two to write. */
const WRITE_MS = 120
const SAVES_FOLDER = `${RuntimeFileSystem.userdataDirectory}/saves`

const areEqual = (a: Uint8Array, b: Uint8Array | undefined) =>
  a.length === b?.length && a.every((byte, at) => byte === b[at])
/** The memory of a cartridge that no game has written to. */
const isBlank = (bytes: Uint8Array) => bytes.every((byte) => byte === bytes[0]) && [0, 0xff].includes(bytes[0] ?? 0)

export class GameSaves {
  /** What lies on the disk, by its place in the core's file system. */
  private readonly kept = new Map<string, Uint8Array>()
  /** The disk's names of files that the core knows under another one. */
  private readonly diskNames = new Map<string, string>()
  private readonly timers: ReturnType<typeof setInterval>[] = []
  private last: Promise<unknown> = Promise.resolve()
  private isUnsent = false

  private constructor(
    private readonly userFile: UserFile,
    private readonly saves: Awaited<ReturnType<typeof ipc.apiEmulator.webSavesTake>>,
  ) {}

  /** Raises when the cloud does not tell what it has: a game that began without its save would replace it. */
  static async take(userFile: UserFile): Promise<GameSaves> {
    return new GameSaves(userFile, await ipc.apiEmulator.webSavesTake(userFile))
  }

  /** What the player should know. */
  get notice(): string | null {
    return this.saves.notice
  }

  /**
   * Before the core starts. It looks for its saves under the name of the game, and some cores under names of their own, so
   * the battery memory lies at each of these places.
   */
  place(corvane: Corvane) {
    const { romBaseName, sramFilePath } = corvane.getEmulator()
    const folder = sramFilePath.slice(0, sramFilePath.lastIndexOf('/'))
    const write = (name: string, bytes: Uint8Array, diskName: string) => {
      const path = `${folder}/${name}`
      corvane.getEmscriptenFS().mkdirTree(folder)
      corvane.getEmscriptenFS().writeFile(path, bytes, { encoding: 'binary' })
      this.kept.set(path, bytes)
      this.diskNames.set(path, diskName)
    }
    const { battery, others } = this.saves
    const [batteryName = '', ending = ''] = battery ? nameSplit(battery.fileName) : []
    for (const { fileName, bytes } of others) {
      const [name, otherEnding] = nameSplit(fileName)
      write(fileName, bytes, fileName)
      if (name === batteryName) write(romBaseName + otherEnding, bytes, fileName)
    }
    if (!battery) return
    const names = [battery.fileName, romBaseName + ending, ...(/\.sav$/i.test(ending) ? [`${romBaseName}.srm`] : [])]
    for (const name of new Set(names)) write(name, battery.bytes, battery.fileName)
  }

  watch(corvane: Corvane) {
    this.timers.push(
      // The message stands as long as the disk takes nothing.
      setInterval(() => void this.keep(corvane).catch((error) => toastError(ipcErrorMessage(error))), LOOK_MS),
      setInterval(() => void this.send(), SEND_MS),
    )
  }

  unwatch() {
    for (const timer of this.timers.splice(0)) clearInterval(timer)
  }

  /** Puts on the disk what the game has written. Raises when the disk does not take it. */
  keep(corvane: Corvane): Promise<void> {
    return this.inTurn(async () => {
      this.coreWrite(corvane)
      await delay(WRITE_MS)
      await this.changedKeep(this.filesRead(corvane))
    })
  }

  /** The same for a game that ends in this moment: what its core has written by now. */
  async keepAtOnce(corvane: Corvane): Promise<void> {
    this.coreWrite(corvane)
    const files = this.filesRead(corvane)
    await this.inTurn(() => this.changedKeep(files))
  }

  /** Answers what the player should know when the cloud has not taken it. */
  async send(): Promise<string | null> {
    await this.last
    if (!this.isUnsent && !this.saves.notice) return null
    this.isUnsent = false
    const notice = await ipc.apiEmulator.webSavesSend(this.userFile).catch((error) => {
      console.error('[WebSaves] The save could not be sent:', error)
      return `Your progress could not be sent. ${ipcErrorMessage(error)}`
    })
    this.isUnsent ||= notice !== null
    return notice
  }

  private inTurn<Answer>(run: () => Promise<Answer>): Promise<Answer> {
    const done = this.last.then(run)
    this.last = done.catch(() => {})
    return done
  }

  /** A core that has crashed writes nothing any more, but what it wrote before counts. */
  private coreWrite(corvane: Corvane) {
    try {
      const module = corvane.getEmscriptenModule()
      if (module._cmd_savefiles) module._cmd_savefiles()
      else corvane.sendCommand('SAVE_FILES')
    } catch (error) {
      console.error('[WebSaves] The core did not write its saves:', error)
    }
  }

  private filesRead(corvane: Corvane) {
    const { fs } = corvane.getEmulator()
    return fs.walkFiles(SAVES_FOLDER, /./).map(({ path }) => ({ path, bytes: fs.readBytes(path) }))
  }

  private async changedKeep(files: { path: string; bytes: Uint8Array }[]) {
    for (const { path, bytes } of files) {
      const before = this.kept.get(path)
      if (areEqual(bytes, before) || (!before && isBlank(bytes))) continue
      const fileName = this.diskNames.get(path) ?? path.slice(path.lastIndexOf('/') + 1)
      await ipc.apiEmulator.webSaveKeep(this.userFile, fileName, bytes)
      this.kept.set(path, bytes)
      this.isUnsent = true
    }
  }
}

const nameSplit = (fileName: string): [name: string, ending: string] => {
  const dot = fileName.lastIndexOf('.')
  return dot > 0 ? [fileName.slice(0, dot), fileName.slice(dot)] : [fileName, '']
}
