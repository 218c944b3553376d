import { Circle, CircleCheck, Download, LoaderCircle, Settings2, Trash2 } from 'lucide-react'
import { JobType } from '../../../common/enumerations'
import type { EmulatorCore, LaunchCore, LaunchEmulator } from '../../../common/records'
import { serviceAnswerOrThrow } from '../../../common/serviceAnswer'
import { IconButton } from '../../kit/buttons/IconButton'
import { PlainButton } from '../../kit/ComponentKit'
import { launcherChoiceFields } from '../../state/emulators/launcherResolve'
import { useUserEmulatorStore } from '../../state/emulators/UserEmulatorStore'
import { useBusyAction } from '../../state/loader/useBusyAction'
import { useHistoryNavigate } from '../../state/navigation/useHistoryNavigate'
import { emulatorJobAdd } from '../emulatorJobs'
import { coreSystemsLabel } from './coreSystemsLabel'

interface EmulatorCoreCardProps {
  core: EmulatorCore
  /** The catalogue's core with its package for this computer; missing where there is none. */
  coreOffered?: EmulatorCore
  userEmulator: LaunchEmulator
  installedCore?: LaunchCore
  isInstallQueued: boolean
  isUninstallQueued: boolean
  /** The player manages the core files himself, so the card neither installs nor removes them. */
  isExternallyManaged: boolean
}

export function EmulatorCoreCard({
  core,
  coreOffered,
  userEmulator,
  installedCore,
  isInstallQueued,
  isUninstallQueued,
  isExternallyManaged,
}: EmulatorCoreCardProps) {
  const { navigate } = useHistoryNavigate()
  const [isAdding, run] = useBusyAction()
  const isPrimary = useIsPrimary(installedCore)
  const systems = coreSystemsLabel(core) || core.core
  const isInstalling = isInstallQueued || (isAdding && !installedCore)

  const install = (chosen: EmulatorCore) =>
    run(() =>
      emulatorJobAdd({
        type: JobType.EMULATOR_CORE_INSTALL,
        systemCode: null,
        options: { core: chosen, userEmulator },
      }),
    )
  const uninstall = () =>
    run(() =>
      emulatorJobAdd({
        type: JobType.EMULATOR_CORE_UNINSTALL,
        systemCode: null,
        options: { userEmulatorCore: installedCore },
      }),
    )

  return (
    <article className="kit-card emulator-core" data-installed={installedCore ? true : undefined}>
      <div className="flex items-baseline justify-between gap-3">
        <h2 className="max-w-3/4 shrink-0 truncate font-semibold text-bright text-sm" title={core.title}>
          {core.title}
        </h2>
        <span className="truncate text-steel text-xs" title={systems}>
          {systems}
        </span>
      </div>
      <div className="flex min-h-8 items-center gap-2">
        {installedCore && <PrimaryCheck core={installedCore} isPrimary={isPrimary} />}
        {installedCore?.updateAvailable && !isExternallyManaged && (
          <PlainButton
            size="small"
            disabled={isInstalling || isAdding}
            title="Download and install the latest core package"
            onClick={() => install(core)}
          >
            {isInstalling ? 'Updating...' : 'Update available'}
          </PlainButton>
        )}
        {installedCore && (
          <PlainButton
            size="small"
            title="Configure core"
            onClick={() => navigate(`/settings/emulators/core?id=${installedCore.id}`)}
          >
            <Settings2 size={14} aria-hidden /> Configure
          </PlainButton>
        )}
        {installedCore && !isExternallyManaged && (
          <IconButton
            label="Uninstall core"
            className="ml-auto"
            disabled={isUninstallQueued || isAdding}
            onClick={uninstall}
          >
            {isUninstallQueued ? <LoaderCircle className="animate-spin" aria-hidden /> : <Trash2 aria-hidden />}
          </IconButton>
        )}
        {!installedCore && !isExternallyManaged && coreOffered && (
          <PlainButton size="small" disabled={isInstalling} onClick={() => install(coreOffered)}>
            <Download size={14} aria-hidden /> {isInstalling ? 'Installing...' : 'Install'}
          </PlainButton>
        )}
      </div>
    </article>
  )
}

/** Whether the core is the player's choice for at least one system. */
const useIsPrimary = (core: LaunchCore | undefined) =>
  useUserEmulatorStore(({ launcherChoiceBySystem }) =>
    Object.values(launcherChoiceBySystem)
      .map(launcherChoiceFields)
      .some(
        ({ userEmulatorCoreId, userEmulatorId }) =>
          core !== undefined && userEmulatorCoreId === core.id && userEmulatorId === core.userEmulatorId,
      ),
  )

function PrimaryCheck({ core, isPrimary }: { core: LaunchCore; isPrimary: boolean }) {
  const [isBusy, run] = useBusyAction()
  const primarySet = async () => {
    serviceAnswerOrThrow(await ipc.apiVantor.userEmulatorCoreUpdate(core.id, { primary: true }))
    await useUserEmulatorStore.getState().syncAfterInstall()
  }
  return (
    <PlainButton
      size="small"
      aria-pressed={isPrimary}
      disabled={isBusy}
      title={isPrimary ? 'This is the selected core' : 'Click to select this core'}
      onClick={() => {
        if (!isPrimary) void run(primarySet)
      }}
    >
      {isPrimary ? <CircleCheck size={14} aria-hidden /> : <Circle size={14} aria-hidden />}
      Primary
    </PlainButton>
  )
}
