import type { JobRequest } from './records'

/** Requests with the same id are the same job: what is not named here does not tell two of them apart. */
export function jobIdGet({ id, type, systemCode, options = {} }: JobRequest): string {
  if (id) return id
  const { folderId, pcScanMode, emulatorId, emulator, userEmulator, core, userEmulatorCore, gameId } = options
  const records = [emulator, userEmulator, core, userEmulatorCore].map((record) => record?.id)
  return [type, systemCode, folderId, pcScanMode, emulatorId, ...records, gameId].filter(Boolean).join('_')
}
