/*
 * Turns the recently played list, loaded by the page and passed in, into a shelf of cards. An
 * empty list gives way to the welcome for new players. With no list at all, placeholders fill the
 * shelf, and after a failure a notice with a retry joins them.
 */
import type { UserGame } from '../../../common/records'
import { RecentlyPlayedCard } from '../../game/RecentlyPlayedCard'
import { TextButton } from '../../kit/ComponentKit'
import { SectionHeader } from '../../kit/SectionHeader'
import { Skeleton } from '../../kit/Skeleton'
import { HorizontalScrollRow } from '../../kit/shelf/HorizontalScrollRow'
import { recentlyPlayedRemove } from '../../state/games/dashboardLoaders'
import type { Loaded } from '../../state/loader/useLoaded'
import { useHistoryNavigate } from '../../state/navigation/useHistoryNavigate'
import { FirstGameSection } from './FirstGameSection'

const CARD_WIDTH = 252
const PICTURE_HEIGHT = 168
const PLACEHOLDERS = 8
/** In pixels. The dashboard's shelves reach to both edges of the page. */
export const ROW_EDGE = 24

/** The games that the player played last. */
export function ContinuePlayingSection({ recent: { value, error, retry } }: { recent: Loaded<UserGame[]> }) {
  const { navigate } = useHistoryNavigate()
  // Only a list that has arrived empty counts. While loading or after a failure the value is
  // undefined, so a player whose list is merely missing is not greeted as a new one.
  if (value?.length === 0) return <FirstGameSection />
  const cards = value?.map((userGame) => ({
    id: userGame.id,
    content: (
      <RecentlyPlayedCard
        userGame={userGame}
        width={CARD_WIDTH}
        height={PICTURE_HEIGHT}
        onRemoveFromRecentlyPlayed={recentlyPlayedRemove}
      />
    ),
  }))
  // The notice and the data-failed mark need both an error and no value, so a failed reload leaves
  // the held cards as they are. Turning false into undefined drops the attribute altogether
  // instead of writing "false".
  return (
    <section aria-label="Continue Playing">
      <SectionHeader
        title="Continue Playing"
        viewAllLabel="View all continue playing games"
        onViewAll={() => navigate('/library/recently-played/')}
      />
      <div className="dashboard-row" data-failed={(!value && error !== undefined) || undefined}>
        <HorizontalScrollRow items={cards ?? placeholders} itemWidth={CARD_WIDTH} gap={16} edgePadding={ROW_EDGE} />
        {!value && error !== undefined && (
          <p role="status" className="dashboard-row-notice">
            Could not load the games that you played last. <TextButton onClick={retry}>Try again</TextButton>
          </p>
        )}
      </div>
    </section>
  )
}

/**
 * A picture of 168 pixels and a text block of 74 make each placeholder 242 pixels tall.
 */
const placeholders = Array.from({ length: PLACEHOLDERS }, (_, id) => ({
  id,
  content: (
    <>
      <Skeleton style={{ height: PICTURE_HEIGHT }} />
      <div className="flex h-[74px] flex-col gap-1.5 pt-2.5">
        <Skeleton className="h-[18px] w-24" />
        <Skeleton className="h-[33px]" />
      </div>
    </>
  ),
}))
