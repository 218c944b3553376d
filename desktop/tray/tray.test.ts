import { type ChildProcess, spawn } from 'node:child_process'
import { once } from 'node:events'
import { join } from 'node:path'
import dbus, { type MessageBus } from 'dbus-next'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { trayCreate } from './trayCreate'

const ICON = join(import.meta.dirname, '../../resources/icons/16x16.png')

let daemon: ChildProcess
let panel: MessageBus

beforeEach(async () => {
  daemon = spawn('dbus-daemon', ['--session', '--nofork', '--print-address'], { stdio: ['ignore', 'pipe', 'ignore'] })
  const [address] = await once(daemon.stdout!, 'data')
  vi.stubEnv('DBUS_SESSION_BUS_ADDRESS', String(address).trim())
  panel = dbus.sessionBus()
})

afterEach(() => {
  panel.disconnect()
  daemon.kill()
  vi.unstubAllEnvs()
})

/** What a panel offers, as little of it as an icon needs. */
class Watcher extends dbus.interface.Interface {
  readonly registered = vi.fn()
  constructor() {
    super('org.kde.StatusNotifierWatcher')
  }
  RegisterStatusNotifierItem(path: string) {
    this.registered(path)
  }
}
Watcher.configureMembers({ methods: { RegisterStatusNotifierItem: { inSignature: 's' } } })

test('a panel shows the icon and its menu, and hands on what the player chooses', async () => {
  const watcher = new Watcher()
  panel.export('/StatusNotifierWatcher', watcher)
  await panel.requestName('org.kde.StatusNotifierWatcher', 0)
  const sender = new Promise<string>((resolve) =>
    panel.on('message', (message) => {
      if (message.member === 'RegisterStatusNotifierItem') resolve(message.sender)
    }),
  )
  const onActivate = vi.fn()
  const onQuit = vi.fn()
  const tray = await trayCreate({ iconPath: ICON, tooltip: 'Vantor', onActivate })
  tray.menuSet([{ label: 'Open Vantor', onClick: onActivate }, 'separator', { label: 'Quit', onClick: onQuit }])
  expect(watcher.registered).toHaveBeenCalledWith('/StatusNotifierItem')

  const object = await panel.getProxyObject(await sender, '/StatusNotifierItem')
  const properties = object.getInterface('org.freedesktop.DBus.Properties')
  const icon = (await properties.Get('org.kde.StatusNotifierItem', 'IconPixmap')).value
  expect(icon[0].slice(0, 2)).toEqual([16, 16])
  expect(icon[0][2]).toHaveLength(16 * 16 * 4)
  await object.getInterface('org.kde.StatusNotifierItem').Activate(0, 0)
  expect(onActivate).toHaveBeenCalledOnce()

  const menuPath = (await properties.Get('org.kde.StatusNotifierItem', 'Menu')).value
  const menu = (await panel.getProxyObject(await sender, menuPath)).getInterface('com.canonical.dbusmenu')
  const [, [, , entries]] = await menu.GetLayout(0, -1, [])
  const shown = entries.map(
    ({ value: [, { label, type }] }: { value: [number, Record<string, { value: string }>] }) => {
      return label?.value ?? type.value
    },
  )
  expect(shown).toEqual(['Open Vantor', 'separator', 'Quit'])
  await menu.Event(3, 'clicked', new dbus.Variant('s', ''), 0)
  expect(onQuit).toHaveBeenCalledOnce()
  tray.destroy()
})

test('without a panel or a bus there is no tray', async () => {
  const options = { iconPath: ICON, tooltip: 'Vantor', onActivate: () => {} }
  await expect(trayCreate(options)).rejects.toThrow('No panel shows tray icons')
  vi.stubEnv('DBUS_SESSION_BUS_ADDRESS', '')
  await expect(trayCreate(options)).rejects.toThrow('There is no session bus')
  vi.stubEnv('DBUS_SESSION_BUS_ADDRESS', 'unix:path=/nowhere/bus')
  await expect(trayCreate(options)).rejects.toThrow()
})
