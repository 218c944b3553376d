import { Download } from 'lucide-react'
import { JobType } from '../../../common/enumerations'
import type { Emulator } from '../../../common/records'
import { ActionButton } from '../../kit/ComponentKit'
import { ProgressBar } from '../../kit/ProgressBar'
import { useBusyAction } from '../../state/loader/useBusyAction'
import { emulatorJobAdd, useInstallWork } from '../emulatorJobs'
import { isWebEmulator } from '../emulatorKinds'
import { InstallFacts, InstallNotice, InstallPanel } from './InstallPanel'
import { useInstallTarget } from './useInstallTarget'
import { WebEmulatorRegister } from './WebEmulatorRegister'

/** The tab "Install" of an emulator that is not installed. */
export function EmulatorInstallTab({ emulator }: { emulator: Emulator }) {
  const { available, paths, hasFailed } = useInstallTarget(emulator.id)
  const work = useInstallWork(emulator.id)
  const [isAdding, run] = useBusyAction()
  const isInstalling = isAdding || work.isUnderWay
  const { title } = emulator

  if (!available) return <InstallNotice reason="notAvailable" />
  if (isWebEmulator(emulator)) return <WebEmulatorRegister emulator={available} />
  if (!available.packageFileUrl) return <InstallNotice reason="noDownload" />
  const install = () =>
    emulatorJobAdd({
      type: JobType.EMULATOR_INSTALL,
      systemCode: null,
      options: { emulator: available, pathBase: paths?.pathBase, pathData: paths?.pathData },
    })
  return (
    <InstallPanel
      text={`Download and install ${title} automatically.`}
      detail={
        hasFailed ? 'The install folder is not known.' : paths?.pathBase && `Will be installed to: ${paths.pathBase}`
      }
    >
      {isInstalling ? (
        <ProgressBar
          className="max-w-md"
          value={work.percent}
          labelRow={{ left: work.stageText, right: `${work.percent}%` }}
        />
      ) : (
        <ActionButton disabled={!paths?.pathBase} onClick={() => run(install)}>
          <Download size={17} aria-hidden /> Download & Install
        </ActionButton>
      )}
      <InstallFacts
        title="What Gets Installed"
        facts={[
          `${title} will be downloaded and extracted to your local emulators folder`,
          'The emulator will be automatically registered and ready to use',
          emulator.path.toLowerCase().includes('retroarch') &&
            'After installation, you can install additional cores for different systems',
        ]}
      />
    </InstallPanel>
  )
}
