// The current events of RetroAchievements and the games of its weekly PlayJam hub.
import { keyedLoaderCreate } from '../loader/keyedLoader'
import { raAnswerOrThrow } from './raAnswer'

const HUB_FAILED = 'Failed to load PlayJam games.'
const EVENTS_FAILED = 'Failed to load active event achievements.'

let isSyncPending = false
let syncUnderWay: Promise<void> | null = null

/** After a game, has the service read the player's new unlocks first: events and hub both show them. */
async function syncIfPending(): Promise<void> {
  if (isSyncPending) {
    isSyncPending = false
    syncUnderWay = raAnswerOrThrow(ipc.apiVantor.raSyncUserAchievements(), 'The service could not read them.').then(
      () => undefined,
      // Without the sync, only an older progress is shown.
      (error) => console.error('[playjam] Not synced:', error),
    )
  }
  await syncUnderWay
}

export const playJamLoader = keyedLoaderCreate('[playjam] The hub was not loaded', async () => {
  await syncIfPending()
  const hub = await raAnswerOrThrow(ipc.apiVantor.raWeeklyHubGet(), HUB_FAILED)
  if (!Array.isArray(hub?.games)) throw new Error(HUB_FAILED)
  return hub
})

export const activeEventsLoader = keyedLoaderCreate('[ActiveEventsStore] The events were not loaded', async () => {
  await syncIfPending()
  const events = await raAnswerOrThrow(ipc.apiVantor.raActiveEventsGet(), EVENTS_FAILED)
  if (!Array.isArray(events?.groups)) throw new Error(EVENTS_FAILED)
  return events
})

/** The next load has the service read the player's unlocks first. */
export function playJamInvalidate(): void {
  isSyncPending = true
  playJamLoader.outdate()
  activeEventsLoader.outdate()
}
