import type { EnumerationValue } from './EnumerationValue'

// WEB is the in-app emulator, which runs in the page whatever the computer.
export const OsType = {
  WIN: 'WIN',
  LINUX: 'LINUX',
  MAC: 'MAC',
  WEB: 'WEB',
} as const
export type OsType = EnumerationValue<typeof OsType>

// The running platform's own name, as an OsType.
export const PlatformOsMap: Readonly<Record<string, OsType | undefined>> = {
  win32: OsType.WIN,
  linux: OsType.LINUX,
  darwin: OsType.MAC,
  web: OsType.WEB,
}

// Folder names of the release feed, and the platform words of the update policy.
export const PlatformFolderName = {
  DARWIN: 'mac',
  WIN32: 'win',
  LINUX: 'linux',
} as const
export type PlatformFolderName = EnumerationValue<typeof PlatformFolderName>
