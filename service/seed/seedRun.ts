import type { Store } from '../store/Store'
import { accountsSeed, demoAccountId } from './seedAccounts'
import { systemsSeed } from './seedCatalog'
import { challengesSeed } from './seedChallenges'
import { emulatorsSeed } from './seedEmulators'
import { cheatsSeed, outsideCatalogsSeed, systemFilesSeed } from './seedExtras'
import { gamesSeed } from './seedGames'
import { historySeed } from './seedHistory'
import { librarySeed } from './seedLibrary'
import { musicSeed } from './seedMusic'
import { playersSeed } from './seedPlayers'
import { retroAchievementsSeed } from './seedRetroAchievements'
import { trackerMapsSeed } from './seedTrackerMaps'

interface SeedStep {
  version: number
  run: (store: Store, dataFolder: string, now: Date) => void
}

/** Both have the same library, each their own. */
const players = ['dev-player', 'dev-admin'].map(demoAccountId)

// Raise a step's version when its data has changed: data folders of earlier builds then get the new records. Steps use
// fixed ids, so that they replace what they brought before and leave alone what players have made.
const steps: Record<string, SeedStep> = {
  systems: { version: 1, run: systemsSeed },
  games: { version: 2, run: gamesSeed },
  systemFiles: { version: 1, run: systemFilesSeed },
  cheats: { version: 1, run: cheatsSeed },
  outsideCatalogs: { version: 2, run: outsideCatalogsSeed },
  accounts: { version: 1, run: accountsSeed },
  library: {
    version: 1,
    run: (store, dataFolder, now) => {
      for (const accountId of players) {
        librarySeed(store, accountId, dataFolder)
        emulatorsSeed(store, accountId, dataFolder)
        historySeed(store, accountId, now)
        // The next computer that signs in takes the new records over.
        store.change('account', store.get('account', accountId)!, { isUnclaimed: true })
      }
    },
  },
  music: { version: 1, run: (store) => musicSeed(store, players[0]!) },
  players: { version: 1, run: (store, _, now) => playersSeed(store, players, now) },
  challenges: { version: 1, run: (store, _, now) => challengesSeed(store, players, now) },
  retroAchievements: { version: 1, run: (store, _, now) => retroAchievementsSeed(store, players, now) },
  trackerMaps: { version: 1, run: trackerMapsSeed },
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
