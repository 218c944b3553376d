import type { Challenge, Id } from '../../../common/records'
import { challengeSetLoad } from '../../state/challenges/ChallengeSetsStore'
import { challengeStateDownload } from '../../webEmulator/session/challengeStateDownload'

/** Downloads each state from which a challenge starts once. One that has failed is tried again. */
export class StartingStates {
  private readonly downloads = new Map<Id, Promise<Blob>>()

  constructor(private readonly setId: Id | null) {}

  async get({ id, urlState }: Pick<Challenge, 'id' | 'urlState'>): Promise<Blob> {
    if (!urlState) throw new Error('This challenge has no starting state.')
    const download = this.downloads.get(id) ?? challengeStateDownload(urlState, () => this.addressRenew(id))
    this.downloads.set(id, download)
    try {
      return await download
    } catch (error) {
      this.downloads.delete(id)
      throw error
    }
  }

  /** The signed address that came with the set has run out. */
  private async addressRenew(challengeId: Id): Promise<string | null | undefined> {
    const { stages } = await challengeSetLoad(this.setId!, { force: true })
    return (stages ?? []).flatMap(({ challenges }) => challenges).find(({ id }) => id === challengeId)?.urlState
  }
}
