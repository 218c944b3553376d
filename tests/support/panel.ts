// Plays the desktop panel that shows tray icons, on its own D-Bus.
import dbus from 'dbus-next'
import { messageBusStart } from './messageBus'

class Watcher extends dbus.interface.Interface {
  constructor() {
    super('org.kde.StatusNotifierWatcher')
  }
  RegisterStatusNotifierItem(_path: string) {}
}
Watcher.configureMembers({ methods: { RegisterStatusNotifierItem: { inSignature: 's' } } })

type MenuEntry = [id: number, properties: Record<string, { value: string }>]

export async function panelStart() {
  const { bus, address, stop } = await messageBusStart()
  let iconAppear: (sender: string) => void
  let sender = new Promise<string>((resolve) => {
    iconAppear = resolve
  })
  bus.on('message', (message) => {
    if (message.member !== 'RegisterStatusNotifierItem') return
    iconAppear(message.sender)
    sender = Promise.resolve(message.sender)
  })
  bus.export('/StatusNotifierWatcher', new Watcher())
  const come = () => bus.requestName('org.kde.StatusNotifierWatcher', 0)
  await come()

  /** The icon that appeared last. */
  const iconGet = async () => bus.getProxyObject(await sender, '/StatusNotifierItem')

  async function menuGet() {
    const properties = (await iconGet()).getInterface('org.freedesktop.DBus.Properties')
    const { value: path } = await properties.Get('org.kde.StatusNotifierItem', 'Menu')
    const menu = (await bus.getProxyObject(await sender, path)).getInterface('com.canonical.dbusmenu')
    const [, [, , entries]] = (await menu.GetLayout(0, -1, [])) as [number, [number, object, { value: MenuEntry }[]]]
    return { menu, entries: entries.map(({ value }) => value) }
  }

  return {
    busAddress: address,
    stop,
    /** Ends the panel, though not its bus. */
    leave: () => bus.releaseName('org.kde.StatusNotifierWatcher'),
    come,
    iconGet,
    /** The labels in the icon's menu, and "separator". */
    menuRead: async () => (await menuGet()).entries.map(([, { label, type }]) => (label ?? type).value),
    async menuChoose(label: string) {
      const { menu, entries } = await menuGet()
      const entry = entries.find(([, shown]) => shown.label?.value === label)
      if (!entry) throw new Error(`The menu has no entry "${label}"`)
      await menu.Event(entry[0], 'clicked', new dbus.Variant('s', ''), 0)
    },
  }
}
