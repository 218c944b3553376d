import { Check } from 'lucide-react'
import { useState } from 'react'
import type { Emulator, LaunchEmulator } from '../../../common/records'
import { serviceAnswerOrThrow } from '../../../common/serviceAnswer'
import { toastSuccess } from '../../kit/AppToasts'
import { PlainButton } from '../../kit/ComponentKit'
import { useUserEmulatorStore } from '../../state/emulators/UserEmulatorStore'
import { useBusyAction } from '../../state/loader/useBusyAction'
import { PathField } from '../paths/PathField'
import { userEmulatorChange } from '../userEmulatorChange'

interface CoreManagementProps {
  emulator: Emulator
  userEmulator: LaunchEmulator
  isExternallyManaged: boolean
}

/**
 * Switches between cores that Vantor installs and a cores folder that the player manages himself. Only RetroArch has
 * this choice.
 */
export function CoreManagement({ emulator, userEmulator, isExternallyManaged }: CoreManagementProps) {
  const [isBusy, run] = useBusyAction()
  const [unmatchedFiles, setUnmatchedFiles] = useState<string[]>([])
  const { syncAfterInstall, updateEmulator } = useUserEmulatorStore.getState()

  const coresSync = (changed: LaunchEmulator, folder: string) => {
    const catalogCores = (emulator.cores ?? []).filter((core) => core.os === userEmulator.os && core.enabled)
    return ipc.apiEmulator.externalRetroarchCoresSync(changed, folder, catalogCores)
  }
  const folderScan = async (folder: string) => {
    const { accessible, error } = await ipc.apiFileSystem.folderAccessCheck(folder)
    if (!accessible) throw new Error(error || 'The selected cores folder is not accessible.')
    const changed =
      folder === userEmulator.pathCores ? userEmulator : await userEmulatorChange(userEmulator, { pathCores: folder })
    const { matched, unmatchedFiles } = await coresSync(changed, folder)
    setUnmatchedFiles(unmatchedFiles)
    await syncAfterInstall()
    const unknown = unmatchedFiles.length > 0 ? ` ${unmatchedFiles.length} file(s) were not recognized.` : ''
    toastSuccess(`Found ${matched} RetroArch core(s).${unknown}`)
  }
  const folderChoose = async () => {
    const locations = await ipc.apiEmulator.resourceLocationsGet(userEmulator)
    const coresOwn = locations.find(({ type }) => type === 'cores')?.path
    const chosen = await ipc.apiFileSystem.folderSelectDialog({
      title: 'Select externally managed RetroArch cores folder',
      defaultPath: userEmulator.pathCores || coresOwn || `${userEmulator.path}/cores`,
    })
    if (chosen) await folderScan(chosen.folderPath)
  }
  const coresForget = async () => {
    const removals = userEmulator.cores.map(({ id }) => ipc.apiVantor.userEmulatorCoreDelete(id))
    for (const answer of await Promise.all(removals)) serviceAnswerOrThrow(answer)
  }
  const managedUse = async () => {
    // The cores that Vantor had installed are still in this folder, and are registered again.
    const locations = await ipc.apiEmulator.resourceLocationsGet(userEmulator)
    const folder = locations.find(({ type }) => type === 'coresInstalled')?.path ?? `${userEmulator.path}/cores`
    if (await ipc.apiFileSystem.folderExists(folder)) await coresSync({ ...userEmulator, pathCores: null }, folder)
    else await coresForget()
    updateEmulator(await userEmulatorChange(userEmulator, { pathCores: null }))
    setUnmatchedFiles([])
    await syncAfterInstall()
    toastSuccess('Managed RetroArch cores are enabled. External core files were not changed.')
  }

  return (
    <section className="kit-card flex flex-col gap-4 p-5">
      <div>
        <h2 className="font-semibold text-bright text-sm">Core management</h2>
        <p className="mt-1 text-compact text-steel">Choose who installs, updates, and removes RetroArch cores.</p>
      </div>
      <div className="grid gap-3 md:grid-cols-2">
        <ManagementChoice
          title="Managed by Vantor"
          text="Install, update, and remove cores from this page."
          isChosen={!isExternallyManaged}
          isDisabled={isBusy}
          onChoose={() => run(managedUse)}
        />
        <ManagementChoice
          title="Manage cores yourself"
          text="Select your own folder. Vantor will only scan and launch its cores."
          isChosen={isExternallyManaged}
          isDisabled={isBusy}
          onChoose={() => run(folderChoose)}
        />
      </div>
      {isExternallyManaged && (
        <>
          <PathField
            label="Your cores folder"
            value={userEmulator.pathCores}
            disabled={isBusy}
            onBrowse={() => run(folderChoose)}
          />
          <div className="flex flex-wrap items-center gap-x-4 gap-y-2 text-compact text-steel">
            <PlainButton disabled={isBusy} onClick={() => run(() => folderScan(userEmulator.pathCores!))}>
              {isBusy ? 'Scanning...' : 'Rescan cores'}
            </PlainButton>
            <span>This folder is externally managed. Vantor never changes or deletes its files.</span>
            {unmatchedFiles.length > 0 && (
              <span title={unmatchedFiles.join(', ')}>
                {unmatchedFiles.length} core file(s) were not recognized by the catalog.
              </span>
            )}
          </div>
        </>
      )}
    </section>
  )
}

interface ManagementChoiceProps {
  title: string
  text: string
  isChosen: boolean
  isDisabled: boolean
  onChoose: () => void
}

const ManagementChoice = ({ title, text, isChosen, isDisabled, onChoose }: ManagementChoiceProps) => (
  <button
    type="button"
    className="emulator-choice"
    aria-pressed={isChosen}
    disabled={isDisabled}
    onClick={isChosen ? undefined : onChoose}
  >
    <span className="min-w-0">
      <span className="block font-semibold text-bright text-compact">{title}</span>
      <span className="mt-0.5 block text-steel text-xs">{text}</span>
    </span>
    {isChosen && <Check size={17} className="shrink-0 text-accent" aria-hidden />}
  </button>
)
