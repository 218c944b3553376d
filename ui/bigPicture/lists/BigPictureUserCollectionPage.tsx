/*
 * Draws the page of one player collection as a grid of cards, with a row of chips that narrows it
 * to one system. The chosen system code goes into the games hook, whose result feeds the grid, the
 * chips and the header. A focus flag decides whether the chip row or the grid gets an action
 * first; what neither takes goes on to the sub-page handler. Changing the system goes through one
 * function, so that the grid selection is reset with it.
 */
import { useCallback, useMemo } from 'react'
import { nounOf } from '../../../common/countText'
import { PlaylistKind, type SystemCodeType } from '../../../common/enumerations'
import type { Id } from '../../../common/records'
import { BigPictureCardGrid, type GridCardSize } from '../../bigPictureKit/BigPictureCardGrid'
import { BigPictureListBody } from '../../bigPictureKit/BigPictureListBody'
import { ChipRow } from '../../bigPictureKit/ChipRow'
import { ControllerHintBar } from '../../bigPictureKit/ControllerHintBar'
import { BigPictureCardCollectionGame } from '../../bigPictureKit/cards'
import { BigPicturePageHeader } from '../../bigPictureKit/headings'
import { useGridPage } from '../../bigPictureKit/useGridPage'
import { useLiveState } from '../../bigPictureKit/useLiveState'
import { useScreenInput } from '../../bigPictureKit/useScreenInput'
import type { InputAction } from '../../input/InputBus'
import { bigPictureGameHref } from '../../state/bigPicture/BigPictureRoutes'
import { useBigPictureSubPage } from '../../state/bigPicture/useBigPictureSubPage'
import { useUserCollectionGames } from '../../state/collections/useUserCollectionGames'
import { useScreenMemory, useScreenState } from '../../state/navigation/screenPlaces'
import { useHistoryNavigate } from '../../state/navigation/useHistoryNavigate'

/**
 * The keys are also the type of the `kind` prop, so a further collection becomes allowed by adding
 * it here.
 */
const settings = {
  [PlaylistKind.DISCOVERY]: { titleAccent: 'Discovery', emptyLabel: 'discovery games' },
  [PlaylistKind.FAVORITES]: { titleAccent: 'Favorites', emptyLabel: 'favorites' },
}

/** One of the two collections that every player has, of all systems or of one. */
export function BigPictureUserCollectionPage({ kind }: { kind: keyof typeof settings }) {
  const { titleAccent, emptyLabel } = settings[kind]
  const memory = useScreenMemory()
  const [systemCode, setSystemCode] = useScreenState<SystemCodeType | null>('systemCode', null)
  const list = useUserCollectionGames({
    collectionIdOrKind: kind,
    systemCode,
    // Falls back to the "All" chip. `chipSelect` is a const declared further down, so this may run
    // only after the render has passed that line, not while the hook itself is being called.
    onSystemGone: () => chipSelect(0),
    memory,
  })
  // Entries without a game are dropped here. Grid indices count in this array and not in
  // `list.items`, which is what makes the `!` on `games[index]` and its `game` hold.
  const games = useMemo(() => list.items.filter(({ game }) => game), [list.items])
  const chips = useMemo(
    () => [
      { id: 'all', label: 'All', systemCode: null },
      ...list.systems.map(({ systemCode }) => ({ id: systemCode, label: systemCode, systemCode })),
    ],
    [list.systems],
  )
  // `findIndex` gives -1 while the remembered system is not among the loaded ones; the row then
  // marks "All" at 0.
  const chipIndex = Math.max(
    0,
    chips.findIndex((chip) => chip.systemCode === systemCode),
  )

  const { navigate } = useHistoryNavigate()
  const { handleSubPageInput } = useBigPictureSubPage()
  const open = useCallback((id: Id, code: string) => navigate(bigPictureGameHref({ id, code })), [navigate])
  const [isFilterFocused, filterFocus, isFilterFocusedGet] = useLiveState(false)
  const { gridProps, select, actionHandle } = useGridPage({
    count: games.length,
    onOpen: (index) => open(games[index]!.gameId, games[index]!.game!.systemCode),
    // Leaving the grid at its top hands the focus to the chips; `moveDown` in `filterAction` gives
    // it back.
    onTopLeave: () => filterFocus(true),
    list,
  })

  // The old card index belongs to another list once the system changes, so the selection returns
  // to the first card.
  const chipSelect = (index: number) => {
    setSystemCode(chips[index]!.systemCode)
    select(0)
  }
  // Stops at both ends of the row, unlike the paging buttons below. False means not handled, which
  // lets the sub-page handler have the action.
  const filterAction = (action: InputAction): boolean => {
    if (action === 'moveLeft') chipSelect(Math.max(0, chipIndex - 1))
    else if (action === 'moveRight') chipSelect(Math.min(chips.length - 1, chipIndex + 1))
    else if (action === 'moveDown') filterFocus(false)
    else if (action === 'confirm') chipSelect(chipIndex)
    else return false
    return true
  }
  useScreenInput((action) => {
    // These two work whichever part has the focus, and wrap around. With 4 chips, going back from
    // 0 gives (0 - 1 + 4) % 4 = 3; without the added length, the remainder would be -1.
    if (action === 'pagePrev') chipSelect((chipIndex - 1 + chips.length) % chips.length)
    else if (action === 'pageNext') chipSelect((chipIndex + 1) % chips.length)
    else return (isFilterFocusedGet() ? filterAction(action) : actionHandle(action)) || handleSubPageInput(action)
    return true
  })

  // The rows of the grid are memoised on this function, so it changes only with the games or with
  // `open`.
  const renderCard = useCallback(
    (index: number, isHighlighted: boolean, { width }: GridCardSize) => (
      <BigPictureCardCollectionGame
        collectionGame={games[index]!}
        isHighlighted={isHighlighted}
        width={width}
        onGameClick={open}
      />
    ),
    [games, open],
  )
  // The system code is the key of the grid, so another system mounts a new grid, and the measured
  // sizes and scroll state of the old one are not carried over.
  return (
    <>
      <BigPicturePageHeader
        title="Your"
        titleAccent={titleAccent}
        stats={list.nextPage > 1 ? [{ value: list.numItems, label: nounOf(list.numItems, 'game') }] : []}
      />
      <ChipRow
        label="Systems"
        chips={chips}
        selectedIndex={chipIndex}
        isFocused={isFilterFocused}
        onSelect={chipSelect}
      />
      <BigPictureListBody
        count={games.length}
        // The first page may hold only games that are no longer in the catalogue.
        isLoading={list.hasMore && list.error === undefined}
        error={list.error}
        emptyTitle={systemCode ? `No ${emptyLabel} for ${systemCode}.` : `No ${emptyLabel} available.`}
      >
        <BigPictureCardGrid
          key={systemCode}
          {...gridProps}
          isFocused={!isFilterFocused}
          renderCard={renderCard}
          isLoadingMore={list.isLoadingMore}
        />
      </BigPictureListBody>
      <ControllerHintBar hideSortFilter l2R2Label="Systems" />
    </>
  )
}
