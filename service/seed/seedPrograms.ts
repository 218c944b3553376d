import { join } from 'node:path'
import type { Store } from '../store/Store'

const ID = 'programs'

/** Notes which programs the demo library has brought, before a player can change its records. */
export function programsSeed(store: Store, accountId: string, dataFolder: string) {
  const paths = [
    ...store.find('userEmulator', { accountId }).map(({ path, exe }) => join(path, exe)),
    ...store.find('userEmulatorCore', { accountId }).map(({ path }) => path),
    ...store.find('userFile', { accountId, systemCode: 'PC' }).map(({ path }) => path),
  ]
  store.put('setting', { id: ID, value: paths.filter((path) => path.startsWith(dataFolder)) })
}

export const programsSeeded = (store: Store) => (store.get('setting', ID)?.value ?? []) as string[]
