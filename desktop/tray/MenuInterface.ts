// The menu of a tray icon, as the panels of the Linux desktops read it.
import dbus, { type Variant } from 'dbus-next'
import type { MenuEntries } from './trayCreate'

type Properties = Record<string, Variant>
/**
 * Follows the D-Bus signature `(ia{sv}av)`. Children are variants, each wrapping the same
 * structure again.
 */
type Layout = [id: number, properties: Properties, children: Variant[]]

const text = (value: string) => new dbus.Variant('s', value)

export class MenuInterface extends dbus.interface.Interface {
  readonly Version = 3
  readonly TextDirection = 'ltr'
  readonly Status = 'normal'
  readonly IconThemePath: string[] = []
  /**
   * Goes up with every new set of entries and is sent with both the signal and the layout, so a
   * reader can tell that its copy is outdated.
   */
  private revision = 1
  /** An entry's number is its place, counted from 1; 0 is the menu itself. */
  private entries: MenuEntries = []

  constructor() {
    super('com.canonical.dbusmenu')
  }

  entriesSet(entries: MenuEntries) {
    this.entries = entries
    this.revision++
    // dbus-next sends the signal when this method is called. It must come last, as its body
    // carries the new revision.
    this.LayoutUpdated()
  }

  LayoutUpdated() {
    // The 0 names the menu itself as the changed part, so the whole layout is to be read again.
    return [this.revision, 0]
  }

  GetLayout(parentId: number): [number, Layout] {
    // The menu is flat: only parent 0 has children. With two entries they get the numbers 1 and 2,
    // and asking for parent 1 gives an empty list.
    const children = parentId
      ? []
      : this.entries.map((_, index) => new dbus.Variant('(ia{sv}av)', [index + 1, this.propertiesGet(index + 1), []]))
    return [this.revision, [parentId, this.propertiesGet(parentId), children]]
  }

  GetGroupProperties(ids: number[]): [number, Properties][] {
    // An empty list of numbers asks for all entries.
    const wanted = ids.length ? ids : this.entries.map((_, index) => index + 1)
    return wanted.map((id) => [id, this.propertiesGet(id)])
  }

  GetProperty(id: number, name: string): Variant {
    return this.propertiesGet(id)[name] ?? text('')
  }

  Event(id: number, event: string) {
    // Number 0 or one beyond the current entries finds nothing here, and the event is ignored.
    const entry = this.entries[id - 1]
    if (event === 'clicked' && entry && entry !== 'separator') entry.onClick()
  }

  EventGroup(events: [number, string][]): number[] {
    // The signature gives each event four values; the last two are not used.
    for (const [id, event] of events) this.Event(id, event)
    return []
  }

  AboutToShow() {
    return false
  }

  AboutToShowGroup() {
    return [[], []]
  }

  private propertiesGet(id: number): Properties {
    if (id === 0) return { 'children-display': text('submenu') }
    const entry = this.entries[id - 1]
    // A panel may still ask for an entry of a longer, earlier menu.
    if (!entry) return {}
    // A single underscore would mark a keyboard shortcut.
    return entry === 'separator' ? { type: text('separator') } : { label: text(entry.label.replaceAll('_', '__')) }
  }
}

MenuInterface.configureMembers({
  properties: {
    Version: { signature: 'u', access: 'read' },
    TextDirection: { signature: 's', access: 'read' },
    Status: { signature: 's', access: 'read' },
    IconThemePath: { signature: 'as', access: 'read' },
  },
  methods: {
    GetLayout: { inSignature: 'iias', outSignature: 'u(ia{sv}av)' },
    GetGroupProperties: { inSignature: 'aias', outSignature: 'a(ia{sv})' },
    GetProperty: { inSignature: 'is', outSignature: 'v' },
    Event: { inSignature: 'isvu' },
    EventGroup: { inSignature: 'a(isvu)', outSignature: 'ai' },
    AboutToShow: { inSignature: 'i', outSignature: 'b' },
    AboutToShowGroup: { inSignature: 'ai', outSignature: 'aiai' },
  },
  signals: { LayoutUpdated: { signature: 'ui' } },
})
