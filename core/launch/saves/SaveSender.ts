// Sends waiting saves to the cloud, one after another and the oldest first.
import { AsyncResource } from 'node:async_hooks'
import { join } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import pLimit from 'p-limit'
import type { Id } from '../../../common/records'
import type { BaseApi } from '../../api/BaseApi'
import { type CloudSave, isOlder, SaveMissingError, type SendResult } from './CloudSaves'
import { cloudSaveRead, fileHash } from './cloudSaveRead'
import { type CloudSlot, type SavePlace, slotKeyOf } from './SavePlace'
import { noteKeyOf, type SaveParts, saveLog, saveWarn } from './saveParts'
import { saveSetHash } from './saveSet'
import { saveSetAside } from './saveSetAside'
import { type WaitingSave, waitingIdOf } from './WaitingSaves'

const RETRY_MS = 30_000
const RETRY_REFUSED_MS = 600_000
/** How long a launch waits for earlier saves to be sent. Longer uploads continue while the game runs. */
const PLAY_WAIT_MS = 3000

/** Resolves when the uploads have ended, or when the player has waited long enough; they continue in the background. */
export async function uploadsWait(apiBase: Pick<BaseApi, 'waitGet' | 'silenceNote'>, uploads: Promise<unknown>) {
  const waitMs = apiBase.waitGet(PLAY_WAIT_MS, 'UPLOAD')
  const hasEnded = uploads.then(() => true)
  if (!(await Promise.race([hasEnded, delay(waitMs, false, { ref: false })]))) apiBase.silenceNote('UPLOAD')
}

export const unsentNoticeOf = (place: SavePlace) => `unsent/${slotKeyOf(place.cloud)}`

type UploadedSave = Pick<CloudSave, 'id' | 'createdAt'>

interface SaveContent {
  hash: string | null
  /** It is an upload of this computer that got no answer. */
  isUnanswered: boolean
}

interface NewerSave {
  newer?: CloudSave
  isSame?: boolean
  isUnanswered?: boolean
  /** Uploads of earlier saves that stand above it, because the service has stored them late. */
  late: Id[]
}

/** An upload of an earlier save, which the service has stored late. */
const LATE: SaveContent = { hash: null, isUnanswered: true }

/** Names the computer whose save has taken the place of the one that was set aside. */
export function setAsideText({ title, format, cloud }: SavePlace, computerName: string, ownName: string): string {
  const whereabouts = computerName === ownName ? 'with another emulator' : `on another computer (${computerName})`
  if (cloud.type === 'STATE')
    return `The save state ${title} has changed ${whereabouts} since, and comes from there. The one of this computer was set aside.`
  return format.type === 'CARD'
    ? `The ${title} has changed ${whereabouts} since, and comes from there. It holds the saves of all its games. The one of this computer was set aside.`
    : `You have played ${title} ${whereabouts} since. It goes on from there, and the save of this computer was set aside.`
}

export class SaveSender {
  private readonly oneByOne = pLimit(1)
  private retryTimer: NodeJS.Timeout | undefined
  /** Bound to no player's session: whoever is signed in when the timer fires sends his own saves. */
  private readonly retry = AsyncResource.bind(() => void this.queuedSend())
  /** When each save that the service has refused is tried again: a full cloud, for example, has room again some day. */
  private readonly refusedUntil = new Map<string, number>()
  /** Cloud saves that are no late uploads. */
  private readonly inTime = new Set<Id>()
  /** Slots whose game runs in the window and sends while it goes on. */
  private readonly playing = new Set<string>()

  constructor(private readonly parts: SaveParts) {}

  /** Resolves when nothing more can be sent for now. A timer tries again what is left. */
  send(): Promise<void> {
    this.refusedUntil.clear()
    return this.queuedSend()
  }

  private queuedSend(): Promise<void> {
    const { apiBase } = this.parts
    // Even if the player signs out during the uploads, they go to his account.
    const session = apiBase.sessionHold()
    const sent = this.oneByOne(() => session(() => apiBase.readsLimit(() => this.allSend())))
    return sent.catch((error: Error) => saveWarn(`the saves are not sent yet: ${error.message}`))
  }

  /** As `send`, for the player who waits. */
  sendWait(): Promise<void> {
    return uploadsWait(this.parts.apiBase, this.send())
  }

  playingSet({ cloud }: SavePlace, isPlaying: boolean) {
    if (isPlaying) this.playing.add(slotKeyOf(cloud))
    else this.playing.delete(slotKeyOf(cloud))
  }

  /** The waiting saves of the player who is signed in, the oldest first. Save states, which can be large, come last. */
  waitingGet(): WaitingSave[] {
    const own = this.parts.waiting.all().filter(({ account }) => this.parts.accounts.isCurrent(account))
    const isState = ({ place }: WaitingSave) => place.cloud.type === 'STATE'
    return [...own.filter((save) => !isState(save)), ...own.filter(isState)]
  }

  private async allSend() {
    const { accounts, notices, waiting, uploads } = this.parts
    if (!accounts.currentGet()) return
    // Notices from an earlier session of this player are his only once the account's id is known. Without waiting
    // saves, a launch need not wait for the account's id.
    const learned = accounts.idLearn().then((isNew) => isNew && notices.changesTell())
    if (waiting.all().length) await learned
    for (const save of this.waitingGet()) {
      try {
        if (this.refusalLeftMs(save) > 0 || this.isFollowed(save)) continue
        if (!(await this.settle(save))) break
      } catch (error) {
        saveWarn(`the save of ${save.place.title} is not sent yet: ${(error as Error).message}`)
      }
    }
    const slots = uploads.openSlotsGet((account) => accounts.isCurrent(account))
    await this.lateUploadsRemove(slots).catch((error: Error) => {
      saveWarn(`the cloud was not searched for late uploads: ${error.message}`)
    })
    clearTimeout(this.retryTimer)
    const left = this.waitingGet()
    if (!left.length && !slots.length && (accounts.isIdKnown || !waiting.all().length)) return
    const areAllRefused = !slots.length && left.length > 0 && left.every((save) => this.refusalLeftMs(save) > RETRY_MS)
    const retryMs = areAllRefused ? Math.min(...left.map((save) => this.refusalLeftMs(save))) : RETRY_MS
    this.retryTimer = setTimeout(this.retry, retryMs).unref()
  }

  private refusalLeftMs({ id }: WaitingSave): number {
    return (this.refusedUntil.get(id) ?? 0) - performance.now()
  }

  /** Drops a save when a later one continues from it: only the later one has to be sent. */
  private isFollowed(save: WaitingSave): boolean {
    const { waiting } = this.parts
    if (save.upload) return false
    const next = waiting.all().find(({ bases }) => bases.includes(waitingIdOf(save)))
    if (!next) return false
    waiting.basesChange(next, [...next.bases.filter((id) => id !== waitingIdOf(save)), ...save.bases])
    waiting.remove(save)
    return true
  }

  /** Sends one save, or sets it aside for a newer one. Returns false when the service does not answer. */
  private async settle(save: WaitingSave): Promise<boolean> {
    const { waiting, uploads } = this.parts
    if (!save.upload) {
      const { newer, isSame, isUnanswered, late } = await this.newerFind(save)
      if (newer && !isSame) await this.giveWay(save, newer, late)
      if (newer && isSame) {
        await this.uploadsRemove(save, late)
        uploads.arrivedInTime(newer.id)
      }
      if (newer && !isUnanswered) {
        if (isSame) this.arrived(save, newer)
        return true
      }
      const upload = newer ?? (await this.upload(save))
      if (upload.id === undefined) return upload.failure !== 'NO_ANSWER'
      waiting.uploadNote(save, { id: upload.id, createdAt: upload.createdAt })
    }
    await this.uploadSettle(save, save.upload!)
    return true
  }

  private async upload(save: WaitingSave): Promise<SendResult> {
    const { cloud, waiting, uploads, findings } = this.parts
    const { account, place } = save
    const packed = waiting.packedGet(save)
    const slot = slotKeyOf(place.cloud)
    findings.emptyNote(slot, false)
    const upload = { slot, hash: await fileHash(packed.path), watched: { account, cloud: place.cloud } }
    const result = await uploads.follow(upload, () => cloud.send(place.cloud, packed, save.isImported))
    if (result.id !== undefined) return result
    saveWarn(`the save of ${place.title} was not taken: ${result.failure}`)
    if (result.failure === 'REFUSED') this.refusedUntil.set(save.id, performance.now() + RETRY_REFUSED_MS)
    return result
  }

  /**
   * Removes uploads that got no answer and were stored late, when the player had gone on already. Another computer would
   * take such an old save for the newest.
   */
  private async lateUploadsRemove(slots: CloudSlot[]) {
    const { cloud, waiting, uploads, temporary, apiBase } = this.parts
    for (const slot of slots) {
      // A waiting save finds its own upload.
      if (waiting.newestOf({ cloud: slot })) continue
      const { value: newest } = await cloud.newestFirst(slot).next()
      if (!newest || newest.computerName !== apiBase.computerName || this.inTime.has(newest.id)) continue
      const isLate = await temporary.use(async (folder) => {
        const path = join(folder, 'save')
        await cloud.fetch(slot, newest, path)
        return uploads.isUnanswered(slotKeyOf(slot), await fileHash(path), newest.id)
      })
      if (isLate) await cloud.remove(slot, newest.id)
      else this.inTime.add(newest.id)
    }
  }

  /** An upload can take long, or be stored late. What another computer has saved meanwhile wins over it. */
  private async uploadSettle(save: WaitingSave, upload: UploadedSave) {
    const { newer, isSame, late } = await this.newerFind(save, upload)
    if (!newer || isSame) return this.arrived(save, upload)
    await this.giveWay(save, newer, [upload.id, ...late])
  }

  /**
   * The newest cloud save from which this save does not continue, and whether it has the same content. With `upload`,
   * which this save has become, only older ones count: later ones may continue from it.
   */
  private async newerFind(save: WaitingSave, upload?: UploadedSave): Promise<NewerSave> {
    const { cloud, files, exchangeNotes, uploads } = this.parts
    const { place, bases, basedAt } = save
    const late: Id[] = []
    const saves = upload ? cloud.olderThan(place.cloud, upload.id) : cloud.newestFirst(place.cloud)
    for await (const newest of saves) {
      if (bases.includes(newest.id) || isOlder(newest, basedAt)) break
      const isOther = exchangeNotes.noteGet(noteKeyOf(place)).others?.includes(newest.id)
      if (isOther || !files.isReadable(place, newest)) continue
      const { hash, isUnanswered } = uploads.isLate(newest.id) ? LATE : await this.contentOf(place, newest)
      const isRepeated = upload && isUnanswered
      if (hash === save.hash && !isRepeated) return { newer: newest, isSame: true, isUnanswered, late }
      if (isUnanswered) late.push(newest.id)
      else if (hash !== null) return { newer: newest, late }
    }
    return { late }
  }

  /** The hash is null when the cloud save holds no files that this emulator reads, or when its content is gone. */
  private async contentOf(place: SavePlace, save: CloudSave): Promise<SaveContent> {
    const { temporary, findings, exchangeNotes } = this.parts
    try {
      const content = await temporary.use(async (folder) => {
        const { files, isUnanswered } = await cloudSaveRead(this.parts, place, save, folder)
        return { hash: files.names.length ? await saveSetHash(files) : null, isUnanswered }
      })
      if (content.hash === null) exchangeNotes.otherFound(noteKeyOf(place), save.id)
      return content
    } catch (error) {
      // Until it is gone for good, nothing is sent over it.
      if (!(error instanceof SaveMissingError) || !findings.isMissingForGood(save.id)) throw error
      return { hash: null, isUnanswered: false }
    }
  }

  private arrived(save: WaitingSave, { id, createdAt }: UploadedSave) {
    const { waiting, exchangeNotes, notices } = this.parts
    const waitingId = waitingIdOf(save)
    for (const later of waiting.all()) {
      const bases = later.bases.map((base) => (base === waitingId ? id : base))
      if (later.bases.includes(waitingId)) waiting.basesChange(later, bases, createdAt)
    }
    exchangeNotes.saveIdReplace(waitingId, id, createdAt)
    waiting.remove(save)
    notices.close(unsentNoticeOf(save.place))
    saveLog(`sent the save of ${save.place.title}`)
  }

  /** Other computers would go on from what this one has uploaded over a newer save. */
  private async uploadsRemove({ place }: WaitingSave, uploadIds: Id[]) {
    for (const id of uploadIds) await this.parts.cloud.remove(place.cloud, id)
  }

  private async giveWay(save: WaitingSave, { computerName }: CloudSave, uploadIds: Id[]) {
    const { apiBase, temporary, files, waiting, notices } = this.parts
    await this.uploadsRemove(save, uploadIds)
    if (save.upload) waiting.uploadNote(save, undefined)
    // Only the last of several saves is set aside, and of a running game none before its end.
    if (this.isFollowed(save) || this.playing.has(slotKeyOf(save.place.cloud))) return
    const { account, place } = save
    await temporary.use(async (folder) => {
      const content = await files.unpackCopy(place, waiting.packedGet(save), folder)
      await saveSetAside(this.parts, place, content, {
        account,
        text: setAsideText(place, computerName, apiBase.computerName),
      })
    })
    waiting.remove(save)
    notices.close(unsentNoticeOf(place))
  }
}
