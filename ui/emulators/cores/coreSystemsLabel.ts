interface CoreWithSystems {
  systemEmulatorCores?: readonly { system?: { code?: string; title?: string } | null }[] | null
}

/** The codes of the systems that a core runs, as in "GB, GBC". */
export function coreSystemsLabel(core: CoreWithSystems | null | undefined): string {
  const names = (core?.systemEmulatorCores ?? []).flatMap(({ system }) => system?.code || system?.title || [])
  return [...new Set(names)].sort((one, other) => one.localeCompare(other)).join(', ')
}
