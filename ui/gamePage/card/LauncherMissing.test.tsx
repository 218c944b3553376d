import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { MemoryRouter, useLocation } from 'react-router'
import { test } from 'vitest'
import type { UserFile } from '../../../common/records'
import { useUserEmulatorStore } from '../../state/emulators/UserEmulatorStore'
import { ipcStandIn } from '../../testing/ipcStandIn'
import { LauncherMissing } from './LauncherMissing'

const link = (code: string) => [{ system: { code }, enabled: true, primary: true }]
const core = { id: 'gambatte', title: 'Gambatte', os: 'WEB', enabled: true, systemEmulatorCores: link('GB') }
const web = { id: 'web', path: 'vantor', kind: 'CORE_FRONTEND', os: 'WEB', enabled: true, cores: [core] }
const saturn = { id: 'saturn', title: 'Beetle Saturn', os: 'LINUX', enabled: true, systemEmulatorCores: link('SATURN') }
const retro = {
  id: 'retro',
  title: 'RetroArch',
  path: 'retroarch',
  kind: 'CORE_FRONTEND',
  enabled: true,
  cores: [saturn],
}
const ownCores = {
  userEmulators: [{ id: 'my retro', emulatorId: 'retro', emulator: retro, pathCores: '/my', cores: [] }],
}
const ps2 = { id: 'ps2', title: 'PCSX2', path: 'pcsx2', os: 'LINUX', enabled: true, systemEmulators: link('PS2') }
const installed = { id: 'mine', emulatorId: 'ps2', path: '/away/pcsx2', emulator: ps2, cores: [] }
const missing = (isAppManaged: boolean) => ({
  userEmulators: isAppManaged ? [] : [installed],
  emulatorsMissing: [{ userEmulator: installed, isAppManaged }],
  launcherChoiceBySystem: { PS2: { userEmulatorId: 'mine' } },
})

function Address() {
  const { pathname, search } = useLocation()
  return <output>{pathname + search}</output>
}

test.each([
  ['GB', {}, /for GB/, 'Install Gambatte', '?id=web&tab=cores&search=Gambatte'],
  ['PS2', {}, /for PS2/, 'Install PCSX2', '?id=ps2'],
  ['SATURN', ownCores, /for SATURN/, 'Add Beetle Saturn to your cores', '?id=retro&tab=cores'],
  ['PS2', missing(true), /no longer on this computer/, 'Install PCSX2', '?id=ps2'],
  ['PS2', missing(false), /no longer in its folder: \/away\/pcsx2/, 'Choose its folder', '?id=mine'],
])('a game of %s that nothing runs leads to what helps: %#', async (systemCode, state, text, label, address) => {
  ipcStandIn()
  const emulators = [web, retro, ps2]
  useUserEmulatorStore.setState({
    ...useUserEmulatorStore.getInitialState(),
    isLoaded: true,
    allEmulators: emulators,
    availableEmulators: emulators,
    userEmulators: [{ id: 'my web', emulatorId: 'web', emulator: web, cores: [] }],
    ...state,
  } as never)
  render(
    <MemoryRouter>
      <LauncherMissing file={{ systemCode } as UserFile} />
      <Address />
    </MemoryRouter>,
  )
  screen.getByText(text)
  await userEvent.click(screen.getByRole('link', { name: label }))
  screen.getByText(`/settings/emulators/emulator${address}`)
})
