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

// What the player has saved for outside services.
export interface Credentials {
  retroAchievements?: { username: string; password: string }
  igdb?: { clientId: string; clientSecret: string }
}
