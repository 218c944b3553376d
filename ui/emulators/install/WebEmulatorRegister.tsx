/*
 * Shows the panel with a single button that builds the registration of an emulator and adds it to
 * the job queue.
 */
import type { Emulator } from '../../../common/records'
import { ActionButton } from '../../kit/ComponentKit'
import { useBusyAction } from '../../state/loader/useBusyAction'
import { emulatorJobAdd, useInstallWork, webEmulatorRegistration } from '../emulatorJobs'
import { InstallFacts, InstallPanel } from './InstallPanel'

/** Registers the in-app emulator, which needs no download. */
export function WebEmulatorRegister({ emulator }: { emulator: Emulator }) {
  const { isUnderWay } = useInstallWork(emulator.id)
  const [isAdding, run] = useBusyAction()
  // isAdding covers the building and queueing of the request, isUnderWay the work reported for
  // this emulator. Joined, they keep the button in its loading state across both, with no gap that
  // depends on one of them alone.
  const isRegistering = isAdding || isUnderWay
  const register = async () => emulatorJobAdd(await webEmulatorRegistration(emulator))
  return (
    <InstallPanel text={`${emulator.title} is a web-based emulator. Click below to register it.`}>
      <ActionButton loading={isRegistering} onClick={() => run(register)}>
        {isRegistering ? 'Registering emulator...' : 'Register Emulator'}
      </ActionButton>
      <InstallFacts
        title="What Gets Installed"
        facts={[
          `${emulator.title} will be registered as a web-based emulator`,
          'No files will be downloaded - this emulator runs in your web browser',
        ]}
      />
    </InstallPanel>
  )
}
