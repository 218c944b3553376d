// Keeps the saves of games that run in the window. The page hands over each changed file, which is written to the disk
// at once: a crash or a refusing service costs no more than the last seconds. The cloud gets them like the saves of
// other emulators.
import { readFile } from 'node:fs/promises'
import { extname, join } from 'node:path'
import pLimit from 'p-limit'
import type { WebSaveFile, WebSaves } from '../../../common/channel/emulator'
import type { Id, UserFile } from '../../../common/records'
import { START_READ_LIMIT_MS } from '../../api/BaseApi'
import { DISK_FULL, isDiskFull } from '../../files/diskErrorMessage'
import { fileReplace } from '../../files/fileReplace'
import { pathInside } from '../../files/folders/pathInside'
import { JsonFile } from '../../files/JsonFile'
import { loggerGet } from '../../system/LoggerApi'
import type { LauncherServices } from '../launchers/LauncherBase'
import { gameSavePlace } from '../saves/gameSavePlace'
import type { SavePlace } from '../saves/SavePlace'
import { BATTERY_EXTENSIONS } from '../saves/saveFiles'
import { filesBelow, isSaveOf, romNameOf } from '../saves/saveSet'

const NOT_SENT = {
  OTHER_COMPUTER: 'You have played this game on another computer since, and the cloud keeps that save.',
  UNSENT: 'The cloud cannot take it either.',
}

export class WebSavesKeeper {
  /** One save after another is sent: two at once would send the same one twice. */
  private readonly sendOneByOne = pLimit(1)
  /** A game that starts does not wait for a silent upload of another one. */
  private readonly takeOneByOne = pLimit(1)
  /** Games whose saves have changed since they were last sent, also in an earlier run of the program. */
  private readonly unsent: JsonFile<Record<Id, UserFile>>
  /** The cloud saves that were sent from memory on a full disk, by game file. The save on the disk is older. */
  private readonly memorySaveIds = new Map<Id, Id>()

  constructor(private readonly services: LauncherServices) {
    this.unsent = new JsonFile(join(services.userDataFolder, 'unsent-web-saves.json'), () => ({}))
  }

  take(userFile: UserFile): Promise<WebSaves> {
    const { apiBase, saves } = this.services
    const run = async () => {
      const place = this.placeOf(userFile)
      await saves.beforePlay(place, { isSaveNeeded: true })
      this.memorySaveIds.delete(userFile.id)
      const files = await this.filesRead(place)
      const battery = batteryOf(files, romNameOf(userFile))
      const others = files.filter((file) => file !== battery)
      return { battery, others }
    }
    return this.takeOneByOne(() => apiBase.readsLimit(run, START_READ_LIMIT_MS))
  }

  /** Throws an error whose text the player can read. */
  async keep(userFile: UserFile, fileName: string, bytes: Uint8Array) {
    const folder = this.folderOf(userFile)
    // Before the save, since the program may be killed between them.
    this.unsentNote(userFile)
    try {
      const path = pathInside(folder, await diskNameOf(folder, userFile, fileName))
      if (!path) throw new Error(`A save cannot be called ${fileName}`)
      fileReplace(path, bytes)
    } catch (error) {
      loggerGet().error(`[WebSaves] ${fileName} was not written: ${(error as Error).message}`)
      const reason = isDiskFull(error) ? DISK_FULL : `The folder ${folder} cannot be written.`
      throw new Error(`Your progress cannot be saved on this computer. ${reason}`, { cause: error })
    }
    const memorySaveId = this.memorySaveIds.get(userFile.id)
    if (!memorySaveId) return
    this.memorySaveIds.delete(userFile.id)
    this.services.saves.memorySaveFollowed(this.placeOf(userFile), memorySaveId)
  }

  send(userFile: UserFile, isPlaying: boolean): Promise<void> {
    return this.inTurn(async () => {
      const { saves } = this.services
      const place = this.placeOf(userFile)
      const noted = this.unsent.value[userFile.id]
      await (isPlaying ? saves.duringPlay(place) : saves.afterPlay(place))
      // The game may have saved again meanwhile.
      if (noted && this.unsent.value[userFile.id] === noted) this.sentNote(userFile)
    })
  }

  /** Returns null when the cloud has the files, else why it has not, for the player to read. */
  memorySend(userFile: UserFile, files: WebSaveFile[]): Promise<string | null> {
    return this.inTurn(async () => {
      const folder = this.folderOf(userFile)
      const named = files.map(async (file) => ({
        ...file,
        fileName: await diskNameOf(folder, userFile, file.fileName),
      }))
      const followed = this.memorySaveIds.get(userFile.id)
      const result = await this.services.saves.memorySend(this.placeOf(userFile), await Promise.all(named), followed)
      if (result.id === undefined) return NOT_SENT[result.failure]
      this.memorySaveIds.set(userFile.id, result.id)
      return null
    })
  }

  /** Sends the saves that the page had no time to send, or that a crash has left. */
  async restSend() {
    for (const userFile of Object.values(this.unsent.value))
      await this.send(userFile, false).catch((error: Error) => {
        loggerGet().warn(`[WebSaves] ${userFile.path} is not sent yet: ${error.message}`)
      })
    await this.sendOneByOne(() => undefined)
  }

  private unsentNote(userFile: UserFile) {
    const { value } = this.unsent
    const isNoted = userFile.id in value
    value[userFile.id] = { ...userFile }
    if (!isNoted) this.unsentStore(value)
  }

  private sentNote({ id }: UserFile) {
    const { [id]: _, ...others } = this.unsent.value
    this.unsentStore(others)
  }

  /** On a full disk the list counts until the program ends. */
  private unsentStore(unsent: Record<Id, UserFile>) {
    try {
      this.unsent.set(unsent)
    } catch (error) {
      loggerGet().warn(`[WebSaves] The list of unsent saves cannot be written: ${(error as Error).message}`)
    }
  }

  private async filesRead(place: SavePlace): Promise<WebSaveFile[]> {
    const { folder, names } = await this.services.saves.find(place)
    return Promise.all(names.map(async (fileName) => ({ fileName, bytes: await readFile(join(folder, fileName)) })))
  }

  private inTurn<Answer>(run: () => Promise<Answer>): Promise<Answer> {
    // The player waits for these requests when the program ends, so they get a time limit.
    return this.sendOneByOne(() => this.services.apiBase.readsLimit(run))
  }

  private folderOf({ id }: UserFile): string {
    const folder = pathInside(join(this.services.userDataFolder, 'web-saves'), id)
    if (!folder) throw new Error('The game file is not known')
    return folder
  }

  private placeOf(userFile: UserFile): SavePlace {
    return gameSavePlace(userFile, this.folderOf(userFile), { type: 'WINDOW', gameName: romNameOf(userFile) })
  }
}

/**
 * The name of a save on the disk. RetroArch finds a save only under the name of the game's file, but the core names it
 * after the playlist of a disc set, or as the file is called on another computer.
 */
async function diskNameOf(folder: string, userFile: UserFile, fileName: string): Promise<string> {
  if (!/\.srm$/i.test(fileName)) return fileName
  // A folder that cannot be read must not keep the save from the cloud.
  const names = await filesBelow(folder).catch((): string[] => [])
  const known = names.find((name) => /\.srm$/i.test(name))
  return known ?? `${romNameOf(userFile)}.srm`
}

/** The battery save, known by its extension. Of several, the one that is named after the game. */
function batteryOf(files: WebSaveFile[], romName: string): WebSaveFile | null {
  const batteries = files.filter(({ fileName }) => BATTERY_EXTENSIONS.includes(extname(fileName).toLowerCase()))
  return batteries.find(({ fileName }) => isSaveOf(fileName, romName, [])) ?? batteries[0] ?? null
}
