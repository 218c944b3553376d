// Lists, downloads and uploads the cloud saves of one slot: those of a game, or the memory cards of an emulator.
import type { Time, UserEmulatorSave, UserFileSave } from '../../../common/records'
import { utcTimeRead } from '../../../common/records/utcTimeRead'
import { apiListOrThrow, isServiceFailure } from '../../../common/serviceAnswer'
import type { VantorApi } from '../../api/VantorApi'
import { fileDownloadTo } from '../../files/fileDownload'
import type { CloudSlot } from './SavePlace'
import type { PackedSave } from './saveFiles'
import { hasContent } from './saveSet'

export type CloudSave = Pick<UserFileSave, 'id' | 'urlSave' | 'kind' | 'fileName' | 'computerName' | 'createdAt'>

/**
 * After `NO_ANSWER` and `BROKEN`, the service may still have stored the save, or do so later. `BROKEN` stands for the
 * statuses that say nothing about the save itself: 500 and above, and those of `BUSY_STATUSES`.
 */
export type SendResult =
  { id: string; createdAt: Time } | { id?: undefined; failure: 'REFUSED' | 'BROKEN' | 'NO_ANSWER' }

/** A save comes from a file, or from memory when the disk takes no more. */
export type SaveToSend = PackedSave | (Omit<PackedSave, 'path'> & { saveBase64: string })

const SAVES_LIMIT = 50
/** The request took too long, or too many came at once. */
const BUSY_STATUSES = [408, 429]

/**
 * Whether a cloud save was created before `savedAt`. When the newest one was, the save of that time has been deleted.
 */
export const isOlder = ({ createdAt }: Pick<CloudSave, 'createdAt'>, savedAt: Time | undefined): boolean =>
  savedAt !== undefined && utcTimeRead(createdAt) < utcTimeRead(savedAt)

export class CloudSaves {
  constructor(
    private readonly apiVantor: Pick<
      VantorApi,
      | 'userFileSaveLatestGet'
      | 'userFileSavesGet'
      | 'userFileSaveCreate'
      | 'userEmulatorSaveLatestGet'
      | 'userEmulatorSavesGet'
      | 'userEmulatorSaveCreate'
    >,
  ) {}

  /** Loads the whole list only for callers that go past the newest save. Throws when the service cannot be asked. */
  async *newestFirst(cloud: CloudSlot): AsyncGenerator<CloudSave> {
    const latest = await this.latestGet(cloud)
    if (!latest?.urlSave) return
    yield latest
    for (const save of await this.listGet(cloud)) if (save.id !== latest.id && save.urlSave) yield save
  }

  async fetch({ urlSave }: CloudSave, path: string) {
    await fileDownloadTo(urlSave, path)
    if (!hasContent(path)) throw new Error('The download was empty')
  }

  async send(cloud: CloudSlot, save: SaveToSend, isImported = false): Promise<SendResult> {
    const { kind, fileName } = save
    const content = 'path' in save ? { savePath: save.path } : { saveBase64: save.saveBase64 }
    const answer =
      cloud.type === 'GAME'
        ? await this.apiVantor.userFileSaveCreate({
            userFileId: cloud.userFile.id,
            userGameId: cloud.userFile.gameId,
            systemCode: cloud.userFile.systemCode,
            slot: 0,
            kind,
            fileName: fileName ?? undefined,
            ...content,
            importedFromScan: isImported,
          })
        : await this.apiVantor.userEmulatorSaveCreate({
            userEmulatorId: cloud.userEmulator.id,
            emulatorId: cloud.userEmulator.emulatorId,
            os: cloud.userEmulator.os,
            slot: cloud.slot,
            fileName: fileName ?? undefined,
            ...content,
            importedFromScan: isImported,
          })
    if (!answer) throw new Error(`The copy of ${fileName} cannot be read`)
    if (!isServiceFailure(answer) && answer.id) return { id: answer.id, createdAt: answer.createdAt }
    const status = isServiceFailure(answer) ? answer.statusCode : undefined
    if (!status) return { failure: 'NO_ANSWER' }
    return { failure: status < 500 && !BUSY_STATUSES.includes(status) ? 'REFUSED' : 'BROKEN' }
  }

  private async latestGet(cloud: CloudSlot): Promise<CloudSave | null> {
    if (cloud.type === 'GAME') return this.apiVantor.userFileSaveLatestGet(cloud.userFile.id, 0)
    const card = await this.apiVantor.userEmulatorSaveLatestGet(cloud.userEmulator.id, cloud.slot)
    return card && { ...card, kind: 'RAW' }
  }

  private async listGet(cloud: CloudSlot): Promise<CloudSave[]> {
    const page = { limit: SAVES_LIMIT, page: 1 }
    const failure = 'Could not look up the latest save.'
    if (cloud.type === 'GAME') {
      const query = { userFileId: cloud.userFile.id, slot: 0, ...page }
      return apiListOrThrow<CloudSave>(await this.apiVantor.userFileSavesGet(query), failure)
    }
    const query = { userEmulatorId: cloud.userEmulator.id, slot: cloud.slot, ...page }
    const cards = apiListOrThrow<UserEmulatorSave>(await this.apiVantor.userEmulatorSavesGet(query), failure)
    return cards.map((card) => ({ ...card, kind: 'RAW' }))
  }
}
