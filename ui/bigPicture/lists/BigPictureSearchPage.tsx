/*
 * Searches games by the title in the address and shows the matches of one system at a time. The
 * pages of the search hold games of all systems; systemCountsGet derives the systems from what has
 * been loaded, and the grid gets the games of the active one. A chip or the page buttons change
 * the system and put the selection back on the first card. A new title mounts GamesFound afresh,
 * so state of the old search doesn't leak into it.
 */
import { useCallback, useMemo } from 'react'
import { useSearchParams } from 'react-router'
import { nounOf } from '../../../common/countText'
import type { SystemCodeType } from '../../../common/enumerations'
import type { Game } from '../../../common/records'
import { apiListOrThrow } from '../../../common/serviceAnswer'
import { BigPictureCardGrid, type GridCardSize } from '../../bigPictureKit/BigPictureCardGrid'
import { BigPictureListBody } from '../../bigPictureKit/BigPictureListBody'
import { ChipRow } from '../../bigPictureKit/ChipRow'
import { ControllerHintBar } from '../../bigPictureKit/ControllerHintBar'
import { BigPicturePageHeader } from '../../bigPictureKit/headings'
import { systemCountsGet } from '../../bigPictureKit/systemCounts'
import { useGridPage } from '../../bigPictureKit/useGridPage'
import { useScreenInput } from '../../bigPictureKit/useScreenInput'
import { CoverCard } from '../../kit/covers/CoverCard'
import { bigPictureGameHref } from '../../state/bigPicture/BigPictureRoutes'
import { useBigPictureSubPage } from '../../state/bigPicture/useBigPictureSubPage'
import type { ListPage } from '../../state/loader/pagedList'
import { usePagedList } from '../../state/loader/usePagedList'
import { useScreenMemory, useScreenState } from '../../state/navigation/screenPlaces'
import { useHistoryNavigate } from '../../state/navigation/useHistoryNavigate'

/**
 * Both the size of a page and the sign that another may follow: fewer than 60 rows end the list.
 */
const PAGE_SIZE = 60

type GameFound = Pick<Game, 'id' | 'title' | 'systemCode' | 'year' | 'urlFrontCoverPortrait' | 'urlFrontCover'>

async function gamesFind(title: string, page: number): Promise<ListPage<GameFound>> {
  // An empty title asks the service nothing and gives a finished, empty list.
  if (!title) return { items: [], hasMore: () => false }
  const answer = await ipc.apiVantor.gamesSearch({ title, limit: PAGE_SIZE, page })
  const rows = apiListOrThrow(answer, 'Could not load search results.')
  // The rows are unwrapped to their games, but the test for more counts the rows of this page, not
  // those of the active system.
  return { items: rows.map(({ game }) => game), hasMore: () => rows.length === PAGE_SIZE }
}

/** The games that match a title, one system at a time. */
export function BigPictureSearchPage() {
  // Trimmed before it becomes the key, so spaces around a title don't start another search.
  const title = (useSearchParams()[0].get('title') ?? '').trim()
  // Another title is another search, with systems and a selection of its own.
  return <GamesFound key={title} title={title} />
}

function GamesFound({ title }: { title: string }) {
  const memory = useScreenMemory()
  const list = usePagedList<GameFound>({
    name: 'BigPictureSearch',
    key: title,
    pageLoad: (page) => gamesFind(title, page),
    memory,
  })
  const systems = useMemo(() => systemCountsGet(list.items), [list.items])
  const [systemChosen, setSystemChosen] = useScreenState<SystemCodeType | null>('systemCode', null)
  // Falls back to the first system when nothing is chosen or the choice isn't among the loaded
  // games. Before the first page there is no active system at all. The choice is written during
  // render, and the condition below is false once it is stored, so this doesn't repeat.
  const active = systems.find(({ systemCode }) => systemCode === systemChosen) ?? systems[0]
  // The system with the most games is chosen first. It stays when a later page brings more games of another one, which
  // would otherwise take its place while the player reads.
  if (active && active.systemCode !== systemChosen) setSystemChosen(active.systemCode)
  const games = useMemo(
    () => list.items.filter(({ systemCode }) => systemCode === active?.systemCode),
    [list.items, active?.systemCode],
  )

  const { navigate } = useHistoryNavigate()
  const { handleSubPageInput } = useBigPictureSubPage()
  const open = useCallback(
    ({ id, systemCode }: GameFound) => navigate(bigPictureGameHref({ id, code: systemCode })),
    [navigate],
  )
  // The count is that of the active system, while list is the whole search, whose later pages may
  // bring games of other systems.
  const { gridProps, select, actionHandle } = useGridPage({
    count: games.length,
    onOpen: (index) => open(games[index]!),
    list,
  })
  // active is an element of systems itself, so indexOf finds it by identity.
  const systemIndex = active ? systems.indexOf(active) : 0
  const systemSelect = (index: number) => {
    // Wraps at both ends. With three systems, going on from 2 gives 3 % 3 = 0, the first; going
    // back from 0 gives -1, which at() reads as the last.
    setSystemChosen(systems.at(index % systems.length)?.systemCode ?? null)
    // The old index belongs to the games of the former system and could lie beyond the end of a
    // shorter list.
    select(0)
  }
  // The page buttons are used up even without any system, so they never reach the grid or the sub
  // page here. The check also keeps systemSelect from dividing by a length of 0.
  useScreenInput((action) => {
    if (action !== 'pagePrev' && action !== 'pageNext') return actionHandle(action) || handleSubPageInput(action)
    if (systems.length > 0) systemSelect(systemIndex + (action === 'pageNext' ? 1 : -1))
    return true
  })

  const renderCard = useCallback(
    (index: number, isHighlighted: boolean, { width }: GridCardSize) => {
      const game = games[index]!
      // Prefers the portrait cover, as the card is 3:4, and takes the other cover if the first is
      // missing or empty.
      return (
        <CoverCard
          className="bp-card"
          width={width}
          aspectRatio="aspect-3/4"
          picture={game.urlFrontCoverPortrait || game.urlFrontCover}
          title={game.title}
          isHighlighted={isHighlighted}
          overlay={<span className="bp-chip absolute top-2 left-2">{game.systemCode}</span>}
          over={<span className="line-clamp-2">{game.title}</span>}
          caption={
            <span className="bp-card-facts">
              {game.year ?? '—'} <b>Open</b>
            </span>
          }
          onOpen={() => open(game)}
        />
      )
    },
    [games, open],
  )
  // The header counts the loaded games of all systems, not just those in the grid, and stays
  // without numbers until the first page is there. The grid is keyed by the system, so a switch
  // mounts a new one instead of keeping the scroll position of the former.
  return (
    <>
      <BigPicturePageHeader
        title="Search"
        titleAccent={`“${title}”`}
        stats={
          list.nextPage > 1
            ? [
                { value: list.items.length, label: `${nounOf(list.items.length, 'game')} loaded` },
                { value: systems.length, label: nounOf(systems.length, 'system') },
              ]
            : []
        }
      />
      {systems.length > 0 && (
        <ChipRow
          label="Systems"
          chips={systems.map(({ systemCode, count }) => ({ id: systemCode, label: systemCode, count }))}
          selectedIndex={systemIndex}
          onSelect={systemSelect}
        />
      )}
      <BigPictureListBody
        count={games.length}
        isLoading={list.isLoading}
        error={list.error}
        emptyTitle="No games found"
        emptyText="Try another system or a different search."
      >
        <BigPictureCardGrid
          key={active?.systemCode}
          {...gridProps}
          isFocused
          renderCard={renderCard}
          isLoadingMore={list.isLoadingMore}
        />
      </BigPictureListBody>
      <ControllerHintBar hideSortFilter l1R1Label="Page" l2R2Label="System filter" />
    </>
  )
}
