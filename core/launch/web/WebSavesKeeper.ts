// Keeps the saves of games that run in the window. The page hands over each changed file, which is written to the disk
// at once: a crash or a refusing service costs no more than the last seconds. The cloud gets them like the saves of
// other emulators.
import { readFile } from 'node:fs/promises'
import { extname, join } from 'node:path'
import pLimit from 'p-limit'
import type { WebSaveFile, WebSaves } from '../../../common/channel/emulator'
import type { UserFile } from '../../../common/records'
import { START_READ_LIMIT_MS } from '../../api/BaseApi'
import { DISK_FULL, isDiskFull } from '../../files/diskErrorMessage'
import { fileReplace } from '../../files/fileReplace'
import { pathInside } from '../../files/folders/pathInside'
import { storableNameOf } from '../../files/folders/storableName'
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
  private readonly takeOneByOne = pLimit(1)

  constructor(private readonly services: LauncherServices) {}

  take(userFile: UserFile): Promise<WebSaves> {
    const { apiBase, saves } = this.services
    const run = async () => {
      const place = this.placeOf(userFile)
      await saves.beforePlay(place, { isSaveNeeded: true })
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
    this.services.saves.openNote(this.placeOf(userFile))
    try {
      const path = pathInside(folder, storableNameOf(await diskNameOf(folder, userFile, fileName)))
      if (!path) throw new Error(`A save cannot be called ${fileName}`)
      fileReplace(path, bytes)
    } catch (error) {
      loggerGet().error(`[WebSaves] ${fileName} was not written: ${(error as Error).message}`)
      const reason = isDiskFull(error) ? DISK_FULL : `The folder ${folder} cannot be written.`
      throw new Error(`Your progress cannot be saved on this computer. ${reason}`, { cause: error })
    }
  }

  send(userFile: UserFile, isPlaying: boolean): Promise<void> {
    const { apiBase, saves } = this.services
    const place = this.placeOf(userFile)
    // The player waits for these requests when the program ends, so they get a time limit.
    return apiBase.readsLimit(() => (isPlaying ? saves.duringPlay(place) : saves.afterPlay(place)))
  }

  /** Returns null when the cloud has the files, else why it has not, for the player to read. */
  async memorySend(userFile: UserFile, files: WebSaveFile[]): Promise<string | null> {
    const { apiBase, saves } = this.services
    const folder = this.folderOf(userFile)
    const named = files.map(async (file) => ({ ...file, fileName: await diskNameOf(folder, userFile, file.fileName) }))
    const memoryFiles = await Promise.all(named)
    const result = await apiBase.readsLimit(() => saves.memorySend(this.placeOf(userFile), memoryFiles))
    return result === 'SENT' ? null : NOT_SENT[result]
  }

  /** Sends the saves that the page had no time to send, or that a crash has left. */
  restSend(): Promise<void> {
    return this.services.apiBase.readsLimit(() => this.services.saves.openSend())
  }

  private async filesRead(place: SavePlace): Promise<WebSaveFile[]> {
    const { folder, names } = await this.services.saves.find(place)
    return Promise.all(names.map(async (fileName) => ({ fileName, bytes: await readFile(join(folder, fileName)) })))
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
