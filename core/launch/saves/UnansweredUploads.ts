// Notes uploads that got no answer. The service may store one much later: it is then the newest cloud save, although
// the player has continued since. A slot of the cloud belongs to one account, and so does each upload.
import { JsonFile } from '../../files/JsonFile'

interface Upload {
  slot: string
  /** The hash of the uploaded file. */
  hash: string
  /** How many attempts got no answer. */
  openCount: number
  /** Cloud saves with this content that count as usual: the service confirmed them, or they were found in time. */
  ownIds: string[]
  /** Cloud saves with this content that the service stored late. */
  lateIds: string[]
}

const LIST_MAX = 200

export class UnansweredUploads {
  private readonly uploads: JsonFile<Upload[]>

  constructor(path: string) {
    this.uploads = new JsonFile(path, () => [])
  }

  /** Call it before the upload begins: the program may be killed while it runs. */
  begin(slot: string, hash: string) {
    const upload = this.find(slot, hash) ?? { slot, hash, openCount: 0, ownIds: [], lateIds: [] }
    upload.openCount++
    this.uploads.set([...this.uploads.value.filter((other) => other !== upload), upload].slice(-LIST_MAX))
  }

  /** `cloudId` is missing when the service refused the upload. */
  answered(slot: string, hash: string, cloudId?: string) {
    const upload = this.find(slot, hash)
    if (!upload) return
    upload.openCount--
    if (cloudId) upload.ownIds.push(cloudId)
    const isOver = upload.openCount === 0 && !upload.lateIds.length
    this.uploads.set(this.uploads.value.filter((other) => !isOver || other !== upload))
  }

  /** Whether a cloud save is an upload that got no answer. From then on `isLate` knows it. */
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

  /** The cloud save counts as usual: it was found while its copy was still waiting to be sent again. */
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
