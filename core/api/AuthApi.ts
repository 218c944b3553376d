import type { AccountChanges, AuthCalls, ProfileImage } from '../../common/channel/auth'
import type { ServiceOf } from '../../common/channel/ChannelCalls'
import type { DeviceCode, Profile, Url } from '../../common/records'
import { type ServiceAnswer, throwIfApiError } from '../../common/serviceAnswer'
import { formUpload } from './formUpload'
import { accountTable } from './table/accountTable'
import { serviceClientOf } from './table/ServiceClient'

/** The player's account. Signing in returns a session token, which the UI stores. */
export class AuthApi extends serviceClientOf(accountTable) implements ServiceOf<AuthCalls> {
  throwIfApiError(answer: unknown) {
    throwIfApiError(answer)
  }

  deviceCodeCreate(): Promise<ServiceAnswer<DeviceCode>> {
    const body = { clientName: this.apiBase.computerName }
    return this.apiBase._apiPost('/auth/device/code', body) as Promise<ServiceAnswer<DeviceCode>>
  }

  async accountUpdate(changes: AccountChanges): Promise<Profile> {
    const answer = await this.apiBase._apiPut('/account/update', changes)
    this.throwIfApiError(answer)
    return answer as Profile
  }

  async profileImageUpload({ buffer, type, name }: ProfileImage): Promise<{ thumb: Url }> {
    const form = new FormData()
    const image = new Blob([buffer as ArrayBuffer], { type: type || 'application/octet-stream' })
    form.append('file', image, name || 'profile-image')
    const { isSuccess, answer } = await formUpload(this.apiBase, '/account/profile/avatar', form)
    if (!isSuccess) throw new Error(String(answer.message || 'Failed to upload profile image'))
    return answer as { thumb: Url }
  }
}
