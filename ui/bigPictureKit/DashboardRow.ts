import type { ReactNode } from 'react'
import type { Id } from '../../common/records'
import type { DashboardSectionId } from '../state/bigPicture/BigPictureRoutes'

export type RowDirection = 'left' | 'right' | 'up' | 'down'

/**
 * What the dashboard has to know of one of its rows. Each row is a hook that answers this, and one entry in the list of
 * `useDashboardRows`. Keep it the same (useMemo) while nothing of it changes: a new one draws the row anew.
 */
export interface DashboardRow {
  id: DashboardSectionId
  title: string
  /** Quiet words after the title. */
  meta?: string
  trailing?: ReactNode
  /** A row with nothing to show is left out. */
  isShown: boolean
  isLoading: boolean
  /** Why there is nothing, for the player to read. */
  error?: string
  /** What stands in the place of an empty row that is shown all the same. */
  emptyContent?: ReactNode
  /** In pixels. */
  cardWidth: number
  cardHeight: number
  /** Without the tile that leads to the whole list. */
  itemCount: number
  /** For rows whose order changes when a game is played: the selection goes with its game. */
  itemIds?: readonly Id[]
  /** Cards that stand there while the row loads. */
  loadingCount: number
  /** Below the number of items, on the last tile. */
  contextLabel: string
  renderCard: (index: number, isHighlighted: boolean) => ReactNode
  /** The player has pressed "confirm" on a card. */
  itemOpen: (index: number, place: DashboardPlace) => void
  /** For rows whose cards do not stand in one line; returns the same index where there is nothing further. */
  neighbourGet?: (index: number, direction: RowDirection) => number
  /** Draws a row whose cards do not stand in one line. */
  renderBody?: (selectedIndex: number, isFocused: boolean) => ReactNode
}

/** The card that the player leaves, and how he comes back to it. */
export interface DashboardPlace {
  section: DashboardSectionId
  sectionIndex: number
  /** Leads back to the card. */
  returnHref: string
  /** Opens a location of the TV mode; "back" returns to the card. */
  navigate: (href: string) => void
}
