// Uploads that got no answer. The service may store one much later, and it then stands in the cloud as the newest save,
// although the player has gone on since. Each belongs to a slot of the cloud, and so to one account.
import { JsonFile } from '../../files/JsonFile'

interface Upload {
  slot: string
  /** Of the file as it was sent. */
  hash: string
  /** How many times it was sent without an answer. */
  openCount: number
  /** The cloud saves that count: each was answered, or found in time. */
  ownIds: string[]
  /** Those that turned up late. */
  lateIds: string[]
}

const LIST_MAX = 200

export class UnansweredUploads {
  private readonly uploads: JsonFile<Upload[]>

  constructor(path: string) {
    this.uploads = new JsonFile(path, () => [])
  }

  /** Has to stand on the disk before the upload begins: the program may be ended while it runs. */
  begin(slot: string, hash: string) {
    const upload = this.find(slot, hash) ?? { slot, hash, openCount: 0, ownIds: [], lateIds: [] }
    upload.openCount++
    this.uploads.set([...this.uploads.value.filter((other) => other !== upload), upload].slice(-LIST_MAX))
  }

  /** Without an id, the service has refused it. */
  answered(slot: string, hash: string, cloudId?: string) {
    const upload = this.find(slot, hash)
    if (!upload) return
    upload.openCount--
    if (cloudId) upload.ownIds.push(cloudId)
    const isOver = upload.openCount === 0 && !upload.lateIds.length
    this.uploads.set(this.uploads.value.filter((other) => !isOver || other !== upload))
  }

  /** Whether a save of the cloud is an upload whose answer never came. It is known as a late one from then on. */
  isUnanswered(slot: string, hash: string, cloudId: string): boolean {
    const upload = this.find(slot, hash)
    if (!upload || upload.ownIds.includes(cloudId)) return false
    if (upload.lateIds.includes(cloudId)) return true
    if (!upload.openCount) return false
    upload.openCount--
    upload.lateIds.push(cloudId)
    this.uploads.set(this.uploads.value)
    return true
  }

  isLate(cloudId: string): boolean {
    return this.uploads.value.some(({ lateIds }) => lateIds.includes(cloudId))
  }

  /** It was found while the copy still waited: only the answer was lost. */
  arrivedInTime(cloudId: string) {
    const upload = this.uploads.value.find(({ lateIds }) => lateIds.includes(cloudId))
    if (!upload) return
    upload.lateIds = upload.lateIds.filter((id) => id !== cloudId)
    upload.ownIds.push(cloudId)
    this.uploads.set(this.uploads.value)
  }

  private find(slot: string, hash: string): Upload | undefined {
    return this.uploads.value.find((upload) => upload.slot === slot && upload.hash === hash)
  }
}
