// The saves of games in the in-app emulator. The page hands over what a game has written, and it lies on the disk at once:
// neither a crash nor a refusing service costs more than the last seconds. With the cloud they are exchanged like those of
// the other emulators.
import { readFile } from 'node:fs/promises'
import { extname, join } from 'node:path'
import type { WebSaveFile, WebSaves } from '../../../common/channel/emulator'
import type { UserFile } from '../../../common/records'
import { fileReplace } from '../../files/fileReplace'
import { pathInside } from '../../files/folders/pathInside'
import { loggerGet } from '../../system/LoggerApi'
import type { LauncherServices } from '../launchers/LauncherBase'
import { gameSavePlace } from '../saves/gameSavePlace'
import type { SavePlace } from '../saves/SavePlace'
import { BATTERY_EXTENSIONS } from '../saves/saveFiles'
import { filesBelow, isSaveOf, romNameOf } from '../saves/saveSet'

const NOT_SENT = 'Your progress could not be sent yet. It is safe on this computer.'

export class WebSavesKeeper {
  /** One exchange after another: two at a time would send the same save twice. */
  private last: Promise<unknown> = Promise.resolve()
  /** Games that have written since their save was last sent. */
  private readonly changed = new Map<string, UserFile>()

  constructor(private readonly services: LauncherServices) {}

  take(userFile: UserFile): Promise<WebSaves> {
    return this.inTurn(async () => {
      const place = this.placeOf(userFile)
      const { saves } = this.services
      await saves.beforePlay(place, { isCloudNeeded: true })
      this.changed.delete(userFile.id)
      const { folder, names } = await saves.find(place)
      const read = async (fileName: string) => ({ fileName, bytes: await readFile(join(folder, fileName)) })
      const files: WebSaveFile[] = await Promise.all(names.map(read))
      const battery = batteryOf(files, romNameOf(userFile))
      const others = files.filter((file) => file !== battery)
      return { battery, others, notice: saves.isWaiting(place) ? NOT_SENT : null }
    })
  }

  /** Raises an error whose text the player can read. */
  async keep(userFile: UserFile, fileName: string, bytes: Uint8Array) {
    // A core that has failed has nothing to say. A game that clears its memory still writes it whole.
    if (!bytes.length) return
    const folder = this.folderOf(userFile)
    try {
      const path = pathInside(folder, /\.srm$/i.test(fileName) ? await srmNameOf(folder, userFile) : fileName)
      if (!path) throw new Error(`A save cannot be called ${fileName}`)
      fileReplace(path, bytes)
    } catch (error) {
      const { code, message } = error as NodeJS.ErrnoException
      loggerGet().error(`[WebSaves] ${fileName} was not written: ${message}`)
      const reason = code === 'ENOSPC' ? 'The disk is full.' : `The folder ${folder} cannot be written.`
      throw new Error(`Your progress cannot be saved. ${reason}`, { cause: error })
    }
    this.changed.set(userFile.id, userFile)
  }

  send(userFile: UserFile): Promise<string | null> {
    return this.inTurn(async () => {
      const place = this.placeOf(userFile)
      this.changed.delete(userFile.id)
      await this.services.saves.afterPlay(place)
      return this.services.saves.isWaiting(place) ? NOT_SENT : null
    })
  }

  /** At the end of the program: the page may have had no time to ask for it. */
  async restSend() {
    for (const userFile of [...this.changed.values()]) await this.send(userFile)
    await this.last
  }

  private inTurn<Answer>(run: () => Promise<Answer>): Promise<Answer> {
    // The player waits for it, at the start of a game as at the end of the program.
    const done = this.last.then(() => this.services.apiBase.readsLimit(run))
    this.last = done.catch(() => {})
    return done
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
 * RetroArch finds a save only under the name of the game's file, which the playlist of a disc set does not have. One that
 * came from a computer with another file name goes back there.
 */
async function srmNameOf(folder: string, userFile: UserFile): Promise<string> {
  const known = (await filesBelow(folder)).find((name) => /\.srm$/i.test(name))
  return known ?? `${romNameOf(userFile)}.srm`
}

/** By its extension; of several, the one that is named after the game. */
function batteryOf(files: WebSaveFile[], romName: string): WebSaveFile | null {
  const batteries = files.filter(({ fileName }) => BATTERY_EXTENSIONS.includes(extname(fileName).toLowerCase()))
  return batteries.find(({ fileName }) => isSaveOf(fileName, romName, [])) ?? batteries[0] ?? null
}
