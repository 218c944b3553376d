// The parts of a profile that list games, page by page.
import { ChevronDown } from 'lucide-react'
import { type ReactNode, useRef, useState } from 'react'
import { countText } from '../../../common/countText'
import type { SystemCodeType } from '../../../common/enumerations'
import type { CollectionGame, Id, UserCollection, UserGame, UserProfile } from '../../../common/records'
import { CollectionGameCard } from '../../game/CollectionGameCard'
import { gamePageUrl } from '../../game/gamePageUrl'
import { RecentlyPlayedCard } from '../../game/RecentlyPlayedCard'
import { TextButton } from '../../kit/ComponentKit'
import { useContextMenu } from '../../kit/ContextMenuProvider'
import { formatNumber } from '../../kit/format/formatters'
import { MenuRows } from '../../kit/menu/MenuRows'
import { Skeleton } from '../../kit/Skeleton'
import type { KeyedLoader } from '../../state/loader/keyedLoader'
import { useLoaded } from '../../state/loader/useLoaded'
import { useHistoryNavigate } from '../../state/navigation/useHistoryNavigate'
import { ProfileEmptyNote, ProfileSection } from './ProfileSection'
import {
  COLLECTION_PAGE_SIZE,
  collectionPageLoader,
  favoritesPageLoader,
  type GamesPage,
  RECENT_PAGE_SIZE,
  recentPageLoader,
} from './profileLoaders'

/**
 * The parent owns the page number and the key, and the two must change together. Game is the entry
 * type of the list and Key is what the loader needs to find one page.
 */
interface PagedGamesProps<Game, Key> {
  loader: KeyedLoader<Key, GamesPage<Game>>
  /** Null for the page that came with the profile. */
  loadKey: Key | null
  /**
   * Its games are shown when loadKey is null; its total is also used while another page is
   * loading.
   */
  first: GamesPage<Game>
  /**
   * Counted from 0; only the chips show it from 1.
   */
  page: number
  pageSize: number
  onPage: (page: number) => void
  emptyText: string
  /**
   * Called only with a list that has at least one entry.
   */
  children: (games: Game[]) => ReactNode
}

/**
 * Shows one page of games with a pager below it. The page is either the one handed in or one from
 * the loader, and until it is there skeletons take its place. Choosing a chip only calls onPage;
 * the new page arrives through the changed props.
 */
function PagedGames<Game, Key>({
  loader,
  loadKey,
  first,
  page,
  pageSize,
  onPage,
  emptyText,
  children,
}: PagedGamesProps<Game, Key>) {
  // Called even when the key is null, because React needs the same hooks in the same order at each
  // render.
  const loaded = useLoaded(loader, loadKey)
  const shown = loadKey === null ? first : loaded.value
  // An error replaces the list only when there is no page to show.
  if (!shown && loaded.error !== undefined) {
    return (
      <ProfileEmptyNote>
        {loaded.error} <TextButton onClick={loaded.retry}>Try again</TextButton>
      </ProfileEmptyNote>
    )
  }
  // The loaded page knows best, for example the smaller total of a single system. Until then the
  // first total keeps the pager in place.
  const total = shown?.total ?? first.total
  // 30 games at 14 a page give 3 pages.
  const pageCount = Math.max(1, Math.ceil(total / pageSize))
  // With 30 games at 14 a page, page 2 starts at 28 and its two games read "29–30 of 30". While
  // that page loads, its full size is assumed, and the total caps 42 at 30.
  const start = page * pageSize
  return (
    <>
      {!shown && <GamesSkeleton count={pageSize} />}
      {shown?.games.length === 0 && <ProfileEmptyNote>{emptyText}</ProfileEmptyNote>}
      {shown && shown.games.length > 0 && children(shown.games)}
      {total > 0 && (
        <footer className="profile-pager">
          <span>
            {start + 1}–{Math.min(start + (shown?.games.length ?? pageSize), total)} of {formatNumber(total)}
          </span>
          {pageCount > 1 && (
            <span className="flex flex-wrap gap-1.5">
              {Array.from({ length: pageCount }, (_, at) => at).map((at) => (
                <Chip key={at} label={String(at + 1)} isActive={at === page} onClick={() => onPage(at)} />
              ))}
            </span>
          )}
        </footer>
      )}
    </>
  )
}

/**
 * Uses the grid of the real covers and draws a full page of them, whatever number of games will
 * arrive.
 */
const GamesSkeleton = ({ count }: { count: number }) => (
  <div className="profile-covers">
    {Array.from({ length: count }, (_, at) => `cover ${at}`).map((key) => (
      <Skeleton key={key} className="aspect-[5/7]" />
    ))}
  </div>
)

interface ChipProps {
  label: string
  isActive: boolean
  onClick: () => void
}

/**
 * The pressed state tells assistive technology which chip is chosen, which sighted users see from
 * the style.
 */
const Chip = ({ label, isActive, onClick }: ChipProps) => (
  <button type="button" aria-pressed={isActive} className="profile-chip" onClick={onClick}>
    {label}
  </button>
)

const RecentGames = ({ games }: { games: UserGame[] }) => (
  <div className="profile-recent">
    {games.map((userGame) => (
      <RecentlyPlayedCard key={userGame.id} userGame={userGame} />
    ))}
  </div>
)

function CollectionGames({ games }: { games: CollectionGame[] }) {
  const { navigate } = useHistoryNavigate()
  return (
    <div className="profile-covers">
      {games.map((collectionGame) => (
        <CollectionGameCard
          key={collectionGame.id}
          collectionGame={collectionGame}
          aspectRatio="5/7"
          onGameClick={(id, systemCode) => {
            // A null or empty system code is passed on as undefined. If no address comes back, the
            // click does nothing.
            const url = gamePageUrl({ id, systemCode: systemCode || undefined })
            if (url) navigate(url)
          }}
        />
      ))}
    </div>
  )
}

/**
 * Drops entries that have no game, and turns a missing list into an empty one.
 */
const withGame = (games: CollectionGame[] | undefined) => (games ?? []).filter(({ game }) => game)

interface ProfileRecentlyPlayedProps {
  title: string
  profile: UserProfile
  /** Without pages, only the latest games are shown. */
  isPaged?: boolean
  /**
   * Without it, the header has no link to the library.
   */
  onViewLibrary?: () => void
}

/**
 * Shows the games last played, either as one fixed row or with a pager. The first page comes from
 * the profile itself and later ones from the loader.
 */
export function ProfileRecentlyPlayed({ title, profile, isPaged = false, onViewLibrary }: ProfileRecentlyPlayedProps) {
  const { user, recentlyPlayed, library } = profile
  const [page, setPage] = useState(0)
  // Older answers aside, a count of 0 is respected; only a missing count is replaced by the length
  // of the list.
  const total = library.recentlyPlayedCount ?? recentlyPlayed.length
  return (
    <ProfileSection
      title={title}
      action={total > 0 && onViewLibrary && <TextButton onClick={onViewLibrary}>View library</TextButton>}
    >
      {total === 0 && <ProfileEmptyNote>No recently played games yet.</ProfileEmptyNote>}
      {total > 0 && !isPaged && <RecentGames games={recentlyPlayed.slice(0, RECENT_PAGE_SIZE)} />}
      {total > 0 && isPaged && (
        <PagedGames
          loader={recentPageLoader}
          loadKey={page === 0 ? null : { userId: user.id, page }}
          first={{ games: recentlyPlayed, total }}
          page={page}
          pageSize={RECENT_PAGE_SIZE}
          onPage={setPage}
          emptyText="No recently played games yet."
        >
          {(games) => <RecentGames games={games} />}
        </PagedGames>
      )}
    </ProfileSection>
  )
}

interface MoreSystemsProps {
  codes: SystemCodeType[]
  chosen: SystemCodeType | undefined
  onSelect: (code: SystemCodeType) => void
}

/** The systems that have no chip of their own, in a menu. */
function MoreSystems({ codes, chosen, onSelect }: MoreSystemsProps) {
  const menu = useContextMenu()
  const ref = useRef<HTMLButtonElement>(null)
  // The context menu is shared, so an open menu belongs to this button only if its trigger is this
  // very ref.
  const isOpen = menu?.contextMenuTriggerRef === ref
  const rows = codes.map((code) => ({
    label: code,
    isChecked: code === chosen,
    // The menu does not close by itself through this handler, so it is closed before the choice is
    // passed on.
    onSelect: () => {
      menu?.contextMenuClose()
      onSelect(code)
    },
  }))
  return (
    <button
      ref={ref}
      type="button"
      aria-haspopup="menu"
      aria-expanded={isOpen}
      data-active={chosen !== undefined || undefined}
      className="profile-chip flex items-center gap-1"
      onClick={() =>
        isOpen
          ? menu.contextMenuClose()
          : menu?.contextMenuOpen(ref, <MenuRows rows={rows} />, null, { placement: 'bottom-end' })
      }
    >
      {chosen ?? `+${codes.length} more`} <ChevronDown size={12} aria-hidden />
    </button>
  )
}

/**
 * With six systems, four get a chip and the menu button reads "+2 more".
 */
const CHIPS_SHOWN = 4

/**
 * Lists the favorites, of all systems or of one, page by page. The system chips, the menu for the
 * remaining systems and the pager all write to the same state, from which the key of the page to
 * load is made.
 */
export function ProfileFavorites({ profile }: { profile: UserProfile }) {
  const { user, favorites, library } = profile
  // System and page are one state so that they change in a single update. Held apart, page 3 of
  // one system could be asked of another that has only one.
  const [{ systemCode, page }, setShown] = useState<{ systemCode?: SystemCodeType; page: number }>({ page: 0 })
  const systems = (library.favoritesBySystem ?? []).filter(({ gameCount }) => gameCount > 0)
  const codes = systems.map((system) => system.systemCode)
  const others = codes.slice(CHIPS_SHOWN)
  // When the chosen system is in the menu, its code takes the place of the "more" text, so the
  // choice stays visible.
  const isOther = systemCode !== undefined && others.includes(systemCode)
  // Called without a code it chooses all systems. Each choice goes back to the first page.
  const systemSelect = (code?: SystemCodeType) => setShown({ systemCode: code, page: 0 })
  if (library.favoritesCount === 0) {
    return (
      <ProfileSection title="Favorites">
        <ProfileEmptyNote>No favorite games yet.</ProfileEmptyNote>
      </ProfileSection>
    )
  }
  // The profile brings only the first page of all systems together. The first page of a single
  // system therefore has to be loaded, although its number is 0 as well.
  return (
    <ProfileSection
      title="Favorites"
      action={
        <span className="flex flex-wrap gap-1.5">
          <Chip label="All" isActive={systemCode === undefined} onClick={() => systemSelect()} />
          {codes.slice(0, CHIPS_SHOWN).map((code) => (
            <Chip key={code} label={code} isActive={code === systemCode} onClick={() => systemSelect(code)} />
          ))}
          {others.length > 0 && (
            <MoreSystems codes={others} chosen={isOther ? systemCode : undefined} onSelect={systemSelect} />
          )}
        </span>
      }
    >
      <PagedGames
        loader={favoritesPageLoader}
        loadKey={page === 0 && !systemCode ? null : { userId: user.id, page, systemCode }}
        first={{ games: withGame(favorites?.collectionGames), total: library.favoritesCount }}
        page={page}
        pageSize={COLLECTION_PAGE_SIZE}
        onPage={(next) => setShown({ systemCode, page: next })}
        emptyText="No favorites for this system."
      >
        {(games) => <CollectionGames games={withGame(games)} />}
      </PagedGames>
    </ProfileSection>
  )
}

/**
 * These two kinds show a fixed name whatever title the collection has; other kinds keep their own.
 */
const FIXED_TITLES: Partial<Record<string, string>> = { FAVORITES: 'Favorites', DISCOVERY: 'Discovery' }
const collectionDisplayTitle = ({ kind, title }: Pick<UserCollection, 'kind' | 'title'>) => FIXED_TITLES[kind] ?? title

export function ProfileLatestCollection({ collection }: { collection: UserCollection }) {
  const games = withGame(collection.collectionGames)
  // Without a game to show, the whole section is left out, frame included.
  if (games.length === 0) return null
  // The note gives the size of the whole collection, which may be larger than the number of covers
  // shown here.
  return (
    <ProfileSection
      title={`Collection - ${collectionDisplayTitle(collection)}`}
      note={countText(collection.numItems ?? games.length, 'game')}
    >
      <CollectionGames games={games} />
    </ProfileSection>
  )
}

/**
 * The collections are loaded from their first page on, so there is no page to hand in. The total
 * of 0 keeps the pager hidden until a loaded page brings its own.
 */
const NO_GAMES: GamesPage<CollectionGame> = { games: [], total: 0 }

export function ProfileCollections({ userId, collections }: { userId: Id; collections: UserCollection[] }) {
  // Begins with the first collection. An empty list leaves the id undefined, which leads to the
  // note below.
  const [{ collectionId, page }, setShown] = useState({ collectionId: collections[0]?.id, page: 0 })
  if (!collectionId) {
    return (
      <ProfileSection title="Collections">
        <ProfileEmptyNote>No collections yet.</ProfileEmptyNote>
      </ProfileSection>
    )
  }
  // Choosing another collection sets its id and page 0 together, while the pager changes the page
  // and keeps the id. The key is never null, so even page 0 goes through the loader.
  return (
    <ProfileSection
      title="Collections"
      action={
        <span className="flex flex-wrap gap-1.5">
          {collections.map((collection) => (
            <Chip
              key={collection.id}
              label={collectionDisplayTitle(collection)}
              isActive={collection.id === collectionId}
              onClick={() => setShown({ collectionId: collection.id, page: 0 })}
            />
          ))}
        </span>
      }
    >
      <PagedGames
        loader={collectionPageLoader}
        loadKey={{ userId, collectionId, page }}
        first={NO_GAMES}
        page={page}
        pageSize={COLLECTION_PAGE_SIZE}
        onPage={(next) => setShown({ collectionId, page: next })}
        emptyText="No games in this collection yet."
      >
        {(games) => <CollectionGames games={withGame(games)} />}
      </PagedGames>
    </ProfileSection>
  )
}
