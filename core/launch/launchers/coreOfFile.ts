import type { LaunchCore, UserFile } from '../../../common/records'

const runs = (core: LaunchCore, systemCode: string) =>
  core.emulatorCore?.systemEmulatorCores?.some(({ system }) => system?.code === systemCode)

/** The core that runs a game file: the one chosen for the file, or the primary one as far as it knows the system. */
export function coreOfFile(
  cores: readonly LaunchCore[],
  { systemCode, overrideUserEmulatorCoreId }: Pick<UserFile, 'systemCode' | 'overrideUserEmulatorCoreId'>,
): LaunchCore | null {
  const chosen = overrideUserEmulatorCoreId && cores.find(({ id }) => id === overrideUserEmulatorCoreId)
  if (chosen) return chosen
  const primary = cores.find((core) => core.primary) ?? cores[0] ?? null
  if (!primary || !systemCode || !primary.emulatorCore?.systemEmulatorCores?.length) return primary
  return runs(primary, systemCode) ? primary : (cores.find((core) => runs(core, systemCode)) ?? primary)
}
