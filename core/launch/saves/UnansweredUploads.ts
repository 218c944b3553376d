// Notes uploads that got no answer. The service may store one much later: it is then the newest cloud save, although
// the player has continued since. A slot of the cloud belongs to one account, and so does each upload.
import { JsonFile } from '../../files/JsonFile'
import type { SendResult } from './CloudSaves'
import type { CloudSlot } from './SavePlace'
import { saveWarn } from './saveParts'

interface UploadFacts {
  slot: string
  /** The hash of the uploaded file. */
  hash: string
  /** Where the cloud is watched for the upload as long as it is not answered. */
  watched?: { account: string; cloud: CloudSlot }
}

interface Upload extends UploadFacts {
  /** When the last attempt began, in milliseconds since 1970. */
  begunAt?: number
  /** How many attempts got no answer. */
  openCount: number
  /** Cloud saves with this content that count as usual: the service confirmed them, or they were found in time. */
  ownIds: string[]
  /** Cloud saves with this content that the service stored late. */
  lateIds: string[]
}

const LIST_MAX = 200
/** So long the cloud is watched for an upload that got no answer. */
const WATCH_MS = 600_000

export class UnansweredUploads {
  private readonly uploads: JsonFile<Upload[]>
  private readonly running = new Set<Upload>()

  constructor(path: string) {
    this.uploads = new JsonFile(path, () => [])
  }

  /** Notes the upload before it begins, since the program may be killed while it runs. */
  async follow(facts: UploadFacts, send: () => Promise<SendResult>): Promise<SendResult> {
    const upload = this.find(facts.slot, facts.hash) ?? { ...facts, openCount: 0, ownIds: [], lateIds: [] }
    Object.assign(upload, facts, { begunAt: Date.now(), openCount: upload.openCount + 1 })
    this.store([...this.uploads.value.filter((other) => other !== upload), upload].slice(-LIST_MAX))
    this.running.add(upload)
    try {
      const result = await send()
      if (result.id !== undefined || result.failure === 'REFUSED') this.answered(upload, result.id)
      return result
    } finally {
      this.running.delete(upload)
    }
  }

  /** `cloudId` is missing when the service refused the upload. */
  private answered(upload: Upload, cloudId?: string) {
    upload.openCount--
    if (cloudId) upload.ownIds.push(cloudId)
    const isOver = upload.openCount === 0 && !upload.lateIds.length
    this.store(this.uploads.value.filter((other) => !isOver || other !== upload))
  }

  /** Slots in which an upload may still turn up. */
  openSlotsGet(isCurrent: (account: string) => boolean): CloudSlot[] {
    return this.uploads.value.flatMap((upload) => {
      const { openCount, begunAt = 0, watched } = upload
      const isOpen = openCount > 0 && !this.running.has(upload) && Date.now() - begunAt < WATCH_MS
      return isOpen && watched && isCurrent(watched.account) ? [watched.cloud] : []
    })
  }

  /** Whether a cloud save is an upload that got no answer. From then on `isLate` knows it. */
  isUnanswered(slot: string, hash: string, cloudId: string): boolean {
    const upload = this.find(slot, hash)
    if (!upload || upload.ownIds.includes(cloudId)) return false
    if (upload.lateIds.includes(cloudId)) return true
    // The answer to a running upload may still come.
    if (!upload.openCount || this.running.has(upload)) return false
    upload.openCount--
    upload.lateIds.push(cloudId)
    this.store(this.uploads.value)
    return true
  }

  isLate(cloudId: string): boolean {
    return this.uploads.value.some(({ lateIds }) => lateIds.includes(cloudId))
  }

  /** The cloud save counts as usual: it was found while its copy was still waiting to be sent again. */
  arrivedInTime(cloudId: string) {
    const upload = this.uploads.value.find(({ lateIds }) => lateIds.includes(cloudId))
    if (!upload) return
    upload.lateIds = upload.lateIds.filter((id) => id !== cloudId)
    upload.ownIds.push(cloudId)
    this.store(this.uploads.value)
  }

  /** On a full disk the notes count until the program ends. */
  private store(uploads: Upload[]) {
    try {
      this.uploads.set(uploads)
    } catch (error) {
      saveWarn(`an upload cannot be noted: ${(error as Error).message}`)
    }
  }

  private find(slot: string, hash: string): Upload | undefined {
    return this.uploads.value.find((upload) => upload.slot === slot && upload.hash === hash)
  }
}
