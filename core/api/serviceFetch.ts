// Node's fetch as the service client needs it.
import { text } from 'node:stream/consumers'
import { eventLoopYield } from '../system/eventLoopYield'

// Left to itself, fetch gives up on an answer after five minutes. Some answers take longer to make, and a call names
// a limit of its own where it wants one. The class behind fetch is found through its global instance, which stands
// once any part of fetch has been used.
function patientDispatcherCreate(): unknown {
  new Response()
  const dispatcher = (globalThis as Record<symbol, unknown>)[Symbol.for('undici.globalDispatcher.1')]
  const Agent = dispatcher?.constructor as (new (options: object) => unknown) | undefined
  return Agent && new Agent({ headersTimeout: 0, bodyTimeout: 0 })
}

let dispatcher: unknown

export function serviceFetch(url: string, options: RequestInit): Promise<Response> {
  dispatcher ??= patientDispatcherCreate()
  return fetch(url, { ...options, dispatcher } as RequestInit)
}

/** Members without a value are left out; lists and records travel as JSON text. */
export function queryText(query: object): string {
  const values = new URLSearchParams()
  for (const [key, value] of Object.entries(query))
    if (value !== undefined && value !== null)
      values.set(key, typeof value === 'object' ? JSON.stringify(value) : String(value))
  return values.size ? `?${values}` : ''
}

/** The JSON value of an answer, or its text when it is none. */
export async function answerRead(response: Response): Promise<unknown> {
  // Piece by piece as it arrives: a whole library takes a while to decode, and the window's calls come in between.
  const content = response.body ? await text(response.body) : ''
  await eventLoopYield()
  try {
    return JSON.parse(content)
  } catch {
    return content
  }
}
