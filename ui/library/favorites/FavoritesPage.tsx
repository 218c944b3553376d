/*
 * Shows the favorites as a paged grid of covers under a strip of system tabs. The chosen system is
 * state of the screen; it goes into the hook that loads the games, and the hook's result feeds the
 * tabs, the hidden count and the grid. Choosing a tab changes that state, which loads another list
 * and mounts a new grid with its own scroll place. A click on a card leads to the page of its
 * game.
 */
import { useCallback } from 'react'
import { countText } from '../../../common/countText'
import { PlaylistKind, type SystemCodeType } from '../../../common/enumerations'
import type { CollectionGame } from '../../../common/records'
import { CollectionGameCard } from '../../game/CollectionGameCard'
import { gamePageUrl } from '../../game/gamePageUrl'
import { CountBadge } from '../../kit/CountBadge'
import { EmptyState } from '../../kit/EmptyState'
import { PageHeader } from '../../kit/PageHeader'
import { PixelPicture } from '../../kit/PixelPicture'
import { Skeleton } from '../../kit/Skeleton'
import { TAB_STRIP_CLASS, Tabs } from '../../kit/Tabs'
import { useUserCollectionGames } from '../../state/collections/useUserCollectionGames'
import { useScreenMemory, useScreenState, useScrollPlace } from '../../state/navigation/screenPlaces'
import { useHistoryNavigate } from '../../state/navigation/useHistoryNavigate'
import { useSystemsStore } from '../../state/systems/SystemsStore'
import { PagedCoverGrid } from '../collections/PagedCoverGrid'
import { LibraryPage } from '../LibraryPage'

/**
 * A 5:7 picture 170 wide is 170 × 7 / 5 = 238 high, which leaves 24 of the 262 for the rest of the
 * cell.
 */
const CARD_WIDTH = 170
const CARD_HEIGHT = 262
const PLACEHOLDER_CARDS = 12
/**
 * Each width is also the React key of its placeholder, so no two may be equal.
 */
const PLACEHOLDER_TAB_WIDTHS = [52, 88, 72, 96, 64, 80]

/**
 * Stands for the `null` system wherever a string is needed: as the key of the first tab and as the
 * name of its scroll place. It must differ from every system code.
 */
const ALL_SYSTEMS = 'ALL'

/** The games that the player has given a star. */
export function FavoritesPage() {
  // `null` means all systems. The value is kept for the screen rather than in plain component
  // state, so the chosen tab is still there when the player comes back from a game.
  const [systemCode, setSystemCode] = useScreenState<SystemCodeType | null>('systemCode', null)
  const memory = useScreenMemory()
  const favorites = useUserCollectionGames({
    collectionIdOrKind: PlaylistKind.FAVORITES,
    systemCode,
    // Falls back to the list of all systems when the chosen one is gone, since no tab would be
    // left to mark as active.
    onSystemGone: () => setSystemCode(null),
    memory,
  })
  const { items, systems, total, isLoading } = favorites

  // The grid is keyed by the system, so a change of tab unmounts the old grid and mounts a new
  // one. Without the key, the new list would go on in the old grid, for which an initial scroll
  // position comes too late.
  return (
    <LibraryPage
      header={
        <>
          <PageHeader variant="accent" title="Favorites" />
          <SystemTabs systems={systems} systemCode={systemCode} isLoading={isLoading} onSystem={setSystemCode} />
          {items.length > 0 && (
            <p className="sr-only">
              Showing {items.length} of {countText(total, 'favorite')}
            </p>
          )}
        </>
      }
    >
      <FavoritesGrid key={systemCode} list={favorites} systemCode={systemCode} />
    </LibraryPage>
  )
}

interface FavoritesGridProps {
  list: ReturnType<typeof useUserCollectionGames>
  systemCode: SystemCodeType | null
}

/**
 * Lays out one list, either of all systems or of one. The same `systemCode` picks the scroll place
 * and the words for an empty list.
 */
function FavoritesGrid({ list, systemCode }: FavoritesGridProps) {
  const { navigate } = useHistoryNavigate()
  const [scrollTop, scrollTopSave] = useScrollPlace(systemCode ?? ALL_SYSTEMS)
  // Keeps the same function from render to render while `navigate` stays the same, so the grid is
  // not handed a new `renderItem` each time.
  const renderItem = useCallback(
    (collectionGame: CollectionGame) => (
      <CollectionGameCard
        collectionGame={collectionGame}
        onGameClick={(id, systemCode) => {
          // A missing system code is passed on as `undefined`, and a game for which no address can
          // be made leaves the click without effect.
          const url = gamePageUrl({ id, systemCode: systemCode || undefined })
          if (url) navigate(url)
        }}
      />
    ),
    [navigate],
  )
  return (
    <PagedCoverGrid
      list={list}
      renderItem={renderItem}
      cellWidth={CARD_WIDTH}
      cellHeight={CARD_HEIGHT}
      growth={7 / 5}
      aspectRatio="aspect-5/7"
      placeholders={PLACEHOLDER_CARDS}
      failureTitle="Could not load your favorites."
      empty={
        <EmptyState
          picture={<PixelPicture name="star" />}
          title={systemCode ? `No favorite games found for ${systemCode}.` : 'Favorite a game to see it here.'}
        />
      }
      initialScrollTop={scrollTop}
      onScroll={scrollTopSave}
    />
  )
}

interface SystemTabsProps {
  systems: { systemCode: SystemCodeType; gameCount: number }[]
  systemCode: SystemCodeType | null
  isLoading: boolean
  onSystem: (systemCode: SystemCodeType | null) => void
}

/**
 * With no systems it draws placeholder tabs while loading and nothing afterwards, so an empty
 * collection has no strip, not even the tab for all.
 */
function SystemTabs({ systems, systemCode, isLoading, onSystem }: SystemTabsProps) {
  const getSystemByCode = useSystemsStore((state) => state.getSystemByCode)
  if (systems.length === 0)
    return (
      isLoading && (
        <div className={TAB_STRIP_CLASS}>
          {PLACEHOLDER_TAB_WIDTHS.map((width) => (
            <Skeleton key={width} className="h-[30px]" style={{ width }} />
          ))}
        </div>
      )
    )
  // The badge of the first tab adds up the systems' counts, for example 2 + 1 = 3. The list's own
  // `total` would not do, as it belongs to whichever list is shown.
  const sum = systems.reduce((count, { gameCount }) => count + gameCount, 0)
  return (
    <Tabs
      tabsStripOnly
      tabSize="compact"
      activeTab={systemCode ?? ALL_SYSTEMS}
      onTabChange={(key) => onSystem(key === ALL_SYSTEMS ? null : (key as SystemCodeType))}
      tabs={[
        { key: ALL_SYSTEMS, label: 'All', badge: <CountBadge count={sum} /> },
        ...systems.map(({ systemCode, gameCount }) => ({
          key: systemCode,
          label: getSystemByCode(systemCode)?.title || systemCode,
          badge: <CountBadge count={gameCount} />,
        })),
      ]}
    />
  )
}
