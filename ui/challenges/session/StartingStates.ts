import type { Challenge, Id } from '../../../common/records'
import { challengeStateDownload } from '../../webEmulator/session/challengeStateDownload'

/** Downloads each state from which a challenge starts once. One that has failed is tried again. */
export class StartingStates {
  private readonly downloads = new Map<Id, Promise<Blob>>()

  async get({ id, urlState }: Pick<Challenge, 'id' | 'urlState'>): Promise<Blob> {
    if (!urlState) throw new Error('This challenge has no starting state.')
    const download = this.downloads.get(id) ?? challengeStateDownload(urlState)
    this.downloads.set(id, download)
    try {
      return await download
    } catch (error) {
      this.downloads.delete(id)
      throw error
    }
  }
}
