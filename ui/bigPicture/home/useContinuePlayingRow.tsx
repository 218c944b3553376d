/*
 * Describes the dashboard row of recently played games. Unlike the rows of collections it is shown
 * even when empty, with a hint on how to start. It also lists the ids of its games in card order,
 * by which the dashboard finds the selected game again when the order changes.
 */
import { Gamepad2 } from 'lucide-react'
import { useMemo } from 'react'
import { BigPictureRecentlyPlayedCard } from '../../bigPictureKit/cards'
import type { DashboardRow } from '../../bigPictureKit/DashboardRow'
import { recentlyPlayedLoader } from '../../state/games/dashboardLoaders'
import { useLoaded } from '../../state/loader/useLoaded'
import { dashboardGameOpen } from './dashboardGameOpen'

const LIMIT = 10
/**
 * Shared by the row and its cards. The row adds 47 to the image height, which makes 227 in all.
 */
const CARD = { width: 320, imageHeight: 180 }

/** The games that the player has last played, the latest first. */
export function useContinuePlayingRow(): DashboardRow {
  const { value, isLoading, error } = useLoaded(recentlyPlayedLoader)
  return useMemo(() => {
    // Keeps the loader's order. A selected game that drops out of these ten is no longer found by
    // its id, and the selection then stays at its index.
    const games = (value ?? []).slice(0, LIMIT)
    return {
      id: 'recentlyPlayed',
      title: 'Continue Playing',
      isShown: true,
      isLoading: isLoading && !value,
      error: value ? undefined : error,
      emptyContent: (
        <div className="bp-first-game">
          <p className="font-bold text-bright text-lg">Play a game to get started</p>
          <p className="flex items-center gap-3">
            <Gamepad2 aria-hidden /> Pick a system from the strip above, then launch any game.
          </p>
        </div>
      ),
      cardWidth: CARD.width,
      cardHeight: CARD.imageHeight + 47,
      itemCount: games.length,
      itemIds: games.map(({ gameId }) => gameId),
      loadingCount: LIMIT,
      contextLabel: 'games played',
      renderCard: (index, isHighlighted) => (
        <BigPictureRecentlyPlayedCard
          key={games[index]!.id}
          userGame={games[index]!}
          isHighlighted={isHighlighted}
          {...CARD}
        />
      ),
      itemOpen: (index, place) => {
        const game = games[index]
        // The system of the nested game record comes first; the entry's own code fills in when
        // that is missing.
        if (game) dashboardGameOpen(game.gameId, game.game?.systemCode ?? game.systemCode, place)
      },
    }
  }, [value, isLoading, error])
}
