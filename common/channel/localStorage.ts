import type { Id } from '../records'

export interface LocalStorageCalls {
  // Undefined when nothing is stored under the key.
  get(key: string): Promise<unknown>
  set(key: string, value: unknown): Promise<void>
  remove(key: string): Promise<void>
  credentialsGet(): Promise<Credentials>
  credentialsPathGet(): Promise<string>
  credentialsSet(credentials: Credentials): Promise<void>
  credentialSet<Key extends keyof Credentials>(key: Key, value: Credentials[Key]): Promise<void>
  credentialRemove(key: keyof Credentials): Promise<void>
}

// What players have saved for outside services.
export interface Credentials {
  // Of the player who is signed in.
  retroAchievements?: RaCredentials
  // Of all who use this computer, by the id of their account.
  retroAchievementsByAccount?: Record<Id, RaCredentials>
  igdb?: { clientId: string; clientSecret: string }
}

export interface RaCredentials {
  username: string
  // The web API key.
  password: string
}
