/*
 * Offers a single button that queues a registration job for the web emulator. The click goes
 * through `useBusyAction`, and `useInstallWork` follows the work by the emulator's id, so the
 * button reflects both.
 */
import { JobType } from '../../common/enumerations'
import type { Emulator } from '../../common/records'
import { ActionButton } from '../kit/ComponentKit'
import { emulatorJobAdd, useInstallWork } from './emulatorJobs'
import { InstallFacts, InstallPanel } from './InstallPanel'
import { useBusyAction } from './useBusyAction'
import type { InstallTarget } from './useInstallTarget'

/** The emulator inside this program has nothing to download: it is only registered. */
export function WebEmulatorRegister({ emulator, paths }: { emulator: Emulator; paths: InstallTarget['paths'] }) {
  const { isUnderWay } = useInstallWork(emulator.id)
  const [isAdding, run] = useBusyAction()
  // Either one is enough to show the button as loading: the adding of the job, or work on this
  // emulator that was already under way when the panel opened.
  const isRegistering = isAdding || isUnderWay
  // The paths are spread beside `emulator` in the options. While they are missing the button is
  // disabled.
  const register = () =>
    emulatorJobAdd({ type: JobType.EMULATOR_REGISTER, systemCode: null, options: { emulator, ...paths } })
  return (
    <InstallPanel text={`${emulator.title} is a web-based emulator. Click below to register it.`}>
      <ActionButton loading={isRegistering} disabled={!paths} onClick={() => run(register)}>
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
