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
  /** Cuts the connection before the call is worked on, after its changes were written, or half-way through the answer. */
  drop?: 'before' | 'after' | 'half'
  delayMs?: number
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

export class TestSwitches {
  private faults: Fault[] = []
  private received: ReceivedCall[] = []

  faultAdd(fault: Fault) {
    this.faults.push({ ...fault })
  }

  /** The fault that this call meets, counted down. */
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
    const kept: ReceivedCall = {
      ...call,
      body: bodySize > BODY_KEPT_BYTES ? { omittedBytes: bodySize } : bodyShown(body),
      status: 0,
    }
    this.received.push(kept)
    if (this.received.length > CALLS_KEPT) this.received.shift()
    return kept
  }

  callsGet(): ReceivedCall[] {
    return this.received
  }

  reset() {
    this.faults = []
    this.received = []
  }
}

function patternMatches(pattern: string, text: string): boolean {
  const parts = pattern.split('*').map((part) => part.replace(/[.+?^${}()|[\]\\]/g, '\\$&'))
  return new RegExp(`^${parts.join('.*')}$`).test(text)
}

/** Packed lists are shown unpacked, passwords not at all. */
function bodyShown(body: unknown): unknown {
  if (typeof body !== 'object' || body === null) return body
  if (Array.isArray(body)) return body.map(bodyShown)
  return Object.fromEntries(
    Object.entries(body).map(([name, value]) => {
      if (/password/i.test(name)) return [name, '***']
      if (typeof value === 'string' && value.startsWith('H4sI')) return [name, listUnpack(value) ?? value]
      return [name, bodyShown(value)]
    }),
  )
}
