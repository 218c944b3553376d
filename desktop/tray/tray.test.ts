/*
 * Exercises the tray through what the desktop sees of it: a session bus with a panel on Linux, and
 * a helper process for the other kind of tray. Environment variables steer the tests, since the
 * code under test is led to its bus by an address and to its helper by `PATH`. The Linux tests go
 * through `trayCreate`; the helper test calls `NotifyIconTray` directly, because `trayCreate`
 * picks that tray on Windows alone, where this test is skipped.
 */
import { join } from 'node:path'
import { afterEach, expect, test, vi } from 'vitest'
import { messageBusStart } from '../../tests/support/messageBus'
import { panelStart } from '../../tests/support/panel'
import { fileWrite, folderTemporary } from '../../tests/support/temporaryFiles'
import { NotifyIconTray } from './NotifyIconTray'
import { trayCreate } from './trayCreate'

const ICON = join(import.meta.dirname, '../../resources/icons/16x16.png')

// Otherwise the bus address or `PATH` of one test would still be set in the next.
afterEach(() => void vi.unstubAllEnvs())

const busSet = (address: string) => vi.stubEnv('DBUS_SESSION_BUS_ADDRESS', address)

// A message bus is part of Linux desktops.
const testWithBus = test.runIf(process.platform === 'linux')

testWithBus('a panel shows the icon and its menu, and hands on what the player chooses', async () => {
  const panel = await panelStart()
  busSet(panel.busAddress)
  const onActivate = vi.fn()
  const onQuit = vi.fn()
  const onShownChange = vi.fn()
  const tray = await trayCreate({ iconPath: ICON, tooltip: 'Vantor', onActivate, onShownChange })
  tray.menuSet([{ label: 'Open Vantor', onClick: onActivate }, 'separator', { label: 'Quit', onClick: onQuit }])

  const icon = await panel.iconGet()
  const properties = icon.getInterface('org.freedesktop.DBus.Properties')
  const [[width, height, pixels]] = (await properties.Get('org.kde.StatusNotifierItem', 'IconPixmap')).value
  // Each pixel takes four bytes, so an icon of 16 by 16 must arrive as 1024 bytes.
  expect([width, height, pixels.length]).toEqual([16, 16, 16 * 16 * 4])
  await icon.getInterface('org.kde.StatusNotifierItem').Activate(0, 0)
  expect(onActivate).toHaveBeenCalledOnce()

  expect(await panel.menuRead()).toEqual(['Open Vantor', 'separator', 'Quit'])
  await panel.menuChoose('Quit')
  expect(onQuit).toHaveBeenCalledOnce()

  // The tray starts out shown, so the panel has to leave first for both rounds to bring a real
  // change.
  for (const isShown of [false, true]) {
    // Without this, the call from the round before would satisfy the wait below at once.
    onShownChange.mockClear()
    await (isShown ? panel.come() : panel.leave())
    await vi.waitFor(() => expect(onShownChange).toHaveBeenCalled())
    expect(tray.isShown).toBe(isShown)
  }
  tray.destroy()
  panel.stop()
})

testWithBus('without a panel or a bus there is no tray', async () => {
  const options = { iconPath: ICON, tooltip: 'Vantor', onActivate: () => {}, onShownChange: () => {} }
  const { address, stop } = await messageBusStart()
  busSet(address)
  await expect(trayCreate(options)).rejects.toThrow('No panel shows tray icons')
  stop()
  busSet('')
  await expect(trayCreate(options)).rejects.toThrow('There is no session bus')
  busSet('unix:path=/nowhere/bus')
  await expect(trayCreate(options)).rejects.toThrow()
})

// Its helper is a script, which Windows would not start.
test.skipIf(process.platform === 'win32')(
  'on Windows the helper names the entry that was chosen, and its end is told',
  async () => {
    // Chooses the last entry of the menu that it reads, and ends.
    const helper = `#!/bin/sh
echo ready
read menu
[ "$menu" = '["Open Vantor","","Quit"]' ] && echo 2`
    const folder = folderTemporary()
    fileWrite(join(folder, 'powershell'), helper, 0o755)
    // The folder comes first, so its script is found before a real program of that name.
    vi.stubEnv('PATH', `${folder}:${process.env.PATH}`)
    const onQuit = vi.fn()
    const onShownChange = vi.fn()
    const tray = await NotifyIconTray.create({ iconPath: ICON, tooltip: 'Vantor', onActivate: () => {}, onShownChange })
    expect(tray.isShown).toBe(true)
    // The separator takes up an index of its own: "Open Vantor" is 0, the separator 1 and "Quit"
    // 2, the number that the helper prints.
    tray.menuSet([{ label: 'Open Vantor', onClick: () => {} }, 'separator', { label: 'Quit', onClick: onQuit }])
    await vi.waitFor(() => expect(onShownChange).toHaveBeenCalledOnce())
    expect(tray.isShown).toBe(false)
    // The end of a process can be noticed before its last output is read, so the choice is awaited
    // separately.
    await vi.waitFor(() => expect(onQuit).toHaveBeenCalledOnce())
  },
)
