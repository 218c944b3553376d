/*
 * Makes the dashboard row of the jam games from playJamLoader: it cuts the list, counts the games
 * in the library, draws the cards and launches the chosen one. The row is memoized on the loaded
 * state, and a ref gives it the newest launcher.
 */
import { useMemo, useRef } from 'react'
import { countText } from '../../../common/countText'
import { PLAYJAM_CARD_HEIGHT, PLAYJAM_CARD_WIDTH, PlayJamGameCard } from '../../achievements/events/eventCards'
import type { DashboardRow } from '../../bigPictureKit/DashboardRow'
import { useBigPictureGameLauncher } from '../../bigPictureKit/useBigPictureGameLauncher'
import { playJamLoader } from '../../state/achievements/raEvents'
import { useLoaded } from '../../state/loader/useLoaded'

/**
 * Also the number of placeholders while loading, so the row doesn't grow when a full list arrives.
 */
const LIMIT = 7

/** The games that everybody plays this week. */
export function usePlayJamRow(): DashboardRow {
  const { value, isLoading, error } = useLoaded(playJamLoader)
  const launcher = useBigPictureGameLauncher()
  const latestLauncher = useRef(launcher)
  latestLauncher.current = launcher
  return useMemo(() => {
    // The counts in meta are taken after this cut. Of 12 games 7 remain, and a library game in
    // tenth place is not counted.
    const games = (value?.games ?? []).slice(0, LIMIT)
    return {
      id: 'playJamAchievements',
      title: 'RetroAchievements Playjam',
      meta:
        value && `${countText(games.length, 'game')} · ${games.filter(({ inLibrary }) => inLibrary).length} in library`,
      isShown: !value || games.length > 0,
      isLoading: isLoading && !value,
      error: value ? undefined : error,
      cardWidth: PLAYJAM_CARD_WIDTH,
      cardHeight: PLAYJAM_CARD_HEIGHT,
      itemCount: games.length,
      loadingCount: LIMIT,
      contextLabel: 'jam games',
      renderCard: (index, isHighlighted) => (
        <PlayJamGameCard
          key={games[index]!.raGameId}
          game={games[index]!}
          isSelected={isHighlighted}
          isFocused={isHighlighted}
        />
      ),
      // The index points into the shortened list, the same one that renderCard and itemCount use.
      itemOpen: (index, { returnHref, ...gamePageFromDashboard }) =>
        void latestLauncher.current.launchPlayJamGame(games[index]!, { returnHref, gamePageFromDashboard }),
    }
  }, [value, isLoading, error])
}
