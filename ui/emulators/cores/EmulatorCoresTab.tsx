import { useState } from 'react'
import { useSearchParams } from 'react-router'
import type { Emulator, EmulatorCore, LaunchEmulator } from '../../../common/records'
import { EmptyState } from '../../kit/EmptyState'
import { useUserEmulatorStore } from '../../state/emulators/UserEmulatorStore'
import { useJobQueueInfo } from '../../state/jobs/JobQueueStore'
import { coreIdsInWork } from '../emulatorJobs'
import { isRetroArch } from '../emulatorKinds'
import { CoreManagement } from './CoreManagement'
import { coreSystemsLabel } from './coreSystemsLabel'
import { EmulatorCoreCard } from './EmulatorCoreCard'
import { installedCoreOf } from './installedCoreOf'

interface EmulatorCoresTabProps {
  emulator: Emulator
  userEmulator: LaunchEmulator
}

/** The tab "Cores" of a core front-end. */
export function EmulatorCoresTab({ emulator, userEmulator }: EmulatorCoresTabProps) {
  // The hint beside PLAY links here with the core that the game needs.
  const [query] = useSearchParams()
  const [search, setSearch] = useState(query.get('search') ?? '')
  const work = coreIdsInWork(useJobQueueInfo().jobs)
  const offered = useUserEmulatorStore((state) => state.availableEmulators.find(({ id }) => id === emulator.id))?.cores
  const isExternallyManaged = isRetroArch(emulator) && Boolean(userEmulator.pathCores?.trim())
  const cores = coresShown(emulator, userEmulator, search, isExternallyManaged)
  return (
    <div className="flex flex-col gap-5">
      {isRetroArch(emulator) && (
        <CoreManagement emulator={emulator} userEmulator={userEmulator} isExternallyManaged={isExternallyManaged} />
      )}
      <input
        type="search"
        className="kit-input max-w-80"
        placeholder="Search cores..."
        aria-label="Search cores"
        value={search}
        onChange={(event) => setSearch(event.target.value)}
      />
      {cores.length === 0 && <EmptyState title={emptyText(search, isExternallyManaged)} />}
      <div className="grid grid-cols-[repeat(auto-fill,minmax(340px,1fr))] gap-3">
        {cores.map((core) => (
          <EmulatorCoreCard
            key={core.id}
            core={core}
            coreOffered={offered?.find(({ id }) => id === core.id)}
            userEmulator={userEmulator}
            installedCore={installedCoreOf(core.id, userEmulator)}
            isInstallQueued={work.installing.includes(core.id)}
            isUninstallQueued={work.uninstalling.includes(core.id)}
            isExternallyManaged={isExternallyManaged}
          />
        ))}
      </div>
    </div>
  )
}

function coresShown(
  emulator: Emulator,
  { os, cores }: LaunchEmulator,
  search: string,
  isExternallyManaged: boolean,
): EmulatorCore[] {
  const text = search.toLowerCase()
  return (emulator.cores ?? [])
    .filter((core) => core.os === os && core.enabled)
    .filter(({ id }) => !isExternallyManaged || cores.some(({ coreId }) => coreId === id))
    .filter((core) =>
      [core.title, core.core, coreSystemsLabel(core)].some((name) => name?.toLowerCase().includes(text)),
    )
    .sort((one, other) => one.title.localeCompare(other.title))
}

function emptyText(search: string, isExternallyManaged: boolean): string {
  if (search) return 'No cores found matching your search.'
  return isExternallyManaged
    ? 'No recognized cores were found. Choose Rescan cores after adding core files.'
    : 'No cores available.'
}
