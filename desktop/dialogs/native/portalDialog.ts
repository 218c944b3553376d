// The file dialog of the player's own desktop, which the XDG portal opens for any program that asks on the session bus.
import { randomBytes } from 'node:crypto'
import { fileURLToPath } from 'node:url'
import dbus, { type Message, type MessageBus, type Variant } from 'dbus-next'
import { busConnect } from '../../bus/busConnect'
import { filePatterns, type NativeDialogOptions } from './NativeDialog'

/**
 * The same name serves as the destination of the call and as the name whose loss is watched.
 */
const PORTAL = 'org.freedesktop.portal.Desktop'
const BUS = 'org.freedesktop.DBus'
const CHOSEN = 0
const CANCELLED = 1
const PATTERN = 0

type Answer = [code: number, results: { uris?: Variant<string[]> }]

/**
 * Resolves to null only for the code CANCELLED. Another code, an answer without a URI or a portal
 * that leaves the bus rejects, and pathDialogShow then tries its next dialog.
 */
export async function portalDialog(options: NativeDialogOptions): Promise<string | null> {
  const bus = await busConnect()
  try {
    // The listener is added before the call, because the answer may arrive before the call returns.
    const answers = messagesCollect(bus)
    // Both rules are in place before OpenFile is sent, or a quick answer could be missed. Without
    // the second, a portal that dies with its dialog open would leave the promise pending forever.
    for (const rule of [
      `type='signal',interface='org.freedesktop.portal.Request',member='Response'`,
      `type='signal',sender='${BUS}',member='NameOwnerChanged',arg0='${PORTAL}'`,
    ]) {
      const place = { destination: BUS, path: '/org/freedesktop/DBus', interface: BUS }
      await bus.call(new dbus.Message({ ...place, member: 'AddMatch', signature: 's', body: [rule] }))
    }
    const request = await bus.call(
      new dbus.Message({
        destination: PORTAL,
        path: '/org/freedesktop/portal/desktop',
        interface: 'org.freedesktop.portal.FileChooser',
        member: 'OpenFile',
        signature: 'ssa{sv}',
        body: [options.parent ? `x11:${options.parent.toString(16)}` : '', options.title, valuesOf(options)],
      }),
    )
    // The call returns just the path of a request object. The player's choice follows later, as a
    // Response signal on that path.
    const [code, results] = await answers(request?.body[0])
    if (code === CANCELLED) return null
    const [uri] = results.uris?.value ?? []
    if (code !== CHOSEN || !uri) throw new Error('The portal could not show its dialog')
    return fileURLToPath(uri)
  } finally {
    // The bus drops the match rules together with the connection, so they need no removal of their
    // own.
    bus.disconnect()
  }
}

/**
 * A missing start path or an empty filter list leaves its key out, because spreading an empty
 * string, undefined or 0 adds nothing.
 */
function valuesOf({ kind, startPath, filters = [] }: NativeDialogOptions): Record<string, Variant> {
  const lists = filters.map(({ name, extensions }) => [name, filePatterns(extensions).map((text) => [PATTERN, text])])
  return {
    handle_token: new dbus.Variant('s', `vantor${randomBytes(8).toString('hex')}`),
    modal: new dbus.Variant('b', true),
    directory: new dbus.Variant('b', kind === 'folder'),
    ...(startPath && { current_folder: new dbus.Variant('ay', Buffer.from(`${startPath}\0`)) }),
    ...(lists.length && { filters: new dbus.Variant('a(sa(us))', lists) }),
  }
}

/**
 * Messages wait in `early` until the request path is known, and are then replayed in order through
 * the handler that also takes the later ones.
 */
function messagesCollect(bus: MessageBus): (requestPath: string) => Promise<Answer> {
  const early: Message[] = []
  let onMessage = (message: Message) => void early.push(message)
  // The arrow function looks up `onMessage` for each message. Passing the variable itself would
  // keep the first function attached, and the answer would only be stored.
  bus.on('message', (message) => onMessage(message))
  return (requestPath) =>
    new Promise((resolve, reject) => {
      onMessage = ({ member, path, body }) => {
        if (member === 'Response' && path === requestPath) resolve(body as Answer)
        // The body holds the name, its old owner and its new owner. An empty new owner means that
        // nobody holds the name any more.
        if (member === 'NameOwnerChanged' && body[0] === PORTAL && !body[2]) reject(new Error('The portal is gone'))
      }
      early.forEach(onMessage)
    })
}
