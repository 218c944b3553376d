// A desktop panel that shows tray icons, on a message bus of its own.
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import dbus from 'dbus-next'

class Watcher extends dbus.interface.Interface {
  constructor() {
    super('org.kde.StatusNotifierWatcher')
  }
  RegisterStatusNotifierItem(_path: string) {}
}
Watcher.configureMembers({ methods: { RegisterStatusNotifierItem: { inSignature: 's' } } })

type MenuEntry = [id: number, properties: Record<string, { value: string }>]

export async function panelStart() {
  const daemon = spawn('dbus-daemon', ['--session', '--nofork', '--print-address'], {
    stdio: ['ignore', 'pipe', 'ignore'],
  })
  const [output] = await once(daemon.stdout, 'data')
  const busAddress = String(output).trim()
  const bus = dbus.sessionBus({ busAddress })
  const sender = new Promise<string>((resolve) =>
    bus.on('message', (message) => {
      if (message.member === 'RegisterStatusNotifierItem') resolve(message.sender)
    }),
  )
  bus.export('/StatusNotifierWatcher', new Watcher())
  await bus.requestName('org.kde.StatusNotifierWatcher', 0)

  return {
    /** What a program needs to find this panel. */
    environment: { DBUS_SESSION_BUS_ADDRESS: busAddress },
    /** Clicks an entry in the menu of the first icon that appeared. */
    async menuChoose(label: string) {
      const item = await bus.getProxyObject(await sender, '/StatusNotifierItem')
      const properties = item.getInterface('org.freedesktop.DBus.Properties')
      const { value: path } = await properties.Get('org.kde.StatusNotifierItem', 'Menu')
      const menu = (await bus.getProxyObject(await sender, path)).getInterface('com.canonical.dbusmenu')
      const [, [, , entries]] = (await menu.GetLayout(0, -1, [])) as [number, [number, object, { value: MenuEntry }[]]]
      const entry = entries.find(({ value: [, shown] }) => shown.label?.value === label)
      if (!entry) throw new Error(`The menu has no entry "${label}"`)
      await menu.Event(entry.value[0], 'clicked', new dbus.Variant('s', ''), 0)
    },
    stop() {
      bus.disconnect()
      daemon.kill()
    },
  }
}
