import { useEffect, useState } from 'react'
import type { EmulatorFirmwareStatus } from '../../../common/channel/emulator'
import { BiosStatus } from '../../../common/enumerations'
import type { Id, LaunchEmulator } from '../../../common/records'
import { ActionButton } from '../../kit/ComponentKit'
import { BiosStatusLine } from './BiosStatusLine'

type Install = ReturnType<typeof ipc.apiEmulator.emulatorFirmwareInstall>

/** Firmware installs that still run, by user emulator. They go on when the tab closes, and show again when it opens. */
const installsUnderWay = new Map<Id, Install>()

/**
 * Shown once the firmware package was found: whether the emulator has installed it, and the button that installs it.
 */
export function FirmwareInstall({ userEmulator }: { userEmulator: LaunchEmulator }) {
  const [firmware, setFirmware] = useState<EmulatorFirmwareStatus>()
  const [isInstalling, setIsInstalling] = useState(false)
  const [error, setError] = useState('')
  const { id, path, pathBios, emulator } = userEmulator
  const name = emulator?.title || emulator?.path || 'emulator'

  // biome-ignore lint/correctness/useExhaustiveDependencies: nothing else of the record changes the answer.
  useEffect(() => {
    let isCurrent = true
    setFirmware(undefined)
    setError('')
    ipc.apiEmulator.emulatorFirmwareStatus(userEmulator).then(
      (status) => isCurrent && setFirmware(status),
      (reason) => {
        console.error('[FirmwareInstall] The firmware could not be looked at:', reason)
        if (isCurrent) setError('Unable to verify installed firmware status.')
      },
    )
    const underWay = installsUnderWay.get(id)
    if (underWay) void installFollow(underWay)
    return () => {
      isCurrent = false
    }
  }, [id, path, pathBios])

  const install = () => {
    const started = ipc.apiEmulator.emulatorFirmwareInstall(userEmulator)
    installsUnderWay.set(id, started)
    void installFollow(started)
  }
  const installFollow = async (started: Install) => {
    setIsInstalling(true)
    setError('')
    try {
      const { success, message } = await started
      if (!success) setError(message || 'Failed to install firmware.')
      else setFirmware(await ipc.apiEmulator.emulatorFirmwareStatus(userEmulator))
    } catch (reason) {
      console.error('[FirmwareInstall] The firmware was not installed:', reason)
      setError('Failed to install firmware.')
    } finally {
      if (installsUnderWay.get(id) === started) installsUnderWay.delete(id)
      setIsInstalling(false)
    }
  }

  return (
    <div className="flex flex-col items-start gap-4">
      {firmware ? (
        firmware.installed ? (
          <BiosStatusLine status={BiosStatus.COMPLETE} text={`Firmware is installed in ${name}.`} tone="ok" />
        ) : (
          <BiosStatusLine
            status={BiosStatus.PARTIAL}
            text={`Firmware files are present but not installed in ${name}.`}
            tone="warn"
          />
        )
      ) : (
        !error && (
          <BiosStatusLine
            status={BiosStatus.NOT_CHECKED}
            text={`Checking whether firmware is installed in ${name}...`}
            tone="muted"
          />
        )
      )}
      {firmware && !firmware.installed && (
        <ActionButton loading={isInstalling} disabled={!firmware.packageReady} onClick={install}>
          {isInstalling ? 'Installing firmware…' : 'Install Firmware'}
        </ActionButton>
      )}
      {error && (
        <p role="alert" className="emulator-tone text-compact" data-tone="err">
          {error}
        </p>
      )}
    </div>
  )
}
