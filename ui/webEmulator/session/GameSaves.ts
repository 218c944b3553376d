// Saves of the running game, such as its battery memory. Changes are written to this computer's disk every few seconds,
// so that a crash costs little, and to the cloud every few minutes.
import pLimit from 'p-limit'
import type { WebSaveFile, WebSaves } from '../../../common/channel/emulator'
import type { UserFile } from '../../../common/records'
import { isBlankMemory, isClock } from '../../../common/saves/isBlankMemory'
import { toastError, toastSuccess } from '../../kit/AppToasts'
import { ipcErrorMessage } from '../../state/loader/channelErrors'
import type { Corvane } from '../runtime/Corvane'
import { delay } from '../runtime/delay'
import { RuntimeFileSystem } from '../runtime/RuntimeFileSystem'
import { areBytesEqual } from './areBytesEqual'

const LOOK_MS = 3000
const SEND_MS = 300_000
/** A core may need a frame or two to write its files. */
const WRITE_MS = 120
/** How long the player waits for a silent service before he is asked whether he leaves without his progress. */
const MEMORY_SEND_WAIT_MS = 8000
const SAVES_FOLDER = `${RuntimeFileSystem.userdataDirectory}/saves`

/** A file in the core's file system. */
interface CoreFile {
  path: string
  bytes: Uint8Array
}

export class GameSaves {
  /** The contents on the disk, by path in the core's file system. */
  private readonly kept = new Map<string, Uint8Array>()
  /** File names on the disk, for files that have another name in the core's file system. */
  private readonly diskNames = new Map<string, string>()
  private readonly timers: ReturnType<typeof setInterval>[] = []
  private readonly oneByOne = pLimit(1)
  private isUnsent = false
  /** The save that was last sent to the cloud from memory, because the disk was full. */
  private sentFromMemory: WebSaveFile[] = []
  private isForeign = false
  private hasCrashed = false
  /** What the core had written when it was last asked. */
  private filesBefore: CoreFile[] = []

  private constructor(
    private readonly userFile: UserFile,
    private readonly saves: WebSaves,
  ) {}

  /** Throws when the player is known to have a save, and it cannot be had now: the game would begin without it. */
  static async take(userFile: UserFile): Promise<GameSaves> {
    return new GameSaves(userFile, await ipc.apiEmulator.webSavesTake(userFile))
  }

  /**
   * Writes the saves into the core's file system before it starts. Cores look for the battery save under the game's
   * name or under names of their own, so it is written under each of them.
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

  /**
   * Whether the game runs with the battery memory of somebody else's state, such as a challenge's starting point. It is
   * not saved, or it would replace the player's own.
   */
  get isMemoryForeign(): boolean {
    return this.isForeign
  }

  /** Saves the player's own memory before another one is loaded. Returns null, or the reason for the player. */
  async memoryLeave(corvane: Corvane): Promise<string | null> {
    const loss = await this.secure(corvane)
    if (!loss) this.isForeign = true
    return loss
  }

  /** Resolves when the player's own memory, which is loaded again, counts. */
  memoryReturn(): Promise<void> {
    // A save that has begun still has the foreign memory.
    return this.oneByOne(async () => {
      this.isForeign = false
    })
  }

  /** Called in the moment of the crash. What the core has in its memory and files may be half written. */
  crashNote() {
    this.hasCrashed = true
  }

  watch(corvane: Corvane) {
    this.timers.push(
      // Shown again every few seconds, the message stays for as long as the disk is full.
      setInterval(() => void this.keep(corvane).catch((error) => toastError(ipcErrorMessage(error))), LOOK_MS),
      setInterval(() => void this.sendDuringPlay(corvane), SEND_MS),
    )
  }

  unwatch() {
    for (const timer of this.timers.splice(0)) clearInterval(timer)
  }

  /**
   * Writes changed saves to the disk, or to the cloud when the disk is full. Returns null when they are safe, else the
   * reason for the player.
   */
  secure(corvane: Corvane): Promise<string | null> {
    return this.oneByOne(() => this.filesWrite(corvane).then((files) => this.filesSecure(files), unreadableTell))
  }

  /** As `secure`, for a game that ends now: saves what its core has written so far. */
  async secureAtOnce(corvane: Corvane): Promise<string | null> {
    this.coreWrite(corvane)
    try {
      const files = this.filesRead(corvane)
      return await this.oneByOne(() => this.filesSecure(files))
    } catch (error) {
      return unreadableTell(error)
    }
  }

  /** Sends the saves on the disk to the cloud. The core process tells the player when that fails. */
  send(): Promise<void> {
    return this.diskSend(false)
  }

  private async sendDuringPlay(corvane: Corvane) {
    const loss = await this.secure(corvane)
    if (loss) toastError(loss)
    else if (this.isUnsent) await this.diskSend(true)
  }

  /** Not in turn with `keep`: however slow an upload is, the disk gets what the game saves meanwhile. */
  private async diskSend(isPlaying: boolean) {
    this.isUnsent = false
    await ipc.apiEmulator.webSavesSend(this.userFile, isPlaying).catch((error) => {
      this.isUnsent = true
      console.error('[WebSaves] The save could not be sent:', error)
      toastError(ipcErrorMessage(error))
    })
  }

  private keep(corvane: Corvane): Promise<void> {
    return this.oneByOne(async () => this.changedKeep(await this.filesWrite(corvane)))
  }

  private async filesWrite(corvane: Corvane): Promise<CoreFile[]> {
    this.coreWrite(corvane)
    await delay(WRITE_MS)
    return this.filesRead(corvane)
  }

  private coreWrite(corvane: Corvane) {
    if (this.hasCrashed) return
    try {
      corvane.sendCommand('SAVE_FILES')
    } catch (error) {
      console.error('[WebSaves] The core did not write its saves:', error)
    }
  }

  private filesRead(corvane: Corvane): CoreFile[] {
    if (this.isForeign) return []
    if (this.hasCrashed) return this.filesBefore
    const { fs } = corvane.getEmulator()
    this.filesBefore = fs.walkFiles(SAVES_FOLDER, /./).map(({ path }) => ({ path, bytes: fs.readBytes(path) }))
    return this.filesBefore
  }

  private changedOf(files: CoreFile[]): CoreFile[] {
    // Empty bytes mean that the core crashed. A game that clears its save still writes it whole.
    const filled = files.filter(({ path, bytes }) => bytes.length && (this.kept.has(path) || !isBlankMemory(bytes)))
    // Nor does the clock of a game that was only opened count.
    if (!this.kept.size && filled.every(({ path }) => isClock(path))) return []
    return filled.filter(({ path, bytes }) => !areBytesEqual(bytes, this.kept.get(path)))
  }

  /** Throws when the disk is full. */
  private async changedKeep(files: CoreFile[]) {
    for (const { path, bytes } of this.changedOf(files)) {
      await ipc.apiEmulator.webSaveKeep(this.userFile, this.diskNameOf(path), bytes)
      this.kept.set(path, bytes)
      this.isUnsent = true
      this.sentFromMemory = []
    }
  }

  private async filesSecure(files: CoreFile[]): Promise<string | null> {
    try {
      await this.changedKeep(files)
      return null
    } catch (error) {
      const whole = this.wholeSaveOf(files)
      if (areSame(whole, this.sentFromMemory)) return null
      const refusal = await Promise.race([
        ipc.apiEmulator.webSavesMemorySend(this.userFile, whole).catch(ipcErrorMessage),
        delay(MEMORY_SEND_WAIT_MS).then(() => 'The cloud does not answer.'),
      ])
      if (refusal) return `${ipcErrorMessage(error)} ${refusal}`
      this.sentFromMemory = whole
      toastSuccess('This computer cannot store your progress. It went to the cloud instead.')
      return null
    }
  }

  /**
   * All files of the save by their names on the disk. The core's file system has some under several names; the changed
   * one counts.
   */
  private wholeSaveOf(files: CoreFile[]): WebSaveFile[] {
    const changed = this.changedOf(files)
    const unchanged = files.filter((file) => file.bytes.length && !changed.includes(file) && this.kept.has(file.path))
    const byName = new Map([...unchanged, ...changed].map(({ path, bytes }) => [this.diskNameOf(path), bytes]))
    return [...byName].map(([fileName, bytes]) => ({ fileName, bytes }))
  }

  private diskNameOf(path: string): string {
    return this.diskNames.get(path) ?? path.slice(path.lastIndexOf('/') + 1)
  }
}

/** A core that has crashed badly no longer shows its files. */
function unreadableTell(error: unknown): string {
  console.error('[WebSaves] The saves of the game cannot be read:', error)
  return "The game's progress cannot be read any more."
}

const areSame = (one: WebSaveFile[], other: WebSaveFile[]) =>
  one.length === other.length &&
  one.every(({ fileName, bytes }, at) => fileName === other[at]!.fileName && areBytesEqual(bytes, other[at]!.bytes))

const nameSplit = (fileName: string): [name: string, ending: string] => {
  const dot = fileName.lastIndexOf('.')
  return dot > 0 ? [fileName.slice(0, dot), fileName.slice(dot)] : [fileName, '']
}
