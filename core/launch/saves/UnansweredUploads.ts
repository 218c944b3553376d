// Uploads that got no answer. The service may store one much later, and it then stands in the cloud as the newest save,
// although the player has gone on since. Each belongs to a slot of the cloud, and so to one account.
import { JsonFile } from '../../files/JsonFile'

interface UnansweredUpload {
  slot: string
  /** Of the file as it was sent. */
  hash: string
  /** The cloud saves that it turned up as. */
  cloudIds: string[]
}

const LIST_MAX = 200

export class UnansweredUploads {
  private readonly uploads: JsonFile<UnansweredUpload[]>

  constructor(path: string) {
    this.uploads = new JsonFile(path, () => [])
  }

  /** Has to stand on the disk before the upload begins: the program may be ended while it runs. */
  begin(slot: string, hash: string) {
    if (!this.find(slot, hash)) this.uploads.set([...this.uploads.value, { slot, hash, cloudIds: [] }].slice(-LIST_MAX))
  }

  answered(slot: string, hash: string) {
    const answered = this.find(slot, hash)
    if (answered) this.uploads.set(this.uploads.value.filter((upload) => upload !== answered))
  }

  isKnown(cloudId: string): boolean {
    return this.uploads.value.some(({ cloudIds }) => cloudIds.includes(cloudId))
  }

  /** Whether a save of the cloud is one of these uploads. */
  recognise(slot: string, hash: string, cloudId: string): boolean {
    const upload = this.find(slot, hash)
    if (!upload) return false
    upload.cloudIds.push(cloudId)
    this.uploads.set(this.uploads.value)
    return true
  }

  private find(slot: string, hash: string): UnansweredUpload | undefined {
    return this.uploads.value.find((upload) => upload.slot === slot && upload.hash === hash)
  }
}
