// Dispatches the calls of the window's page to the core. A page can call only the channels and methods that are
// registered here, and pass only plain data.
import { type ChannelGroup, channelErrorText, channelGroups, methodMissingText } from '../../common/channel/groups'
import type { PageHandlers } from '../../desktop/Desktop'

type RequestHandler = (...values: never[]) => unknown
type MessageHandler = (value?: unknown) => void

export class RequestChannel implements PageHandlers {
  private readonly requests = new Map<string, RequestHandler>()
  private readonly messages = new Map<string, MessageHandler>()

  requestHandle(channel: string, handler: RequestHandler) {
    this.requests.set(channel, handler)
  }

  messageHandle(channel: string, handler: MessageHandler) {
    this.messages.set(channel, handler)
  }

  /** Registers all channel groups. Calls of a group without a service fail with "Method … not found". */
  groupsBind(services: Partial<Record<ChannelGroup, object>>) {
    for (const group of Object.keys(channelGroups) as ChannelGroup[])
      this.requestHandle(group, (method: unknown, ...values: unknown[]) =>
        methodCall(group, services[group], method, values),
      )
  }

  onInvoke = async (channel: string, values: unknown[]): Promise<unknown> => {
    try {
      const handler = this.requests.get(channel)
      if (!handler) throw new Error(`No handler registered for '${channel}'`)
      return await handler(...(values as never[]))
    } catch (error) {
      throw new Error(channelErrorText(channel, error))
    }
  }

  onSend = (channel: string, value?: unknown) => {
    this.messages.get(channel)?.(value)
  }
}

function methodCall(group: ChannelGroup, service: object | undefined, method: unknown, values: unknown[]): unknown {
  // Members of `Object.prototype`, such as `constructor`, must not be callable.
  const isCallable = typeof method === 'string' && !(method in Object.prototype)
  const member = isCallable ? (service as Record<string, unknown> | undefined)?.[method] : undefined
  if (!member) throw new Error(methodMissingText(group, String(method)))
  return (member as (...values: unknown[]) => unknown).apply(service, values)
}
