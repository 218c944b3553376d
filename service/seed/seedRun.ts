import type { Store } from '../store/Store'
import { accountsSeed } from './seedAccounts'
import { systemsSeed } from './seedCatalog'

// Raise a step's version when its data has changed: data folders of earlier builds then get the new records. Steps use
// fixed ids, so that they replace what they brought before and leave alone what players have made.
const steps: Record<string, { version: number; run: (store: Store, dataFolder: string, now: Date) => void }> = {
  systems: { version: 1, run: systemsSeed },
  accounts: { version: 1, run: accountsSeed },
}

export function seedRun(store: Store, dataFolder: string, now: Date) {
  store.transaction(() => {
    for (const [name, { version, run }] of Object.entries(steps)) {
      const id = `seed:${name}`
      if (store.get('setting', id)?.value === version) continue
      run(store, dataFolder, now)
      store.put('setting', { id, value: version })
    }
  })
}
