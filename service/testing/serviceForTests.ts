import { gzipSync } from 'node:zlib'
import { folderTemporary } from '../../tests/support/temporaryFiles'
import { type ServiceOptions, serviceStart } from '../serviceStart'

export const listPack = (list: unknown[]) => gzipSync(JSON.stringify(list)).toString('base64')

interface CallOptions {
  token?: string
  query?: Record<string, unknown>
  body?: Record<string, unknown> | FormData
}

/** A real service on a free port, with its data in a folder of its own. */
export async function serviceForTests(options: Partial<ServiceOptions> = {}) {
  const dataFolder = options.dataFolder ?? folderTemporary()
  const service = await serviceStart({ port: 0, dataFolder, ...options })
  const origin = new URL(service.url).origin

  /** Calls as the program does, from the computer "Desk". Addresses that begin with `/_` lie beside the service. */
  async function call(method: string, path: string, { token = 'dev-new', query = {}, body }: CallOptions = {}) {
    const identity = { computerName: 'Desk', os: 'LINUX' }
    const url = new URL(path.startsWith('/_') ? origin + path : service.url + path)
    const isReading = method === 'GET'
    for (const [name, value] of Object.entries({ ...(isReading && identity), ...query }))
      url.searchParams.set(name, typeof value === 'object' ? JSON.stringify(value) : String(value))
    const response = await fetch(url, {
      method,
      headers: {
        Authorization: `Bearer ${token}`,
        ...(!(body instanceof FormData) && { 'Content-Type': 'application/json' }),
      },
      body: isReading ? undefined : body instanceof FormData ? body : JSON.stringify({ ...identity, ...body }),
    })
    const text = await response.text()
    // Each test states what it expects of an answer.
    // biome-ignore lint/suspicious/noExplicitAny: the answers of two hundred endpoints
    return { status: response.status, body: (text ? JSON.parse(text) : undefined) as any }
  }

  return {
    ...service,
    origin,
    dataFolder,
    call,
    get: async (path: string, query?: Record<string, unknown>, token?: string) =>
      (await call('GET', path, { query, token })).body,
  }
}

export type ServiceForTests = Awaited<ReturnType<typeof serviceForTests>>
