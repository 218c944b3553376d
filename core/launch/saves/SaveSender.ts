// Sends waiting saves to the cloud, one after another and the oldest first.
import { AsyncResource } from 'node:async_hooks'
import { setTimeout as delay } from 'node:timers/promises'
import pLimit from 'p-limit'
import { type CloudSave, isOlder } from './CloudSaves'
import { cloudSaveRead, fileHash } from './cloudSaveRead'
import { type SavePlace, slotKeyOf } from './SavePlace'
import { noteKeyOf, type SaveParts, saveLog, saveWarn } from './saveParts'
import { saveSetHash } from './saveSet'
import { saveSetAside } from './saveSetAside'
import { type WaitingSave, waitingIdOf } from './WaitingSaves'

const RETRY_MS = 30_000
const RETRY_REFUSED_MS = 600_000
/** How long a launch waits for earlier saves to be sent. Longer uploads continue while the game runs. */
export const PLAY_WAIT_MS = 8000

export const unsentNoticeOf = (place: SavePlace) => `unsent/${slotKeyOf(place.cloud)}`

function setAsideText({ title, format }: SavePlace, whereabouts: string): string {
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
  private busySince: number | null = null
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
    this.busySince ??= performance.now()
    const sent = this.oneByOne(() => session(() => apiBase.readsLimit(() => this.allSend())))
    return sent
      .catch((error: Error) => saveWarn(`the saves are not sent yet: ${error.message}`))
      .finally(() => {
        if (!this.oneByOne.pendingCount && this.oneByOne.activeCount <= 1) this.busySince = null
      })
  }

  /** As `send`, but resolves after `PLAY_WAIT_MS` at the latest, counted from the moment when sending began. */
  async sendWait(): Promise<void> {
    const busyMs = this.busySince === null ? 0 : performance.now() - this.busySince
    const waitMs = this.parts.apiBase.waitGet(Math.max(0, PLAY_WAIT_MS - busyMs))
    await Promise.race([this.send(), delay(waitMs, undefined, { ref: false })])
  }

  playingSet({ cloud }: SavePlace, isPlaying: boolean) {
    if (isPlaying) this.playing.add(slotKeyOf(cloud))
    else this.playing.delete(slotKeyOf(cloud))
  }

  /** The waiting saves of the player who is signed in, the oldest first. */
  waitingGet(): WaitingSave[] {
    return this.parts.waiting.all().filter(({ account }) => this.parts.accounts.isCurrent(account))
  }

  private async allSend() {
    const { accounts, notices, waiting } = this.parts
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
    clearTimeout(this.retryTimer)
    const left = this.waitingGet()
    if (!left.length) return
    const retryMs = Math.max(RETRY_MS, Math.min(...left.map((save) => this.refusalLeftMs(save))))
    this.retryTimer = setTimeout(this.retry, retryMs).unref()
  }

  private refusalLeftMs({ id }: WaitingSave): number {
    return (this.refusedUntil.get(id) ?? 0) - performance.now()
  }

  /** Drops a save when a later one continues from it: only the later one has to be sent. */
  private isFollowed(save: WaitingSave): boolean {
    const { waiting } = this.parts
    const next = waiting.all().find(({ bases }) => bases.includes(waitingIdOf(save)))
    if (!next) return false
    waiting.basesChange(next, [...next.bases.filter((id) => id !== waitingIdOf(save)), ...save.bases])
    waiting.remove(save)
    return true
  }

  /** Sends one save, or sets it aside for a newer one. Returns false when the service does not answer. */
  private async settle(save: WaitingSave): Promise<boolean> {
    const { cloud, waiting, uploads } = this.parts
    const slot = slotKeyOf(save.place.cloud)
    const { newer, isSame } = await this.newerFind(save)
    if (newer && isSame) {
      uploads.arrivedInTime(newer.id)
      this.arrived(save, newer)
    } else if (newer && !this.playing.has(slot)) await this.giveWay(save, newer)
    if (newer) return true
    const packed = waiting.packedGet(save)
    const hash = await fileHash(packed.path)
    uploads.begin(slot, hash)
    const result = await cloud.send(save.place.cloud, packed, save.isImported)
    if (result.id === undefined) {
      saveWarn(`the save of ${save.place.title} was not taken: ${result.failure}`)
      if (result.failure === 'REFUSED') {
        uploads.answered(slot, hash)
        this.refusedUntil.set(save.id, performance.now() + RETRY_REFUSED_MS)
      }
      return result.failure !== 'NO_ANSWER'
    }
    uploads.answered(slot, hash, result.id)
    this.arrived(save, result)
    return true
  }

  /** The newest cloud save from which this save does not continue, and whether it has the same content. */
  private async newerFind(save: WaitingSave): Promise<{ newer?: CloudSave; isSame?: boolean }> {
    const { cloud, files, exchangeNotes, uploads } = this.parts
    const { place, bases, basedAt } = save
    const noteKey = noteKeyOf(place)
    for await (const newest of cloud.newestFirst(place.cloud)) {
      if (bases.includes(newest.id) || isOlder(newest, basedAt)) break
      const isOther = exchangeNotes.noteGet(noteKey).others?.includes(newest.id)
      if (isOther || uploads.isLate(newest.id) || !files.isReadable(place, newest)) continue
      const content = await this.contentOf(place, newest)
      if (content.hash === save.hash) return { newer: newest, isSame: true }
      if (content.hash === null) exchangeNotes.otherFound(noteKey, newest.id)
      else if (!content.isUnanswered) return { newer: newest }
    }
    return {}
  }

  /** The hash is null when the cloud save holds no files that this emulator reads. */
  private contentOf(place: SavePlace, save: CloudSave): Promise<{ hash: string | null; isUnanswered: boolean }> {
    return this.parts.temporary.use(async (folder) => {
      const { files, isUnanswered } = await cloudSaveRead(this.parts, place, save, folder)
      return { hash: files.names.length ? await saveSetHash(files) : null, isUnanswered }
    })
  }

  private arrived(save: WaitingSave, { id, createdAt }: Pick<CloudSave, 'id' | 'createdAt'>) {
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

  private async giveWay(save: WaitingSave, { computerName }: CloudSave) {
    const { apiBase, temporary, files, waiting, notices } = this.parts
    const isHere = computerName === apiBase.computerName
    const whereabouts = isHere ? 'with another emulator' : `on another computer (${computerName})`
    const { account, place } = save
    await temporary.use(async (folder) => {
      const content = await files.unpackCopy(place, waiting.packedGet(save), folder)
      await saveSetAside(this.parts, place, content, { account, text: setAsideText(place, whereabouts) })
    })
    waiting.remove(save)
    notices.close(unsentNoticeOf(place))
  }
}
