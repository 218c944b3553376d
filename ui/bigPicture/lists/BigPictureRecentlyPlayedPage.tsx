/*
 * Shows the recently played games in a grid of wide pictures. One request loads them, without
 * further pages, and the list goes to the grid in the order in which it arrives. The page brings
 * its own measurements, wideCardMetrics, because its cards are 16:9 and its column count is fixed.
 */
import { useCallback } from 'react'
import { nounOf } from '../../../common/countText'
import type { UserGame } from '../../../common/records'
import { apiListOrThrow } from '../../../common/serviceAnswer'
import { BigPictureCardGrid, type GridCardSize } from '../../bigPictureKit/BigPictureCardGrid'
import { BigPictureListBody } from '../../bigPictureKit/BigPictureListBody'
import { ControllerHintBar } from '../../bigPictureKit/ControllerHintBar'
import { BigPictureRecentlyPlayedCard } from '../../bigPictureKit/cards'
import { type BigPictureGridMetrics, BP_CARD_GAP, BP_GRID_MARGIN } from '../../bigPictureKit/gridMetrics'
import { BigPicturePageHeader } from '../../bigPictureKit/headings'
import { useGridPage } from '../../bigPictureKit/useGridPage'
import { useScreenInput } from '../../bigPictureKit/useScreenInput'
import { formatNumber } from '../../kit/format/formatters'
import { bigPictureGameHref } from '../../state/bigPicture/BigPictureRoutes'
import { useBigPictureSubPage } from '../../state/bigPicture/useBigPictureSubPage'
import { keyedLoaderCreate } from '../../state/loader/keyedLoader'
import { useLoaded } from '../../state/loader/useLoaded'
import { useHistoryNavigate } from '../../state/navigation/useHistoryNavigate'

/**
 * The upper bound of the page: games beyond the 200th don't appear.
 */
const RECENTLY_PLAYED_PAGE_LIMIT = 200
const COLUMNS = 5
/** Below the picture, and the room between the rows. */
const CAPTION_HEIGHT = 63

const recentGamesLoader = keyedLoaderCreate('Error fetching all recently played games', async () =>
  apiListOrThrow(
    await ipc.apiVantor.recentlyPlayedGet({ limit: RECENTLY_PLAYED_PAGE_LIMIT }),
    'The games could not be loaded.',
  ),
)

/** Wide pictures, five beside each other on every television. */
function wideCardMetrics(width: number, height: number): BigPictureGridMetrics {
  // Five cards have four gaps between them. With 1840 px usable and a gap of 20 a card is (1840 -
  // 80) / 5 = 352 wide, its picture 352 * 9 / 16 = 198 high, and the whole card 198 + 63 = 261. A
  // height of 1000 then gives floor(1000 / 281) = 3 rows.
  const usable = Math.max(0, width - 2 * BP_GRID_MARGIN.x)
  // Rounded down so that the five cards never need more than the usable width. The lower bound of
  // 1 keeps the sizes positive when the width is still 0 or very small.
  const cardWidth = Math.max(1, Math.floor((usable - (COLUMNS - 1) * BP_CARD_GAP) / COLUMNS))
  const coverHeight = Math.round((cardWidth * 9) / 16)
  const cardHeight = coverHeight + CAPTION_HEIGHT
  // At least one row, even if the area is lower than a card.
  const visibleRows = Math.max(1, Math.floor(height / (cardHeight + BP_CARD_GAP)))
  return { cardWidth, coverHeight, cardHeight, columns: COLUMNS, visibleRows, gapPx: BP_CARD_GAP }
}

/**
 * One shared array for the time without a value. A new [] at each render would also renew
 * renderCard, which depends on games.
 */
const NO_GAMES: UserGame[] = []

/** Everything that the player has played, the latest first. */
export function BigPictureRecentlyPlayedPage() {
  const list = useLoaded(recentGamesLoader)
  const { value, isLoading, error } = list
  const games = value ?? NO_GAMES
  const { navigate } = useHistoryNavigate()
  const { handleSubPageInput } = useBigPictureSubPage()
  const open = useCallback(
    ({ gameId, game, systemCode }: UserGame) => {
      // An entry without a gameId has no page to go to, so choosing it does nothing. The system
      // code of the linked game wins, and the entry's own is used when that one is missing or
      // empty.
      if (gameId) navigate(bigPictureGameHref({ id: gameId, code: game?.systemCode || systemCode }))
    },
    [navigate],
  )
  const { gridProps, actionHandle } = useGridPage({ count: games.length, onOpen: (index) => open(games[index]!), list })
  useScreenInput((action) => actionHandle(action) || handleSubPageInput(action))

  // The picture height comes from the grid's card size, so it must fit the coverHeight worked out
  // above.
  const renderCard = useCallback(
    (index: number, isHighlighted: boolean, { width, coverHeight }: GridCardSize) => (
      <BigPictureRecentlyPlayedCard
        userGame={games[index]!}
        isHighlighted={isHighlighted}
        width={width}
        imageHeight={coverHeight}
        onClick={open}
      />
    ),
    [games, open],
  )
  return (
    <>
      <BigPicturePageHeader
        title="Continue"
        titleAccent="Playing"
        stats={value && [{ value: formatNumber(games.length), label: nounOf(games.length, 'game') }]}
      />
      <BigPictureListBody
        count={games.length}
        isLoading={isLoading}
        error={error}
        emptyTitle="No recently played games"
        emptyText="Games will appear here after you play them."
      >
        <BigPictureCardGrid {...gridProps} isFocused renderCard={renderCard} metricsGet={wideCardMetrics} />
      </BigPictureListBody>
      <ControllerHintBar hideSortFilter l2R2Label="Switch system" />
    </>
  )
}
