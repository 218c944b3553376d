/*
 * Lists the tracked games as cards below a heading with their number, and holds which card is
 * open. A single id is kept for the whole list, so opening one card closes the other. On the first
 * load placeholders fill the space; while games are there, a further load leaves them in place and
 * shows in aria-busy.
 */
import { useState } from 'react'
import { nounOf } from '../../../common/countText'
import { EmptyState } from '../../kit/EmptyState'
import { Skeleton } from '../../kit/Skeleton'
import { RaTrackedGameCard } from './RaTrackedGameCard'
import type { TrackedGame } from './useTrackedGames'

interface RaTrackedGamesListProps {
  games: TrackedGame[]
  isLoading: boolean
  onGameOpen: (raGameId: number) => void
}

const PLACEHOLDERS = Array.from({ length: 8 }, (_, at) => at)

export function RaTrackedGamesList({ games, isLoading, onGameOpen }: RaTrackedGamesListProps) {
  // Held by id and not by position, so the same game stays open when a sync changes the order.
  const [openId, setOpenId] = useState<TrackedGame['id'] | null>(null)
  // The number is a dash during the first load, as 0 would look like a result. Afterwards it has
  // at least two digits: 7 reads "07", 201 stays "201".
  const isFirstLoad = isLoading && games.length === 0
  return (
    <section aria-label="Tracked games">
      <header className="mb-3 flex items-baseline gap-3">
        <h2 className="font-semibold text-bright text-lg">Tracked games</h2>
        <span className="text-steel text-xs tabular-nums">
          {isFirstLoad ? '—' : String(games.length).padStart(2, '0')} {nounOf(games.length, 'result')}
        </span>
        <ul className="tracked-games-legend">
          <li data-kind="earned">Earned</li>
          <li data-kind="hardcore">Hardcore</li>
          <li>Locked</li>
        </ul>
      </header>
      {!isLoading && games.length === 0 && <EmptyState title="No tracked games yet." />}
      <div className="flex flex-col gap-2" aria-busy={isLoading}>
        {isFirstLoad && PLACEHOLDERS.map((at) => <Skeleton key={at} className="h-[74px]" />)}
        {games.map((game) => (
          <RaTrackedGameCard
            key={game.id}
            game={game}
            isOpen={game.id === openId}
            onToggle={() => setOpenId(game.id === openId ? null : game.id)}
            onGameOpen={() => onGameOpen(game.gameId)}
          />
        ))}
      </div>
    </section>
  )
}
