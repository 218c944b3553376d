/*
 * Puts together the rows of the big-picture dashboard by calling one hook per row and then
 * dropping the rows whose isShown is false. The hooks run at each render whether or not their row
 * ends up on screen, because React needs the same hooks in the same order every time. Hiding is
 * therefore left to the filter at the end. The collection rows share useCollectionsRow and differ
 * in the loaded data and texts they hand to it.
 */
import { useMemo } from 'react'
import { useSearchParams } from 'react-router'
import { countText } from '../../../common/countText'
import { CollectionType } from '../../../common/enumerations'
import type { Collection } from '../../../common/records'
import type { DashboardRow } from '../../bigPictureKit/DashboardRow'
import { useChallengesRow } from '../../challenges/bigPicture/useChallengesRow'
import { useFeaturedQuizzesRow } from '../../music/bigPicture/quiz/useFeaturedQuizzesRow'
import { useDiscoverMusicRow } from '../../music/bigPicture/radio/useDiscoverMusicRow'
import { popularLoader } from '../../state/collections/popularLoader'
import { orderPopularSystemCollections, popularCollectionLabel } from '../../state/collections/popularSystemCollections'
import { collectionsRandomLoader, discoveryLoader, favoritesLoader } from '../../state/games/dashboardLoaders'
import { useLoaded } from '../../state/loader/useLoaded'
import { useCollectionGamesRow } from './useCollectionGamesRow'
import { useCollectionsRow } from './useCollectionsRow'
import { useContinuePlayingRow } from './useContinuePlayingRow'
import { useEventAchievementsRow } from './useEventAchievementsRow'
import { usePlayJamRow } from './usePlayJamRow'

/**
 * Shared by both Discover rows, so each asks for at most eight random entries.
 */
const DISCOVER_LIMIT = 8
/**
 * Made once outside the hook, so useLoaded gets the same object at each render.
 */
const COLLECTIONS = { type: CollectionType.COLLECTION, limit: DISCOVER_LIMIT }
const FRANCHISES = { type: CollectionType.FRANCHISE, limit: DISCOVER_LIMIT }

const gamesText = ({ gameCount }: Collection) => countText(gameCount, 'game')

/** The rows of the dashboard from top to bottom, without those that have nothing to show. */
export function useDashboardRows(): DashboardRow[] {
  // With zone=dashboard in the address maxAgeMs is Infinity, and with another zone or none it is
  // 0. Both Discover rows use the same value.
  const [query] = useSearchParams()
  // Random collections change at each visit, except for a player who comes back to one of the cards.
  const maxAgeMs = query.get('zone') === 'dashboard' ? Number.POSITIVE_INFINITY : 0
  // Don't put an entry behind a condition or an early return: building this array is what calls
  // the hooks.
  const rows = [
    useContinuePlayingRow(),
    useCollectionGamesRow({ id: 'discoveryCollection', title: 'Recommended for you', loader: discoveryLoader }),
    useCollectionGamesRow({ id: 'favoritesCollection', title: 'Favorites', loader: favoritesLoader }),
    useEventAchievementsRow('Daily'),
    useEventAchievementsRow('Weekly'),
    useChallengesRow(),
    usePlayJamRow(),
    useCollectionsRow({
      id: 'popularGamesBySystem',
      title: 'Popular Games by System',
      contextLabel: 'systems',
      loadingCount: 8,
      loaded: usePopularCollections(),
      labelGet: popularCollectionLabel,
    }),
    useDiscoverMusicRow(),
    useFeaturedQuizzesRow(),
    useCollectionsRow({
      id: 'collections',
      title: 'Discover Collections',
      contextLabel: 'collections',
      loadingCount: 4,
      loaded: useLoaded(collectionsRandomLoader, COLLECTIONS, { maxAgeMs }),
    }),
    useCollectionsRow({
      id: 'franchises',
      title: 'Discover Franchises',
      contextLabel: 'franchises',
      loadingCount: 4,
      loaded: useLoaded(collectionsRandomLoader, FRANCHISES, { maxAgeMs }),
      subtitleGet: gamesText,
    }),
  ]
  // biome-ignore lint/correctness/useExhaustiveDependencies: the list is as new as its newest row.
  return useMemo(() => rows.filter(({ isShown }) => isShown), rows)
}

const POPULAR_SYSTEMS_MAX = 7

/**
 * Replaces the loader's raw answer with the ordered collections and passes its other fields on.
 * While there is no value the result has none either, instead of an empty list that would look
 * like a finished load.
 */
function usePopularCollections() {
  const loaded = useLoaded(popularLoader)
  const { value } = loaded
  const collections = useMemo(
    () =>
      value &&
      orderPopularSystemCollections(value.collections, value.userCodes, value.communityCodes, POPULAR_SYSTEMS_MAX),
    [value],
  )
  // The new value must come after the spread, or the raw one would win.
  return { ...loaded, value: collections }
}
