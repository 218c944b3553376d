// What is going on at RetroAchievements for everybody: this week's games and the events with their achievements.
import { keyedLoaderCreate } from '../loader/keyedLoader'
import { raAnswerOrThrow } from './raAnswer'

const HUB_FAILED = 'Failed to load PlayJam games.'

let isSyncPending = false

export const playJamLoader = keyedLoaderCreate('[playjam] The hub was not loaded', async () => {
  if (isSyncPending) {
    isSyncPending = false
    // Without it, the hub only shows an older progress.
    await raAnswerOrThrow(ipc.apiVantor.raSyncUserAchievements(), 'The service could not read them.').catch((error) =>
      console.error('[playjam] Not synced:', error),
    )
  }
  const hub = await raAnswerOrThrow(ipc.apiVantor.raWeeklyHubGet(), HUB_FAILED)
  if (!Array.isArray(hub.games)) throw new Error(HUB_FAILED)
  return hub
})

export const activeEventsLoader = keyedLoaderCreate('[ActiveEventsStore] The events were not loaded', async () =>
  raAnswerOrThrow(ipc.apiVantor.raActiveEventsGet(), 'Failed to load active event achievements.'),
)

/** The next load has the service read the player's unlocks first. */
export function playJamInvalidate(): void {
  isSyncPending = true
  playJamLoader.clear()
}
