/*
 * Draws one shelf of game cards from whichever loader it is handed, so several dashboard sections
 * can share it. Until the first value arrives, placeholders of the same width hold the place. A
 * card leads to the page of its game, the header to the full list.
 */
import type { CollectionGame } from '../../../common/records'
import { CollectionGameCard } from '../../game/CollectionGameCard'
import { gamePageUrl } from '../../game/gamePageUrl'
import { CoverCard } from '../../kit/covers/CoverCard'
import { SectionHeader } from '../../kit/SectionHeader'
import { HorizontalScrollRow } from '../../kit/shelf/HorizontalScrollRow'
import type { KeyedLoader } from '../../state/loader/keyedLoader'
import { useLoaded } from '../../state/loader/useLoaded'
import { useHistoryNavigate } from '../../state/navigation/useHistoryNavigate'
import { ROW_EDGE } from './ContinuePlayingSection'

const CARD_WIDTH = 170
const PLACEHOLDERS = 8

interface CollectionGamesRowProps {
  title: string
  loader: KeyedLoader<void, CollectionGame[]>
  allHref: string
}

/** The first games of a collection. A collection without games, or out of reach, has no row. */
export function CollectionGamesRow({ title, loader, allHref }: CollectionGamesRowProps) {
  const { navigate } = useHistoryNavigate()
  const { value, isLoading } = useLoaded(loader)
  // An empty list hides the row, and so does having no value once loading has ended, which is how
  // a failure looks here. No value during a load goes on to the placeholders, and a value already
  // held stays visible during a reload.
  if (value ? value.length === 0 : !isLoading) return null
  const cards = value?.map((collectionGame) => ({
    id: collectionGame.id,
    content: (
      <CollectionGameCard
        collectionGame={collectionGame}
        width={CARD_WIDTH}
        onGameClick={(id, systemCode) => {
          // An empty or null system code is passed as undefined. Without an address for the game,
          // the click does nothing.
          const url = gamePageUrl({ id, systemCode: systemCode || undefined })
          if (url) navigate(url)
        }}
      />
    ),
  }))
  return (
    <section aria-label={title}>
      <SectionHeader
        title={title}
        viewAllLabel={`View all ${title}`}
        isDisabled={!value}
        onViewAll={() => navigate(allHref)}
      />
      <HorizontalScrollRow
        className="dashboard-row"
        items={cards ?? placeholders}
        itemWidth={CARD_WIDTH}
        gap={16}
        edgePadding={ROW_EDGE}
      />
    </section>
  )
}

/**
 * Built once for the module and shared by all rows. The component above reads it only when it
 * renders, after the module has been evaluated.
 */
const placeholders = Array.from({ length: PLACEHOLDERS }, (_, id) => ({
  id,
  content: <CoverCard isLoading picture={null} title="" width={CARD_WIDTH} onOpen={() => undefined} />,
}))
