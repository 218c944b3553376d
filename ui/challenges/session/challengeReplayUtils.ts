import type { LaunchCore } from '../../webEmulator/session/WebEmulatorSession'

/** Cores that record the player's input. */
const REPLAY_CORES = ['fceumm', 'genesis_plus_gx', 'snes9x']

export const CORE_UPDATE_FOR_REPLAY_MESSAGE =
  'A newer emulator core is available. Update it from Emulators, then play this challenge again so your run can be recorded.'

const isReplayCore = (coreKey: string): boolean => REPLAY_CORES.includes(coreKey.toLowerCase())

/** Replays are sent for a whole stage, so nothing is recorded when one of its cores cannot do it. */
export const allReplayCores = (coreKeys: readonly string[]): boolean =>
  coreKeys.length > 0 && coreKeys.every(isReplayCore)

/** The service plays a replay in the newest core, which must be the one that recorded it. */
export const coreNeedsUpdateForReplay = (core: LaunchCore | null, revisionMin: number): boolean =>
  !core ||
  core.updateAvailable ||
  core.packageRevision < core.catalogPackageRevision ||
  core.packageRevision < revisionMin
