import type { Playlist } from '../../../common/records'
import { SectionHeader, ViewAllButton } from '../../kit/SectionHeader'
import { useHistoryNavigate } from '../../state/navigation/useHistoryNavigate'
import { FeaturedQuizzes } from '../quiz/editions/FeaturedQuizzes'
import { discoverMusicStations } from './discoverMusicStations'
import { RADIO_CARDS_USE_TUNER_DIAL, RadioCardSkeleton, RadioRowSkeleton } from './RadioGridLayout'
import { RadioStationCards } from './RadioStationCards'
import { useRadioStations } from './RadioStationsStore'
import { useRadioStationStart } from './radioStationStart'

interface DiscoverMusicProps {
  /** A short selection for the dashboard, or all stations. */
  variant?: 'section' | 'page'
  showHeading?: boolean
}

/** Radio stations, which start at a press where they are on air. */
export function DiscoverMusic({ variant = 'section', showHeading = true }: DiscoverMusicProps) {
  const { hasLoadedOnce, loadError, ...lists } = useRadioStations()
  const { navigate } = useHistoryNavigate()
  const { cards, hasMore, total } = discoverMusicStations(lists, variant)
  const isLoading = !hasLoadedOnce && loadError === null
  const viewMore = {
    viewAllText: 'View more systems',
    viewAllLabel: 'View more systems with radio stations',
    onClick: () => navigate('/library/music/'),
  }
  return (
    <section aria-label="Discover Music" className="flex flex-col gap-3">
      {showHeading ? (
        <SectionHeader
          title={variant === 'page' ? 'Music' : 'Discover Music'}
          onViewAll={hasMore ? viewMore.onClick : undefined}
          {...viewMore}
        />
      ) : (
        hasMore && <ViewAllButton {...viewMore} />
      )}
      {showHeading && variant === 'page' && (
        <p className="text-compact text-steel">Game radio stations from popular songs and community submissions.</p>
      )}
      {isLoading ? (
        <RadioGridSkeleton rows={variant === 'page' ? 8 : 6} />
      ) : (
        <>
          {loadError !== null && <p>Could not load radio playlists. Try again later.</p>}
          {loadError === null && total === 0 && <p>No radio playlists available.</p>}
          <RadioGrid stations={cards} />
        </>
      )}
      {variant === 'section' && <FeaturedQuizzes />}
    </section>
  )
}

const RadioGridSkeleton = ({ rows }: { rows: number }) => (
  <div className="radio-grid" aria-busy>
    <RadioCardSkeleton fill />
    {Array.from({ length: rows }, (_, at) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: placeholders are all the same.
      <RadioRowSkeleton key={at} useTunerDial={RADIO_CARDS_USE_TUNER_DIAL} />
    ))}
  </div>
)

function RadioGrid({ stations }: { stations: Playlist[] }) {
  const [startingId, start] = useRadioStationStart('[DiscoverMusic]')
  return (
    <div className="radio-grid">
      <RadioStationCards stations={stations} startingId={startingId} onPress={start} fill />
    </div>
  )
}
