import { existsSync, mkdirSync, renameSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'

// What a browser offers on web pages has no place in a program's window: to keep passwords, to translate, to fill in.
const PREFERENCES = {
  credentials_enable_service: false,
  profile: { password_manager_enabled: false },
  translate: { enabled: false },
  autofill: { profile_enabled: false, credit_card_enabled: false },
}

/** The browser takes the preferences of a new profile from here, and keeps them itself from then on. */
export function preferencesWrite(profileFolder: string) {
  const folder = join(profileFolder, 'Default')
  const path = join(folder, 'Preferences')
  if (existsSync(path)) return
  mkdirSync(folder, { recursive: true, mode: 0o700 })
  // On a full disk, half a file would count as the profile's own from then on.
  writeFileSync(`${path}.new`, JSON.stringify(PREFERENCES))
  renameSync(`${path}.new`, path)
}
