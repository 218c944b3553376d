/*
 * Lays out the page of one emulator: a head with its name and main actions, and tabs below.
 * Whether an installation is passed in decides the tabs, which are built anew on each render: two
 * ways to get the emulator without one, its management with one. The chosen tab is kept as a key
 * and checked against the current tabs, so it survives a change of the set. Tabs reach back
 * through two actions, one that leaves the page after a removal and one that opens the cores.
 */
import { Play } from 'lucide-react'
import { useEffect, useState } from 'react'
import { useNavigate } from 'react-router'
import { JobType } from '../../../common/enumerations'
import type { Emulator, LaunchEmulator } from '../../../common/records'
import { PlainButton } from '../../kit/ComponentKit'
import { type Tab, Tabs } from '../../kit/Tabs'
import { useBusyAction } from '../../state/loader/useBusyAction'
import { BiosStatusPanel } from '../bios/BiosStatusPanel'
import { EmulatorFirmwareTab } from '../bios/EmulatorFirmwareTab'
import { biosTabsOf } from '../bios/emulatorBios'
import { EmulatorConfigEditor } from '../configuration/EmulatorConfigEditor'
import { EmulatorCoresTab } from '../cores/EmulatorCoresTab'
import { EmulatorLogo } from '../EmulatorLogo'
import { emulatorJobAdd } from '../emulatorJobs'
import { isCoreFrontend, isInAppEmulator, isVantorWebEmulator } from '../emulatorKinds'
import { EmulatorInstallTab } from '../install/EmulatorInstallTab'
import { EmulatorRegisterTab } from '../install/EmulatorRegisterTab'
import { EmulatorUninstallTab } from '../install/EmulatorUninstallTab'
import { systemCodesOf } from '../list/emulatorsList'
import { EmulatorSaveStatesTab } from '../saveStates/EmulatorSaveStatesTab'
import { EmulatorOverviewTab } from './EmulatorOverviewTab'
import { PrimaryEmulatorBadge } from './PrimaryEmulatorBadge'

interface EmulatorDetailsViewProps {
  emulator: Emulator
  /** Missing where the emulator is not installed. */
  userEmulator?: LaunchEmulator
  /** The tab in the page's address. */
  initialTab: string | null
}

export function EmulatorDetailsView({ emulator, userEmulator, initialTab }: EmulatorDetailsViewProps) {
  const navigate = useNavigate()
  // The tabs are built before the hook that chooses among them. The action for the cores may still
  // name setActiveTab, because it runs on a later press, when that constant has its value.
  const tabs = emulatorTabs(emulator, userEmulator, {
    // Replaces the history entry, so going back does not return to the page of a removed emulator.
    onRemoved: () => navigate('/settings/emulators', { replace: true }),
    onCoresOpen: () => setActiveTab('cores'),
  })
  const [activeTab, setActiveTab] = useTabChosen(tabs, initialTab)
  return (
    <>
      <EmulatorHead emulator={emulator} userEmulator={userEmulator} />
      <Tabs
        className="h-auto! gap-6!"
        classNameBody="overflow-visible!"
        tabs={tabs}
        activeTab={activeTab}
        onTabChange={setActiveTab}
      />
    </>
  )
}

interface TabActions {
  onRemoved: () => void
  onCoresOpen: () => void
}

function emulatorTabs(emulator: Emulator, userEmulator: LaunchEmulator | undefined, actions: TabActions): Tab[] {
  // None of the management tabs can work without an installation, and returning here lets the code
  // below rely on userEmulator being present.
  if (!userEmulator)
    return [
      { key: 'install', label: 'Install', body: <EmulatorInstallTab emulator={emulator} /> },
      { key: 'register', label: 'Select existing installation', body: <EmulatorRegisterTab emulator={emulator} /> },
    ]
  const shared = { emulator, userEmulator }
  const { hasBios, hasFirmware } = biosTabsOf(emulator)
  const tabs: Tab[] = [
    {
      key: 'overview',
      label: 'Overview',
      body: <EmulatorOverviewTab userEmulator={userEmulator} onCoresOpen={actions.onCoresOpen} />,
    },
    { key: 'config', label: 'Configuration', body: <EmulatorConfigEditor userEmulator={userEmulator} /> },
    { key: 'cores', label: 'Cores', show: isCoreFrontend(emulator), body: <EmulatorCoresTab {...shared} /> },
    {
      key: 'savestates',
      label: 'Save states',
      show: isVantorWebEmulator(userEmulator),
      body: <EmulatorSaveStatesTab {...shared} />,
    },
    {
      key: 'firmware',
      label: 'Firmware',
      show: hasFirmware,
      body: <EmulatorFirmwareTab userEmulator={userEmulator} />,
    },
    { key: 'bios', label: 'BIOS', show: hasBios, body: <BiosStatusPanel userEmulator={userEmulator} /> },
    {
      key: 'uninstall',
      label: 'Uninstall',
      tone: 'danger',
      body: <EmulatorUninstallTab {...shared} onUninstalled={actions.onRemoved} />,
    },
  ]
  // Only an explicit false hides a tab. Tabs that leave out show, such as the overview, stay.
  return tabs.filter(({ show }) => show !== false)
}

/** The open tab. Whenever other tabs appear, the tab in the address is opened again if it is among them. */
function useTabChosen(tabs: Tab[], initialTab: string | null) {
  const keys = tabs.map(({ key }) => key)
  // The address may be in upper case: "BIOS" finds "bios". A key that is not among the current
  // tabs gives undefined.
  const keyAsked = keys.find((key) => key === initialTab?.toLowerCase())
  const [chosen, setChosen] = useState(keyAsked)
  // biome-ignore lint/correctness/useExhaustiveDependencies: other tabs are the reason to choose again.
  useEffect(() => {
    // For example, the address asks for "bios" while only "install" and "register" exist. Once the
    // emulator is installed, the keys change and the BIOS tab opens. The keys are compared as
    // joined text because the array is new on each render; comparing the array itself would undo
    // the player's own choice every time. Without a match the last choice stays.
    if (keyAsked) setChosen(keyAsked)
  }, [keyAsked, keys.join()])
  // A choice that is missing from the current tabs falls back to the first one, "install" or
  // "overview". The stored choice is left as it is.
  const active = keys.find((key) => key === chosen) ?? keys[0]
  return [active, setChosen] as const
}

/**
 * Also drawn for an emulator that is not installed, then without the badge and the launch button.
 * Front-ends get no primary badge, and the in-app emulator gets no launch button.
 */
function EmulatorHead({ emulator, userEmulator }: Omit<EmulatorDetailsViewProps, 'initialTab'>) {
  const [isLaunching, run] = useBusyAction()
  const kind = isCoreFrontend(emulator) ? 'Core frontend' : 'Standalone'
  // The button is disabled only while the job is being added, not for as long as the emulator
  // runs. It is shown only with an installation, so the job has one to launch.
  const launch = () => emulatorJobAdd({ type: JobType.EMULATOR_LAUNCH, systemCode: null, options: { userEmulator } })
  return (
    <header className="emulator-head">
      <EmulatorLogo emulator={emulator} pixelSize={4} />
      <div className="min-w-0 flex-1">
        <h1 className="truncate font-bold text-bright text-title tracking-tight">{emulator.title || 'Emulator'}</h1>
        <p className="mt-0.5 text-compact text-steel">
          {emulator.version ? `Version ${emulator.version} · ${kind}` : kind}
        </p>
      </div>
      {userEmulator && !isCoreFrontend(emulator) && (
        <PrimaryEmulatorBadge
          userEmulator={userEmulator}
          primaryForLabel={[...new Set(systemCodesOf(emulator))].join(', ')}
        />
      )}
      {userEmulator && !isInAppEmulator(emulator) && (
        <PlainButton data-main-action disabled={isLaunching} onClick={() => run(launch)}>
          <Play size={15} aria-hidden />
          {isLaunching ? 'Launching emulator…' : 'Launch emulator'}
        </PlainButton>
      )}
    </header>
  )
}
