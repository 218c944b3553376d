import { randomBytes } from 'node:crypto'
import { existsSync, mkdirSync, renameSync } from 'node:fs'
import { join } from 'node:path'
import { endpoints } from './endpoints'
import { testEndpoints } from './endpoints/testEndpoints'
import { SERVICE_PATH, type ServerParts, ServiceServer } from './http/ServiceServer'
import { seedRun } from './seed/seedRun'
import { sitesCreate } from './sites'
import { isStoreDamage, Store } from './store/Store'

export const databasePathGet = (dataFolder: string) => join(dataFolder, 'service.db')

export interface ServiceOptions {
  /** 0 takes any free port. */
  port: number
  /** Everything that the service keeps; made when it is missing. */
  dataFolder: string
  now?: () => Date
  outdatedEnd?: ServerParts['outdatedEnd']
}

export interface RunningService {
  port: number
  /** The base of every call: `http://localhost:<port>/vantor`. */
  url: string
  /** How long nobody has called. */
  idleMs(): number
  stop(): Promise<void>
}

export async function serviceStart({
  port,
  dataFolder,
  now = () => new Date(),
  outdatedEnd,
}: ServiceOptions): Promise<RunningService> {
  mkdirSync(dataFolder, { recursive: true })
  const store = storeOpen(dataFolder, now())
  try {
    const seed = () => seedRun(store, dataFolder, now())
    seed()
    const server = new ServiceServer({
      store,
      dataFolder,
      secret: secretGet(store),
      endpoints,
      sites: sitesCreate(dataFolder),
      testCalls: (switches) => testEndpoints(switches, store, seed),
      now,
      outdatedEnd,
    })
    const chosen = await server.start(port)
    return {
      port: chosen,
      url: `http://localhost:${chosen}${SERVICE_PATH}`,
      idleMs: () => server.idleMs(),
      stop: async () => {
        await server.stop()
        store.close()
      },
    }
  } catch (error) {
    store.close()
    throw error
  }
}

/** A damaged database is renamed, so that its content can still be rescued, and a new one is made. */
function storeOpen(dataFolder: string, now: Date): Store {
  const path = databasePathGet(dataFolder)
  try {
    return new Store(path)
  } catch (error) {
    if (!isStoreDamage(error)) throw error
    const aside = join(dataFolder, `service-damaged-${now.toISOString().replace(/\D/g, '')}.db`)
    for (const end of ['', '-wal', '-shm']) if (existsSync(path + end)) renameSync(path + end, aside + end)
    console.error(`[Service] ${path} is damaged. It is kept as ${aside}, and the service starts anew.`, error)
    return new Store(path)
  }
}

/** Signs the addresses of stored files; made once for each data folder. */
function secretGet(store: Store): string {
  const known = store.get('setting', 'secret')
  const secret = known ?? store.put('setting', { id: 'secret', value: randomBytes(32).toString('hex') })
  return String(secret.value)
}
