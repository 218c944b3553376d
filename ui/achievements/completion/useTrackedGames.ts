/*
 * Loads the completion entries page by page and returns the loaded ones sorted, together with the
 * state of the list. When the tab mounts, it also asks for a sync of the unlocks, and a sync that
 * succeeds refreshes the list and loads the jam games anew. Until then the player sees what the
 * first load brought.
 */
import { useEffect, useEffectEvent, useMemo } from 'react'
import type { Id, RaCompletionEntry } from '../../../common/records'
import { utcTimeRead } from '../../../common/records/utcTimeRead'
import { isServiceFailure } from '../../../common/serviceAnswer'
import { RA_COMPLETION_PAGE_SIZE, raUserProgressLoader } from '../../state/achievements/RaUserStore'
import { playJamLoader } from '../../state/achievements/raEvents'
import type { ListPage } from '../../state/loader/pagedList'
import { usePagedList } from '../../state/loader/usePagedList'

export type TrackedGame = RaCompletionEntry & { id: Id }

interface PageInfo {
  hasNoCredentials: boolean
}

async function pageLoad(page: number): Promise<ListPage<TrackedGame, PageInfo>> {
  // Pages count from 1. With a page size of 200, page 1 starts at offset 0 and page 2 at 200.
  const key = { offset: (page - 1) * RA_COMPLETION_PAGE_SIZE, count: RA_COMPLETION_PAGE_SIZE }
  const loaded = await raUserProgressLoader.load(key, { force: true })
  // A null answer stands for missing credentials: it gives no items, no further page and the flag
  // that brings up the prompt.
  return {
    items: (loaded?.results ?? []).map((game) => ({ ...game, id: String(game.gameId) })),
    // The count is compared with the service's total: 200 < 201 offers another page, 201 < 201
    // does not.
    hasMore: (count) => count < (loaded?.total ?? 0),
    info: { hasNoCredentials: loaded === null },
  }
}

/** The games that the player has unlocks in at RetroAchievements, the latest first. */
export function useTrackedGames() {
  const list = usePagedList<TrackedGame, PageInfo>({ name: 'RaAchievementsTab', key: 'completion', pageLoad })
  // As an effect event it sees the list of the latest render, while the effect below can keep its
  // empty dependencies and does not sync again on each render.
  const onSynced = useEffectEvent(() => {
    list.refresh()
    // The loader logs and keeps a failure.
    playJamLoader.load(undefined, { force: true }).catch(() => undefined)
  })
  useEffect(() => {
    // Turned off on unmount, so a late answer does not refresh a list that is gone.
    let isShown = true
    ipc.apiVantor.raSyncUserAchievements().then(
      (answer) => {
        // Missing credentials and service failures arrive as ordinary answers, not as rejections,
        // and have to be ruled out before the refresh.
        const hasNoCredentials = typeof answer === 'object' && answer !== null && 'noCredentials' in answer
        if (isShown && !hasNoCredentials && !isServiceFailure(answer)) onSynced()
      },
      (error) => console.error('[RaAchievementsTab] The unlocks were not synced:', error),
    )
    return () => {
      isShown = false
    }
  }, [])
  const games = useMemo(() => raCompletionSort(list.items), [list.items])
  // Info is missing before the first page, and the comparison with true keeps the prompt away
  // until then.
  return { ...list, games, hasNoCredentials: list.info?.hasNoCredentials === true }
}

export const raCompletionSort = <Game extends Pick<RaCompletionEntry, 'mostRecentAwardedDate' | 'title'>>(
  games: Game[],
): Game[] => {
  // A missing or unreadable date becomes 0 and sorts last. Left as NaN, the subtraction would be
  // falsy and the title would decide even against dated games, which gives no consistent order.
  const timeOf = ({ mostRecentAwardedDate }: Game) => utcTimeRead(mostRecentAwardedDate ?? '').getTime() || 0
  return games.toSorted(
    (one, other) =>
      timeOf(other) - timeOf(one) || one.title.localeCompare(other.title, undefined, { sensitivity: 'base' }),
  )
}
