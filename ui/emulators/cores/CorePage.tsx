import { useEffect } from 'react'
import { useNavigate, useSearchParams } from 'react-router'
import type { LaunchCore, LaunchEmulator } from '../../../common/records'
import { Spinner } from '../../kit/Spinner'
import { Tabs } from '../../kit/Tabs'
import { useUserEmulators } from '../../state/emulators/UserEmulatorStore'
import { BiosStatusPanel } from '../bios/BiosStatusPanel'
import { biosSystemsOf } from '../bios/emulatorBios'
import { EmulatorConfigEditor } from '../configuration/EmulatorConfigEditor'
import { EmulatorLogo } from '../EmulatorLogo'
import { EmulatorPageFrame } from '../page/EmulatorPageFrame'
import { EmulatorPageHeader } from '../page/EmulatorPageHeader'

/** The settings page of one installed core. */
export const CorePage = () => <EmulatorPageFrame>{() => <CoreShown />}</EmulatorPageFrame>

function CoreShown() {
  const [query] = useSearchParams()
  const navigate = useNavigate()
  const id = query.get('id')
  const userEmulator = useUserEmulators().find(({ cores }) => cores.some((core) => core.id === id))
  const userEmulatorCore = userEmulator?.cores.find((core) => core.id === id)
  const isMissing = !userEmulatorCore

  useEffect(() => {
    // Replaces the address, because going back would lead here again.
    if (isMissing) navigate('/settings/emulators', { replace: true })
  }, [isMissing, navigate])

  if (!userEmulator || !userEmulatorCore) return <Spinner isLate className="py-24" />
  return <CoreDetails key={userEmulatorCore.id} userEmulator={userEmulator} userEmulatorCore={userEmulatorCore} />
}

function CoreDetails(owner: { userEmulator: LaunchEmulator; userEmulatorCore: LaunchCore }) {
  const { userEmulator, userEmulatorCore } = owner
  const { emulator } = userEmulator
  const emulatorTitle = emulator?.title || 'Emulator'
  const coreTitle = userEmulatorCore.emulatorCore.title || 'Core'
  return (
    <>
      <EmulatorPageHeader emulatorTitle={emulatorTitle} coreTitle={coreTitle} userEmulatorId={userEmulator.id} />
      <header className="emulator-head">
        <EmulatorLogo emulator={emulator ?? {}} pixelSize={4} />
        <div className="min-w-0 flex-1">
          <h1 className="truncate font-bold text-bright text-title tracking-tight">{coreTitle}</h1>
          <p className="mt-0.5 text-compact text-steel">
            {emulator?.version ? `Version ${emulator.version} · ${emulatorTitle}` : emulatorTitle}
          </p>
        </div>
      </header>
      <Tabs
        className="h-auto! gap-6!"
        classNameBody="overflow-visible!"
        tabs={[
          { key: 'config', label: 'Configuration', body: <EmulatorConfigEditor {...owner} /> },
          {
            key: 'bios',
            label: 'BIOS',
            show: biosSystemsOf(userEmulatorCore.emulatorCore.systemEmulatorCores).length > 0,
            body: <BiosStatusPanel {...owner} />,
          },
        ]}
      />
    </>
  )
}
