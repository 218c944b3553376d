import { useEffectEvent, useImperativeHandle, useLayoutEffect, useRef, useState } from 'react'
import { useSearchParams } from 'react-router'
import type { Id } from '../../../common/records'
import type { DashboardRow, RowDirection } from '../../bigPictureKit/DashboardRow'
import { useLiveState } from '../../bigPictureKit/useLiveState'
import type { InputAction } from '../../input/InputBus'
import {
  bigPictureGameHref,
  DASHBOARD_SECTION_ROUTES,
  type DashboardSectionId,
  dashboardCardQuery,
  dashboardSectionHref,
  parseDashboardSectionParams,
} from '../../state/bigPicture/BigPictureRoutes'
import { useReturnNavigate } from '../../state/bigPicture/useReturnNavigate'
import { useNavHistoryStore } from '../../state/navigation/NavHistoryStore'
import { BigPictureDashboard } from './BigPictureDashboard'
import type { HomeBodyProps } from './HomeBody'
import { LibrarySearchDialog } from './LibrarySearchDialog'
import { useDashboardRows } from './useDashboardRows'

const PAGE = 5
const DIRECTIONS: Partial<Record<InputAction, RowDirection>> = {
  moveLeft: 'left',
  moveRight: 'right',
  moveUp: 'up',
  moveDown: 'down',
}

interface Selection {
  section: DashboardSectionId
  index: number
  /** Of the game that the selection stands on, in a row whose order changes when a game is played. */
  itemId: Id | null
}

const SELECTION_FIRST: Selection = { section: 'recentlyPlayed', index: 0, itemId: null }

/** Keeps the place on the dashboard and does what the player presses there. */
export function DashboardBody({ isFocused, bodyRef, onLeave }: HomeBodyProps) {
  const [query] = useSearchParams()
  const returnNavigate = useReturnNavigate()
  const rows = useDashboardRows()
  const [isSearching, setIsSearching] = useState(false)
  const [selection, selectionSet, selectionGet] = useLiveState(() => selectionArrive(query) ?? SELECTION_FIRST)
  const latest = useRef({ rows })
  latest.current = { rows }

  /** "View all", after the cards. */
  const hasTile = (row: DashboardRow) => !row.isLoading && row.itemCount > 0
  /** Places to select in a row. None while it loads: a player who comes back to one of its cards keeps his place. */
  const countOf = (row: DashboardRow) => (row.isLoading ? 0 : row.itemCount + (hasTile(row) ? 1 : 0))
  const countLatest = useEffectEvent(countOf)
  const select = (row: DashboardRow, index: number) =>
    selectionSet({ section: row.id, index, itemId: row.itemIds?.[index] ?? null })

  const isFirstPlace = useRef(true)
  useLayoutEffect(() => {
    const arrival = selectionArrive(query)
    if (!isFirstPlace.current) selectionSet(arrival ?? SELECTION_FIRST)
    isFirstPlace.current = false
  }, [query, selectionSet])

  // A played game has moved to the front of its row, and neither a row that is gone nor a card beyond the end of a shorter
  // row can keep the selection.
  const rowsBefore = useRef(rows)
  useLayoutEffect(() => {
    const { section, index, itemId } = selectionGet()
    const rowOf = (list: DashboardRow[]) => list.find(({ id }) => id === section)
    const row = rowOf(rows)
    const before = rowOf(rowsBefore.current)
    rowsBefore.current = rows
    if (!row) return void (rows[0] && selectionSet({ section: rows[0].id, index: 0, itemId: null }))
    const place = index < row.itemCount && itemId !== null ? (row.itemIds?.indexOf(itemId) ?? -1) : -1
    // When a row gets shorter, the selection moves to its last card. It ends up on the tile "View all" only when it was
    // there before.
    const isOnCard = before !== undefined && index < before.itemCount
    const last = (isOnCard ? row.itemCount : countLatest(row)) - 1
    if (place >= 0 && place !== index) selectionSet({ section, index: place, itemId })
    else if (last >= 0 && index > last) selectionSet({ section, index: last, itemId: null })
  }, [rows, selectionGet, selectionSet])

  const confirm = (row: DashboardRow, index: number) => {
    const returnHref = dashboardSectionHref(row.id, index)
    const open = (href: string) => returnNavigate(href, returnHref)
    if (!row.isLoading && index < row.itemCount)
      row.itemOpen(index, { section: row.id, sectionIndex: index, returnHref, navigate: open })
    else open(DASHBOARD_SECTION_ROUTES[row.id])
  }

  const actionHandle = (action: InputAction): boolean => {
    const { rows } = latest.current
    const { section, index } = selectionGet()
    const at = Math.max(
      0,
      rows.findIndex(({ id }) => id === section),
    )
    const row = rows[at]
    if (!row) return false
    const count = countOf(row)
    const direction = DIRECTIONS[action]
    if (direction && row.neighbourGet && count > 0) {
      const neighbour = row.neighbourGet(index, direction)
      if (neighbour !== index) {
        select(row, neighbour)
        return true
      }
    }
    switch (action) {
      case 'moveLeft':
        if (!row.neighbourGet && index > 0) select(row, index - 1)
        return true
      case 'moveRight':
        if (!row.neighbourGet && index < count - 1) select(row, index + 1)
        return true
      case 'moveUp':
        if (at === 0) onLeave()
        else select(rows[at - 1]!, 0)
        return true
      case 'moveDown':
        if (at < rows.length - 1) select(rows[at + 1]!, 0)
        return true
      case 'tabPrev':
        select(row, Math.max(0, index - PAGE))
        return true
      case 'tabNext':
        select(row, Math.max(0, Math.min(count - 1, index + PAGE)))
        return true
      case 'back':
      case 'returnToAnchor':
        onLeave()
        return true
      case 'confirm':
        confirm(row, index)
        return true
      default:
        return false
    }
  }
  const dialogOpen = (action: InputAction): boolean => {
    if (action === 'filterOpen') setIsSearching(true)
    return action === 'filterOpen'
  }
  const placeHref = () => dashboardSectionHref(selectionGet().section, selectionGet().index)
  useImperativeHandle(bodyRef, () => ({ canFocus: () => true, actionHandle, dialogOpen, placeHref }))

  const searchLeave = (href: string) => {
    setIsSearching(false)
    returnNavigate(href, placeHref())
  }

  return (
    <>
      <BigPictureDashboard
        rows={rows}
        section={selection.section}
        sectionIndex={selection.index}
        isFocused={isFocused}
        hasTile={hasTile}
      />
      {isSearching && (
        <LibrarySearchDialog
          onClose={() => setIsSearching(false)}
          onSubmit={(text) => searchLeave(`/bigPicture/search?${new URLSearchParams({ title: text })}`)}
          onSelect={(id, code) =>
            searchLeave(`${bigPictureGameHref({ id, code })}&${dashboardCardQuery(selection.section, selection.index)}`)
          }
        />
      )}
    </>
  )
}

/**
 * The card that an address selects on the dashboard. After a game, it is that game's card, wherever it stands by now.
 */
function selectionArrive(query: URLSearchParams): Selection | null {
  const { section, sectionIndex, zoneDashboard } = parseDashboardSectionParams(query)
  if (!zoneDashboard || !section) return null
  return { section, index: sectionIndex, itemId: useNavHistoryStore.getState().anchorGameId }
}
