import type { Credentials } from '../../common/channel/localStorage'
import type { RaUserAnswer } from '../../common/channel/vantor/achievements'
import type { RaLookup } from '../../common/records'
import type { ServiceAnswer } from '../../common/serviceAnswer'
import type { LocalStorageApi } from '../stores/LocalStorageApi'
import type { BaseApi } from './BaseApi'

export interface PatchTarget {
  hash?: string
  raGameId?: number | null
}

/** What the service looks up at RetroAchievements with the account that the player has saved. */
export class RetroAchievementsAccount {
  constructor(
    private readonly base: Pick<BaseApi, '_apiGet' | '_apiPost'>,
    private readonly store: Pick<LocalStorageApi, 'credentialsGet'>,
  ) {}

  credentialsGet(): Required<Credentials>['retroAchievements'] {
    const { username = '', password = '' } = this.store.credentialsGet().retroAchievements ?? {}
    return { username: username.trim(), password: password.trim() }
  }

  /** Asks the service only when a RetroAchievements user name is saved. */
  async userGet<T>(path: string, query: object): Promise<RaUserAnswer<T>> {
    return this.userCall((raUsername) => this.base._apiGet(path, { ...query, raUsername }))
  }

  async userPost<T>(path: string, body: object): Promise<RaUserAnswer<T>> {
    return this.userCall((raUsername) => this.base._apiPost(path, { ...body, raUsername }))
  }

  /** Has the service fetch achievement data that it lacks for the game. It does so in the background. */
  async lookUp(path: string, target: PatchTarget): Promise<ServiceAnswer<RaLookup>> {
    const answer = (await this.base._apiGet(path, target)) as Partial<RaLookup> | null
    this.patchHydrateSchedule({ raGameId: answer?.raGameId, ...target })
    return answer as ServiceAnswer<RaLookup>
  }

  patchHydrateSchedule({ hash, raGameId }: PatchTarget) {
    const { username: raUsername, password: raPassword } = this.credentialsGet()
    if (!raUsername || !raPassword || !(hash || raGameId)) return
    // Not awaited and not reported: after a failure the next look-up asks again.
    void this.base._apiPost('/retro-achievements/patch-hydrate', { hash, raGameId, raUsername, raPassword })
  }

  private async userCall<T>(send: (raUsername: string) => Promise<unknown>): Promise<RaUserAnswer<T>> {
    const { username } = this.credentialsGet()
    return username ? ((await send(username)) as RaUserAnswer<T>) : { noCredentials: true }
  }
}
