// Identifies the account to which data on this computer belongs. Until the service has told the account's id, the hash
// of the session token takes its place.
import { createHash } from 'node:crypto'
import type { Profile } from '../../common/records'
import { isServiceFailure, type ServiceAnswer } from '../../common/serviceAnswer'
import { JsonFile } from '../files/JsonFile'
import { loggerGet } from '../system/LoggerApi'
import type { BaseApi } from './BaseApi'

const SESSIONS_KEPT = 50

export class AccountNames {
  private readonly idsByToken: JsonFile<Record<string, string>>

  constructor(
    private readonly base: Pick<BaseApi, 'authTokenGet' | '_apiGet'>,
    path: string,
  ) {
    this.idsByToken = new JsonFile(path, () => ({}))
  }

  /** Null when nobody is signed in. */
  currentGet(): string | null {
    const tokenHash = this.tokenHashGet()
    return tokenHash && this.nameOf(tokenHash)
  }

  /** Whether the service has told the id of the account that is signed in. */
  get isIdKnown(): boolean {
    return Boolean(this.idsByToken.value[this.tokenHashGet() ?? ''])
  }

  isCurrent(account: string): boolean {
    return this.nameOf(account) === this.currentGet()
  }

  areSame(one: string, other: string): boolean {
    return one === other || this.nameOf(one) === this.nameOf(other)
  }

  /**
   * Asks the service for the account's id once in each session. Data that were marked with the token's hash stay known.
   */
  async idLearn(): Promise<boolean> {
    const tokenHash = this.tokenHashGet()
    if (!tokenHash || this.idsByToken.value[tokenHash]) return false
    const profile = (await this.base._apiGet('/account/profile')) as ServiceAnswer<Profile>
    if (isServiceFailure(profile) || !profile?.id) return false
    const rest = Object.entries(this.idsByToken.value).slice(1 - SESSIONS_KEPT)
    try {
      this.idsByToken.set(Object.fromEntries([...rest, [tokenHash, profile.id]]))
    } catch (error) {
      loggerGet().warn(`The account of this session cannot be noted: ${(error as Error).message}`)
    }
    return true
  }

  private nameOf(account: string): string {
    return this.idsByToken.value[account] ?? account
  }

  private tokenHashGet(): string | null {
    const token = this.base.authTokenGet()
    return token && createHash('sha256').update(token).digest('hex')
  }
}
