import type { DeviceCode, Profile, Url } from '../records'
import type { ServiceAnswer } from '../serviceAnswer'

export interface AuthCalls {
  login(identifier: string, password: string): Promise<ServiceAnswer<AccessToken>>
  signup(name: string, email: string, password: string): Promise<ServiceAnswer<AccessToken>>
  deviceCodeCreate(): Promise<ServiceAnswer<DeviceCode>>
  deviceTokenPoll(deviceCode: string): Promise<ServiceAnswer<DeviceTokenAnswer>>
  passwordRequestCreate(email: string): Promise<ServiceAnswer<{ message: string }>>
  forgotPassword(email: string, token: string, password: string): Promise<ServiceAnswer<{ message: string }>>
  profileGet(): Promise<ServiceAnswer<Profile>>
  // `accountUpdate` and `profileImageUpload` throw when the service refuses.
  accountUpdate(changes: AccountChanges): Promise<Profile>
  profileImageUpload(image: ProfileImage): Promise<{ thumb: Url }>
  discordAccountLinkUrlGet(): Promise<ServiceAnswer<{ url: string }>>
}

export interface AccessToken {
  access_token: string
}

export type DeviceTokenAnswer = AccessToken | { status: 'pending'; interval: number } | { status: 'expired' }

export interface AccountChanges {
  name?: string
  tagline?: string | null
  nsfwEnabled?: boolean
  // Null takes the RetroAchievements account away.
  raUsername?: string | null
  raPassword?: string
}

export interface ProfileImage {
  buffer: Uint8Array | ArrayBuffer
  type?: string
  name?: string
}
