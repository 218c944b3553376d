import { listUnpack } from './Values'

// What tests need and the real service does not have: failures on request, and a record of every call.

export interface Fault {
  method?: string
  /** Of the whole address or below the service's base; `*` stands for anything. */
  path: string
  times?: number
  status?: number
  message?: string | string[]
  /** An error status without a body. */
  emptyBody?: number
  /**
   * Comes instead of the answer, like half a file or the sign-in page of a network. With a `status`, it is the page of a
   * gateway before a service that is away.
   */
  text?: string
  /** Cuts the connection before the call is worked on, after its changes were written, or half-way through the answer. */
  drop?: 'before' | 'after' | 'half'
  delayMs?: number
  /** Sent with an error status: the seconds after which the service wants to be asked again. */
  retryAfter?: number
  /** The answer comes without Content-Length. */
  noLength?: boolean
}

export interface ReceivedCall {
  method: string
  path: string
  query: Record<string, string>
  headers: Record<string, unknown>
  body: unknown
  status: number
}

const CALLS_KEPT = 1000
const BODY_KEPT_BYTES = 4_000_000
/** The limit for all kept bodies together: the service may run for days. */
const BODIES_KEPT_BYTES = 64_000_000

export class TestSwitches {
  private faults: Fault[] = []
  private received: { call: ReceivedCall; bodySize: number }[] = []

  faultAdd(fault: Fault) {
    this.faults.push({ ...fault })
  }

  /** The fault that applies to this call, if any. Reduces the number of times that it is left. */
  faultTake(method: string, path: string, basePath: string): Fault | undefined {
    const short = path.startsWith(basePath) ? path.slice(basePath.length) : path
    const found = this.faults.find(
      (fault) =>
        (!fault.method || fault.method === '*' || fault.method.toUpperCase() === method) &&
        [path, short].some((text) => patternMatches(fault.path, text)),
    )
    if (found?.times !== undefined && --found.times <= 0) this.faults = this.faults.filter((fault) => fault !== found)
    return found
  }

  callAdd(call: Omit<ReceivedCall, 'status' | 'body'>, body: unknown, bodySize: number): ReceivedCall {
    const isKept = bodySize <= BODY_KEPT_BYTES
    const kept = secretsBlank({ ...call, body: isKept ? body : { omittedBytes: bodySize }, status: 0 })
    this.received.push({ call: kept, bodySize: isKept ? bodySize : 0 })
    let total = this.received.reduce((sum, entry) => sum + entry.bodySize, 0)
    while (this.received.length > CALLS_KEPT || total > BODIES_KEPT_BYTES) total -= this.received.shift()!.bodySize
    return kept
  }

  /** Packed lists are shown unpacked. */
  callsGet(): ReceivedCall[] {
    return this.received.map(({ call }) => ({
      ...call,
      body: textsChange(call.body, (_, text) => (text.startsWith('H4sI') ? (listUnpack(text) ?? text) : text)),
    }))
  }

  faultsClear() {
    this.faults = []
  }

  reset() {
    this.faultsClear()
    this.received = []
  }
}

function patternMatches(pattern: string, text: string): boolean {
  const parts = pattern.split('*').map((part) => part.replace(/[.+?^${}()|[\]\\]/g, '\\$&'))
  return new RegExp(`^${parts.join('.*')}$`).test(text)
}

// `p` and `t` are password and token in the calls of an emulator core.
const SECRET_NAME = /password|token|secret|signature|cookie|authorization|^deviceCode$|^[pt]$/i

/** Headers, query and body without what would let a reader in. "Bearer null" is what a call without a session sends. */
const secretsBlank = (call: ReceivedCall) =>
  textsChange(call, (name, text) => {
    return SECRET_NAME.test(name) && text !== 'Bearer null' ? '***' : text
  }) as ReceivedCall

/** The same value with each of its texts, however deep, replaced by what the function makes of it. */
function textsChange(value: unknown, change: (name: string, text: string) => unknown, name = ''): unknown {
  if (typeof value === 'string') return change(name, value)
  if (Array.isArray(value)) return value.map((element) => textsChange(element, change, name))
  if (typeof value !== 'object' || value === null) return value
  return Object.fromEntries(Object.entries(value).map(([key, inner]) => [key, textsChange(inner, change, key)]))
}
