// The saves of games in the in-app emulator. The page hands over what a game has written, and it lies on the disk at once:
// neither a crash nor a refusing service costs more than the last seconds. With the cloud they are exchanged like those of
// the other emulators.
import { readFile } from 'node:fs/promises'
import { basename, extname, join } from 'node:path'
import type { WebSaveFile, WebSaves } from '../../../common/channel/emulator'
import type { UserFile, UserFileSave } from '../../../common/records'
import { fileReplace } from '../../files/fileReplace'
import { pathInside } from '../../files/folders/pathInside'
import { loggerGet } from '../../system/LoggerApi'
import type { LauncherServices } from '../launchers/LauncherBase'
import { RETROARCH_SAVE_EXTENSIONS } from '../launchers/retroarchConfig'
import { isSaveWaiting, type SaveTarget, saveExchangeAfter, saveExchangeBefore } from '../saves/saveExchange'
import { filesBelow, hasContent, isSaveOf, romNameOf, type SaveSet } from '../saves/saveSet'
import { cloudFilesGet, filesPick, gameSaveTarget, latestGet } from '../saves/saveSync'

/** Of files that hold the battery memory of a cartridge, or what stands for it. */
const BATTERY_EXTENSIONS = ['.srm', '.brm', '.sav']

/** What a program that was killed in the middle of writing has left. */
const UNFINISHED = /\.(tmp|part)$/

const SAVE_EXTENSIONS = [...RETROARCH_SAVE_EXTENSIONS, ...BATTERY_EXTENSIONS]

const NOT_SENT = 'Your progress could not be sent yet. It is safe on this computer.'
const KEPT_AS_COPY =
  'You have played this game on another computer since. It goes on from there; a copy of this computer’s save is kept.'

export class WebSavesKeeper {
  /** One exchange after another: two at a time would send the same save twice. */
  private last: Promise<unknown> = Promise.resolve()
  /** Games that have written since their save was last sent. */
  private readonly changed = new Map<string, UserFile>()

  constructor(private readonly services: LauncherServices) {}

  take(userFile: UserFile): Promise<WebSaves> {
    return this.inTurn(async () => {
      const target = this.targetOf(userFile)
      const isKeptAsCopy = await saveExchangeBefore(target, this.services)
      const isWaiting = await isSaveWaiting(target, this.services)
      this.changed.delete(userFile.id)
      const { folder, names } = await target.localFind()
      const read = async (fileName: string) => ({ fileName, bytes: await readFile(join(folder, fileName)) })
      const files: WebSaveFile[] = await Promise.all(names.map(read))
      const battery = batteryOf(files, romNameOf(userFile))
      const others = files.filter((file) => file !== battery)
      return { battery, others, notice: isKeptAsCopy ? KEPT_AS_COPY : isWaiting ? NOT_SENT : null }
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
      const target = this.targetOf(userFile)
      this.changed.delete(userFile.id)
      // Signed out, nothing can be sent: it goes up before the next start of the game.
      if (this.services.apiBase.authTokenGet())
        await saveExchangeAfter(target, this.services).catch((error: Error) => {
          loggerGet().warn(`[SaveSync] ${target.name}: ${error.message}`)
        })
      return (await isSaveWaiting(target, this.services)) ? NOT_SENT : null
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

  private targetOf(userFile: UserFile) {
    const { services } = this
    const folder = this.folderOf(userFile)
    return {
      ...gameSaveTarget(services, userFile, { isFolder: false }),
      isCloudNeeded: true,
      isFolderOwn: true,
      localFind: async () => {
        const names = await filesBelow(folder)
        return { folder, names: names.filter((name) => !UNFINISHED.test(name) && hasContent(join(folder, name))) }
      },
      latestGet: (others) => latestGet(services, userFile, others, isReadable),
      async cloudFetch(cloud, incoming) {
        const all = await cloudFilesGet(services, userFile, cloud, incoming)
        return cloud.kind === 'ZIP' ? filesPick(all, incoming, isWantedIn(all, userFile)) : all
      },
    } satisfies SaveTarget<UserFileSave>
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

/** The saves of one game may come from a computer on which its file has another name. */
const isReadable = ({ kind, fileName }: UserFileSave) =>
  kind === 'ZIP' || !fileName || BATTERY_EXTENSIONS.includes(extname(fileName).toLowerCase())

/** Old archives also hold the saves of other games. Where none has this game's name, it has another one elsewhere. */
function isWantedIn({ names }: SaveSet, userFile: UserFile) {
  const isOfGame = (name: string) => isSaveOf(basename(name), romNameOf(userFile), SAVE_EXTENSIONS)
  const isSave = (name: string) => SAVE_EXTENSIONS.includes(extname(name).toLowerCase())
  return names.some(isOfGame) ? isOfGame : names.every(isSave) ? isSave : () => false
}

/** By its extension; of several, the one that is named after the game. */
function batteryOf(files: WebSaveFile[], romName: string): WebSaveFile | null {
  const batteries = files.filter(({ fileName }) => BATTERY_EXTENSIONS.includes(extname(fileName).toLowerCase()))
  return batteries.find(({ fileName }) => isSaveOf(fileName, romName, [])) ?? batteries[0] ?? null
}
