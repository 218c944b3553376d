// Lists, downloads and uploads the cloud saves of one slot: those of a game, one of its save states, or the memory cards of an
// emulator.
import { statSync } from 'node:fs'
import type { Id, Time, UserEmulatorSave, UserFileSave } from '../../../common/records'
import { utcTimeRead } from '../../../common/records/utcTimeRead'
import { apiListOrThrow, isServiceFailure, serviceAnswerOrThrow } from '../../../common/serviceAnswer'
import type { VantorApi } from '../../api/VantorApi'
import { fileDownloadTo } from '../../files/fileDownload'
import { DownloadRefusedError, isStatusForNow } from '../../files/responseSave'
import { stateSend, statesGet } from './cloudStates'
import type { CloudSlot, StateSlot } from './SavePlace'
import type { SaveContent } from './saveFiles'

export type CloudSave = Pick<
  UserFileSave,
  'id' | 'urlSave' | 'kind' | 'fileName' | 'computerName' | 'createdAt' | 'size'
>

/**
 * The storage answers, but not with the save. A storage that cannot be reached throws other errors: the save may come
 * later.
 */
export class SaveMissingError extends Error {
  constructor(
    message: string,
    /** The storage says that the content no longer exists. */
    readonly isGone = false,
  ) {
    super(message)
  }
}

/**
 * After `NO_ANSWER` and `BROKEN`, the service may still have stored the save, or do so later. `BROKEN` stands for statuses
 * that say nothing about the save itself.
 */
export type SendResult =
  { id: string; createdAt: Time } | { id?: undefined; failure: 'REFUSED' | 'BROKEN' | 'NO_ANSWER' }

export const SAVES_LIMIT = 50
const BYTES_LIMIT_MS = 60_000
const WHOLE_TRIES = 3
const LOOK_LIMIT_MS = 3000
/** Storages answer so for content that does not exist any more. */
const GONE_STATUSES = [404, 410]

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
      | 'userFileSaveDelete'
      | 'userEmulatorSaveLatestGet'
      | 'userEmulatorSavesGet'
      | 'userEmulatorSaveCreate'
      | 'userEmulatorSaveDelete'
      | 'userFileStatesGet'
      | 'userFileStateCreate'
      | 'userFileStateDelete'
    >,
  ) {}

  /** Loads the whole list only for callers that go past the newest save. Throws when the service cannot be asked. */
  async *newestFirst(cloud: CloudSlot): AsyncGenerator<CloudSave> {
    if (cloud.type === 'STATE') return yield* await this.listGet(cloud)
    const latest = await this.latestGet(cloud)
    if (!latest?.urlSave) return
    yield latest
    for (const save of await this.listGet(cloud)) if (save.id !== latest.id && save.urlSave) yield save
  }

  /** What the cloud lists below an upload. */
  async *olderThan(cloud: CloudSlot, uploadId: Id): AsyncGenerator<CloudSave> {
    const saves = await this.listGet(cloud)
    const at = saves.findIndex(({ id }) => id === uploadId)
    if (at >= 0) for (const save of saves.slice(at + 1)) if (save.urlSave) yield save
  }

  /** Throws a `SaveMissingError` when the storage answers with anything but the whole save. */
  async fetch(cloud: CloudSlot, save: CloudSave, path: string, standstillMs?: number) {
    await this.addressUse(cloud, save, (address) => fileDownloadTo(address, path, { standstillMs }))
    wholeExpect(save, statSync(path).size)
  }

  /** Whether the storage has the content of a save. */
  async isContentThere({ urlSave, size }: CloudSave): Promise<boolean> {
    const response = await fetch(urlSave, { signal: AbortSignal.timeout(LOOK_LIMIT_MS) })
    await response.body?.cancel()
    return response.ok && (!size || Number(response.headers.get('Content-Length') ?? size) === size)
  }

  /** As `fetch`, for a full disk. */
  async bytesGet(cloud: CloudSlot, save: CloudSave): Promise<Buffer> {
    const bytes = await this.addressUse(cloud, save, bytesLoad)
    wholeExpect(save, bytes.length)
    return bytes
  }

  async send(cloud: CloudSlot, save: SaveContent, isImported = false): Promise<SendResult> {
    const answer = await this.store(cloud, save, isImported)
    if (!answer) throw new Error(`The copy of ${save.fileName} cannot be read`)
    if (!isServiceFailure(answer) && answer.id) return { id: answer.id, createdAt: answer.createdAt }
    const status = isServiceFailure(answer) ? answer.statusCode : undefined
    if (!status) return { failure: 'NO_ANSWER' }
    return { failure: isStatusForNow(status) ? 'BROKEN' : 'REFUSED' }
  }

  private store(cloud: CloudSlot, save: SaveContent, importedFromScan: boolean) {
    if (cloud.type === 'STATE') return stateSend(this.apiVantor, cloud, save)
    const content = 'path' in save ? { savePath: save.path } : { saveBase64: save.bytes.toString('base64') }
    const file = { fileName: save.fileName ?? undefined, ...content, importedFromScan }
    if (cloud.type === 'GAME') {
      const { id: userFileId, gameId: userGameId, systemCode } = cloud.userFile
      const game = { userFileId, userGameId, systemCode, slot: 0 }
      return this.apiVantor.userFileSaveCreate({ ...game, kind: save.kind, ...file })
    }
    const { id: userEmulatorId, emulatorId, os } = cloud.userEmulator
    return this.apiVantor.userEmulatorSaveCreate({ userEmulatorId, emulatorId, os, slot: cloud.slot, ...file })
  }

  /** Throws unless the cloud has the save no longer. */
  async remove(cloud: CloudSlot, saveId: Id) {
    const calls = { GAME: 'userFileSaveDelete', STATE: 'userFileStateDelete', CARD: 'userEmulatorSaveDelete' } as const
    const answer = await this.apiVantor[calls[cloud.type]](saveId)
    if (!isServiceFailure(answer) || answer?.statusCode !== 404) serviceAnswerOrThrow(answer)
  }

  /** Signed addresses run out: a refusal counts when a fresh one is refused, too. */
  private async addressUse<Answer>(cloud: CloudSlot, save: CloudSave, use: (address: string) => Promise<Answer>) {
    try {
      return await use(save.urlSave)
    } catch (error) {
      if (!(error instanceof DownloadRefusedError) || error.status !== 403) throw missingErrorOf(error)
    }
    const fresh = (await this.listGet(cloud)).find(({ id }) => id === save.id)
    if (!fresh?.urlSave) throw new SaveMissingError('The save was deleted meanwhile', true)
    return use(fresh.urlSave).catch((error) => {
      throw missingErrorOf(error)
    })
  }

  /**
   * Whether the storage hands out one of the player's newest saves, of whatever game, as a whole. Null when there is none of
   * the wanted.
   */
  async isAnyWhole(isWanted: (save: CloudSave) => boolean): Promise<boolean | null> {
    const answer = await this.apiVantor.userFileSavesGet({ limit: SAVES_LIMIT, page: 1 })
    const saves = apiListOrThrow<CloudSave>(answer, 'Could not look up the latest save.').filter(isWanted)
    for (const save of saves.slice(0, WHOLE_TRIES)) {
      const bytes = await bytesLoad(save.urlSave).catch(() => null)
      if (bytes?.length && bytes.length === save.size) return true
    }
    return saves.length ? false : null
  }

  private async latestGet(cloud: Exclude<CloudSlot, StateSlot>): Promise<CloudSave | null> {
    if (cloud.type === 'GAME') return this.apiVantor.userFileSaveLatestGet(cloud.userFile.id, 0)
    const card = await this.apiVantor.userEmulatorSaveLatestGet(cloud.userEmulator.id, cloud.slot)
    return card && { ...card, kind: 'RAW' }
  }

  /** The newest first, at most `SAVES_LIMIT`. */
  async listGet(cloud: CloudSlot): Promise<CloudSave[]> {
    const page = { limit: SAVES_LIMIT, page: 1 }
    const failure = 'Could not look up the latest save.'
    if (cloud.type === 'STATE') return statesGet(this.apiVantor, cloud)
    if (cloud.type === 'GAME') {
      const query = { userFileId: cloud.userFile.id, slot: 0, ...page }
      return apiListOrThrow<CloudSave>(await this.apiVantor.userFileSavesGet(query), failure)
    }
    const query = { userEmulatorId: cloud.userEmulator.id, slot: cloud.slot, ...page }
    const cards = apiListOrThrow<UserEmulatorSave>(await this.apiVantor.userEmulatorSavesGet(query), failure)
    return cards.map((card) => ({ ...card, kind: 'RAW' }))
  }
}

async function bytesLoad(address: string): Promise<Buffer> {
  const response = await fetch(address, { signal: AbortSignal.timeout(BYTES_LIMIT_MS) })
  if (!response.ok) throw new DownloadRefusedError(response.status)
  return Buffer.from(await response.arrayBuffer())
}

/** A page of text or half a file also comes with status 200. */
function wholeExpect({ size }: CloudSave, received: number) {
  if (!received || (size && received !== size))
    throw new SaveMissingError(`The storage has sent ${received} bytes instead of ${size}`)
}

function missingErrorOf(error: unknown): unknown {
  if (!(error instanceof DownloadRefusedError) || isStatusForNow(error.status)) return error
  return new SaveMissingError(error.message, GONE_STATUSES.includes(error.status))
}
