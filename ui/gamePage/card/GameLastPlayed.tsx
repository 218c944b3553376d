import { useEffect } from 'react'
import { GamePlayStatus, UsageEntityType, UsageEventType } from '../../../common/enumerations'
import type { Id } from '../../../common/records'
import { apiListOrThrow } from '../../../common/serviceAnswer'
import { fromNowLocal } from '../../kit/format/formatters'
import { keyedLoaderCreate } from '../../state/loader/keyedLoader'
import { useLoaded } from '../../state/loader/useLoaded'

const lastPlayedLoader = keyedLoaderCreate('[GameLastPlayed] Not loaded', async (gameId: Id) => {
  const events = await ipc.apiVantor.eventsGet({
    event: UsageEventType.PLAY,
    entityType: UsageEntityType.GAME,
    entityId: gameId,
    limit: 1,
    uniqueEntities: true,
    includeHidden: false,
  })
  return apiListOrThrow(events, 'The last play could not be loaded.')[0]?.createdAt ?? null
})

/** When the player last played the game, in words. */
export function GameLastPlayed({ gameId }: { gameId: Id }) {
  const { value } = useLoaded(lastPlayedLoader, gameId)
  useEffect(
    () =>
      ipc.apiEmulator.onGamePlayStatusChanged((status) => {
        // The loader logs a failure, and the time that is shown stays.
        if (status !== GamePlayStatus.PLAYING) lastPlayedLoader.load(gameId, { force: true }).catch(() => undefined)
      }),
    [gameId],
  )
  return value ? fromNowLocal(value) : 'Never'
}
