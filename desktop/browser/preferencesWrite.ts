import { existsSync, mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { pathRenameSync } from '../../core/files/heldPaths'

// Turns off the browser's offers on web pages: saving passwords, translating, filling in forms.
const PREFERENCES = {
  credentials_enable_service: false,
  profile: { password_manager_enabled: false },
  translate: { enabled: false },
  autofill: { profile_enabled: false, credit_card_enabled: false },
}

/**
 * Writes the preferences of a new profile. The browser reads them at its first start and owns the file from then on.
 */
export function preferencesWrite(profileFolder: string) {
  const folder = join(profileFolder, 'Default')
  const path = join(folder, 'Preferences')
  if (existsSync(path)) return
  mkdirSync(folder, { recursive: true, mode: 0o700 })
  // A file cut off by a full disk would never be written again, as it exists.
  writeFileSync(`${path}.new`, JSON.stringify(PREFERENCES))
  pathRenameSync(`${path}.new`, path)
}
