// Saves on their way to the cloud. Each is a copy that was made when the game ended, and lies on the disk with its
// account until the cloud has it: a crash, a service that is away and another player on this computer cost no progress.
import { randomUUID } from 'node:crypto'
import { existsSync, readdirSync, readFileSync, renameSync, rmSync } from 'node:fs'
import { copyFile, mkdir } from 'node:fs/promises'
import { join } from 'node:path'
import type { Time } from '../../../common/records'
import { fileReplace } from '../../files/fileReplace'
import { loggerGet } from '../../system/LoggerApi'
import type { CloudSave } from './CloudSaves'
import { type CloudSlot, type SavePlace, slotKeyOf } from './SavePlace'
import type { PackedSave } from './saveFiles'

export interface WaitingSave {
  /** Sorts by the order of creation. Unique for ever, because notes still refer to saves that were removed. */
  id: string
  account: string
  place: SavePlace
  /** The hash of the unpacked files, which the exchange notes hold, too. */
  hash: string
  /** The cloud saves from which this one continues. Any other that is newer comes from another computer or emulator. */
  bases: string[]
  /** When the newest of `bases` was created, by the service's clock. */
  basedAt?: Time
  kind: PackedSave['kind']
  fileName: string | null
  isImported?: boolean
  /** The cloud has the save, but what other computers have saved meanwhile is not known yet. */
  upload?: Pick<CloudSave, 'id' | 'createdAt'>
}

const FACTS = 'save.json'
const CONTENT = 'content'
const THUMB = 'thumb'
const ID_LENGTH = 9
const UNFINISHED = '.part'
const WAITING = 'waiting:'

/** Takes the place of the cloud's id in the exchange notes until the save is in the cloud. */
export const waitingIdOf = ({ id }: Pick<WaitingSave, 'id'>) => `${WAITING}${id}`
export const isWaitingId = (saveId: string) => saveId.startsWith(WAITING)

export class WaitingSaves {
  private saves: WaitingSave[] | null = null
  private last = 0

  constructor(private readonly folder: string) {}

  /** All accounts' saves, the oldest first. */
  all(): readonly WaitingSave[] {
    return this.load()
  }

  /** The save that was added last for this slot of the cloud. */
  newestOf({ cloud }: Pick<SavePlace, 'cloud'>, isWanted = (_: WaitingSave) => true): WaitingSave | undefined {
    return this.load().findLast((save) => slotKeyOf(save.place.cloud) === slotKeyOf(cloud) && isWanted(save))
  }

  /** The saves from which the player went on, also through copies that still wait to be sent. */
  basesOf(...saveIds: (string | undefined)[]): string[] {
    const bases = saveIds.flatMap((id) => id ?? [])
    // The list grows while it is gone through.
    for (const id of bases) bases.push(...(this.load().find((save) => waitingIdOf(save) === id)?.bases ?? []))
    return bases
  }

  async add({ path, kind, fileName, thumbPath }: PackedSave, facts: Omit<WaitingSave, 'id' | 'kind' | 'fileName'>) {
    const saves = this.load()
    const id = `${String(++this.last).padStart(ID_LENGTH, '0')}-${randomUUID()}`
    const save: WaitingSave = { id, ...facts, kind, fileName }
    const folder = join(this.folder, id)
    const unfinished = folder + UNFINISHED
    try {
      await mkdir(unfinished, { recursive: true })
      await copyFile(path, join(unfinished, CONTENT))
      if (thumbPath) await copyFile(thumbPath, join(unfinished, THUMB))
      fileReplace(join(unfinished, FACTS), JSON.stringify(save))
      renameSync(unfinished, folder)
    } catch (error) {
      rmSync(unfinished, { recursive: true, force: true })
      throw error
    }
    saves.push(save)
    return save
  }

  packedGet({ id, kind, fileName }: WaitingSave): PackedSave {
    const thumbPath = join(this.folder, id, THUMB)
    return { kind, fileName, path: join(this.folder, id, CONTENT), ...(existsSync(thumbPath) && { thumbPath }) }
  }

  basesChange(save: WaitingSave, bases: string[], basedAt = save.basedAt) {
    this.change(save, { bases, basedAt })
  }

  uploadNote(save: WaitingSave, upload: WaitingSave['upload']) {
    this.change(save, { upload })
  }

  slotChange(save: WaitingSave, cloud: CloudSlot) {
    this.change(save, { place: { ...save.place, cloud } })
  }

  private change(save: WaitingSave, changes: Partial<WaitingSave>) {
    Object.assign(save, changes)
    fileReplace(join(this.folder, save.id, FACTS), JSON.stringify(save))
  }

  remove({ id }: WaitingSave) {
    this.saves = this.load().filter((save) => save.id !== id)
    rmSync(join(this.folder, id), { recursive: true, force: true })
  }

  private load(): WaitingSave[] {
    if (this.saves) return this.saves
    const names = existsSync(this.folder) ? readdirSync(this.folder).sort() : []
    this.saves = names.flatMap((name) => {
      if (name.endsWith(UNFINISHED)) rmSync(join(this.folder, name), { recursive: true, force: true })
      return /^\d+(-[\da-f-]+)?$/.test(name) ? this.read(name) : []
    })
    this.last = Math.max(0, ...names.map((name) => Number.parseInt(name, 10) || 0))
    return this.saves
  }

  /** An unreadable save is skipped, and its folder is not deleted. */
  private read(name: string): WaitingSave[] {
    try {
      const save = JSON.parse(readFileSync(join(this.folder, name, FACTS), 'utf8')) as WaitingSave
      if (save.id === name && save.place?.cloud && existsSync(join(this.folder, name, CONTENT))) return [save]
      throw new Error('It is not complete')
    } catch (error) {
      loggerGet().warn(`[SaveSync] a waiting save cannot be read: ${name}: ${(error as Error).message}`)
      return []
    }
  }
}
