// The tray icon on Linux (StatusNotifierItem): the desktop's panel draws icon and menu, which it reads over D-Bus.
import { readFileSync } from 'node:fs'
import dbus, { type MessageBus } from 'dbus-next'
import { busConnect } from '../bus/busConnect'
import type { Tray, TrayOptions } from '../Desktop'
import { MenuInterface } from './MenuInterface'
import { pixelsRead } from './pixelsRead'
import type { MenuEntries } from './trayCreate'

const WATCHER = 'org.kde.StatusNotifierWatcher'
const WATCHER_PATH = '/StatusNotifierWatcher'
const ITEM_PATH = '/StatusNotifierItem'
const MENU_PATH = '/StatusNotifierItem/Menu'
const BUS = 'org.freedesktop.DBus'

/**
 * One bus connection carries the icon and its menu. `create` connects, makes sure a watcher is
 * there, exports both objects and registers the icon; afterwards `isShown` follows the watcher's
 * coming and going.
 */
export class StatusNotifierTray implements Tray {
  private readonly menu = new MenuInterface()
  isShown = false

  private constructor(
    private readonly bus: MessageBus,
    private readonly options: TrayOptions,
  ) {
    // Both objects have to be on the bus before `register` announces the icon, because the panel
    // then reads them.
    bus.export(ITEM_PATH, new ItemInterface(options))
    bus.export(MENU_PATH, this.menu)
    // A panel that was restarted needs the icon to be registered again.
    bus.on('message', ({ member, body }) => {
      // The body holds the name, its old owner and its new owner. The new owner is empty when the
      // watcher has left the bus.
      if (member !== 'NameOwnerChanged' || body[0] !== WATCHER) return
      if (body[2]) this.register().catch(() => {})
      else this.isShownSet(false)
    })
  }

  static async create(options: TrayOptions): Promise<StatusNotifierTray> {
    const bus = await busConnect()
    try {
      const isWatched = await busCall(bus, BUS, '/org/freedesktop/DBus', BUS, 'NameHasOwner', WATCHER)
      // Rejecting here tells the caller that there is no icon, before anything is exported.
      if (!isWatched) throw new Error('No panel shows tray icons')
      const tray = new StatusNotifierTray(bus, options)
      await tray.register()
      // The bus passes on broadcast signals only to connections that asked for them; `arg0`
      // narrows this to the watcher's name.
      const rule = `type='signal',sender='${BUS}',member='NameOwnerChanged',arg0='${WATCHER}'`
      await busCall(bus, BUS, '/org/freedesktop/DBus', BUS, 'AddMatch', rule)
      return tray
    } catch (error) {
      // After a failure nobody else holds this connection, so it has to be closed here.
      bus.disconnect()
      throw error
    }
  }

  menuSet(entries: MenuEntries) {
    this.menu.entriesSet(entries)
  }

  destroy() {
    // Closing the connection takes icon and menu off the bus together.
    this.bus.disconnect()
  }

  private async register() {
    await busCall(this.bus, WATCHER, WATCHER_PATH, WATCHER, 'RegisterStatusNotifierItem', ITEM_PATH)
    // Reached only if the watcher accepted the call. During `create`, `onShownChange` therefore
    // runs before the caller has the tray.
    this.isShownSet(true)
  }

  private isShownSet(isShown: boolean) {
    this.isShown = isShown
    this.options.onShownChange()
  }
}

/**
 * What the panel reads about the icon. The values are set once at construction, and clicks go to
 * `onActivate`.
 */
class ItemInterface extends dbus.interface.Interface {
  readonly Category = 'ApplicationStatus'
  readonly Id = 'vantor'
  readonly Title: string
  readonly Status = 'Active'
  readonly WindowId = 0
  readonly IconName = ''
  readonly IconPixmap: [number, number, Buffer][]
  readonly ToolTip: [string, [number, number, Buffer][], string, string]
  readonly ItemIsMenu = false
  readonly Menu = MENU_PATH

  constructor(private readonly options: TrayOptions) {
    super('org.kde.StatusNotifierItem')
    this.Title = options.tooltip
    this.IconPixmap = iconLoad(options.iconPath)
    this.ToolTip = ['', [], options.tooltip, '']
  }

  Activate() {
    this.options.onActivate()
  }

  SecondaryActivate() {
    this.options.onActivate()
  }

  /**
   * Nothing to do here: the panel draws the menu itself from the object that `Menu` points to.
   */
  ContextMenu() {}
  Scroll() {}
}

const read = (signature: string) => ({ signature, access: 'read' as const })

// Each signature must fit the shape of its field: `a(iiay)` is a list of width, height and pixel
// bytes, as `iconLoad` returns it.
ItemInterface.configureMembers({
  properties: {
    Category: read('s'),
    Id: read('s'),
    Title: read('s'),
    Status: read('s'),
    WindowId: read('i'),
    IconName: read('s'),
    IconPixmap: read('a(iiay)'),
    ToolTip: read('(sa(iiay)ss)'),
    ItemIsMenu: read('b'),
    Menu: read('o'),
  },
  methods: {
    Activate: { inSignature: 'ii' },
    SecondaryActivate: { inSignature: 'ii' },
    ContextMenu: { inSignature: 'ii' },
    Scroll: { inSignature: 'is' },
  },
})

/** Without a readable icon the panel shows an empty space, whose menu still works. */
function iconLoad(path: string): [number, number, Buffer][] {
  try {
    const { width, height, data } = pixelsRead(readFileSync(path))
    return [[width, height, data]]
  } catch {
    return []
  }
}

/**
 * Calls a method that takes a single string and returns the first value of the reply, such as the
 * boolean of `NameHasOwner`. An error reply rejects.
 */
async function busCall(bus: MessageBus, to: string, path: string, type: string, member: string, value: string) {
  const message = new dbus.Message({ destination: to, path, interface: type, member, signature: 's', body: [value] })
  return (await bus.call(message))?.body[0]
}
