import dbus, { type MessageBus } from 'dbus-next'

/** The bus on which the programs of a Linux desktop talk to each other. */
export function busConnect(): Promise<MessageBus> {
  return new Promise((resolve, reject) => {
    if (!process.env.DBUS_SESSION_BUS_ADDRESS) throw new Error('There is no session bus')
    const bus = dbus.sessionBus()
    bus.on('connect', () => resolve(bus))
    bus.on('error', reject) // ignored once the promise has resolved
  })
}
