/*
 * Describes a dashboard row for a collection whose games come from the given loader. Once there is
 * a value, it outweighs both loading and errors, so cards that are on screen stay there during a
 * reload or after a failed one. The row hides itself only when a loaded list turns out to be
 * empty.
 */
import { useMemo } from 'react'
import type { CollectionGame } from '../../../common/records'
import { BigPictureCardCollectionGame } from '../../bigPictureKit/cards'
import type { DashboardRow } from '../../bigPictureKit/DashboardRow'
import type { DashboardSectionId } from '../../state/bigPicture/BigPictureRoutes'
import type { KeyedLoader } from '../../state/loader/keyedLoader'
import { useLoaded } from '../../state/loader/useLoaded'
import { dashboardGameOpen } from './dashboardGameOpen'

const LIMIT = 8
const WIDTH = 220

interface CollectionGamesRowOptions {
  id: DashboardSectionId
  title: string
  loader: KeyedLoader<void, CollectionGame[]>
}

/** The first games of one of the player's built-in collections. */
export function useCollectionGamesRow({ id, title, loader }: CollectionGamesRowOptions): DashboardRow {
  const { value, isLoading, error } = useLoaded(loader)
  return useMemo(() => {
    // Counting, drawing and opening all use this shortened list, so an index means the same game
    // in each of them.
    const items = (value ?? []).slice(0, LIMIT)
    return {
      id,
      title,
      isShown: !value || items.length > 0,
      isLoading: isLoading && !value,
      error: value ? undefined : error,
      cardWidth: WIDTH,
      cardHeight: 336,
      itemCount: items.length,
      loadingCount: LIMIT,
      contextLabel: 'favorites',
      // Expects an index below itemCount; the assertions would not catch a larger one.
      renderCard: (index, isHighlighted) => (
        <BigPictureCardCollectionGame
          key={items[index]!.id}
          collectionGame={items[index]!}
          isHighlighted={isHighlighted}
          width={WIDTH}
        />
      ),
      // An index without a game passes on an undefined id, for which dashboardGameOpen does
      // nothing.
      itemOpen: (index, place) => dashboardGameOpen(items[index]?.gameId, items[index]?.game?.systemCode, place),
    }
  }, [value, isLoading, error, id, title])
}
