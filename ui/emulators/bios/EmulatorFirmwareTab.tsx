import { BiosStatus } from '../../../common/enumerations'
import type { LaunchEmulator } from '../../../common/records'
import { platformDirname } from '../../kit/format/platformDirname'
import { EmulatorPathEditor } from '../paths/EmulatorPathEditor'
import type { BadgeTone } from '../StatusBadge'
import { BiosStatusLine } from './BiosStatusLine'
import { firmwareSystemsOf } from './emulatorBios'
import { FirmwareInstall } from './FirmwareInstall'
import { SystemFiles } from './SystemFiles'
import { useBiosCheck } from './useBiosCheck'

const TEXTS: Record<BiosStatus, { text: string; tone: BadgeTone }> = {
  [BiosStatus.COMPLETE]: { text: 'Required firmware files are present', tone: 'ok' },
  [BiosStatus.PARTIAL]: { text: 'Required firmware files are incomplete', tone: 'warn' },
  [BiosStatus.MISSING]: { text: 'Firmware files not found', tone: 'err' },
  [BiosStatus.NOT_CHECKED]: { text: 'Firmware path not set', tone: 'err' },
  [BiosStatus.NOT_REQUIRED]: { text: 'Firmware not required', tone: 'muted' },
}

/**
 * The tab "Firmware" of PS3 and PS Vita emulators, which install the console's system software before they start a
 * game.
 */
export function EmulatorFirmwareTab({ userEmulator }: { userEmulator: LaunchEmulator }) {
  const systemCodes = firmwareSystemsOf(userEmulator.emulator?.systemEmulators)
  const { status, checks, isVerifying } = useBiosCheck(userEmulator, {
    systemCodes,
    folderGet: firmwareFolderOf,
    isStored: true,
  })
  const statusShown = status ?? userEmulator.biosStatus ?? BiosStatus.NOT_CHECKED
  const isComplete = statusShown === BiosStatus.COMPLETE && Boolean(userEmulator.pathBios?.trim())
  if (systemCodes.length === 0) return null
  return (
    <div className="flex max-w-3xl flex-col gap-4">
      <section className="kit-card p-5">
        <EmulatorPathEditor userEmulator={userEmulator} fields={['pathBios']} />
      </section>
      <section className="kit-card px-5 py-4">
        {isComplete ? (
          <FirmwareInstall userEmulator={userEmulator} />
        ) : (
          <BiosStatusLine
            status={statusShown}
            {...(TEXTS[statusShown] ?? { text: 'Unknown status', tone: 'muted' })}
            verifyingText={isVerifying && 'Verifying firmware files...'}
          />
        )}
      </section>
      <SystemFiles kind="Firmware" systemCodes={systemCodes} checks={checks} />
    </div>
  )
}

/** `pathBios` may be the firmware package itself instead of its folder. */
function firmwareFolderOf({ pathBios }: LaunchEmulator): string | null {
  const path = pathBios?.trim()
  if (!path) return null
  return path.toLowerCase().endsWith('.pup') ? platformDirname(path, ipc.platform) : path
}
