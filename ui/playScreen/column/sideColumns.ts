import { Bug, Gamepad2, type LucideIcon, PencilRuler, Trophy } from 'lucide-react'
import type { ComponentType } from 'react'
import { ChallengeAuthorSidebar } from '../../challengeAuthor/ChallengeAuthorSidebar'
import { BEZEL_DESIGN_WIDTH } from '../../trackers/BezelFit'
import { DynamicGameBezel } from '../../trackers/DynamicGameBezel'
import { getTrackerRegistration } from '../../trackers/trackerRegistry'
import { RaProgressColumn } from '../../webEmulator/achievements/RaProgressColumn'
import type { RunningRaGame } from '../../webEmulator/achievements/useRunningRaGame'
import { DebugSidebar } from '../debug/DebugSidebar'

export type SideColumnId = 'ra' | 'game' | 'challengeAuthor' | 'debug'

interface ColumnGame extends RunningRaGame {
  /** The player makes challenges, and the game's file can be told from others. */
  canAuthor: boolean
}

export interface SideColumn {
  id: SideColumnId
  label: string
  icon: LucideIcon
  /** Whether the column has something to show for the running game. */
  isAvailable(game: ColumnGame): boolean
  /** The game's picture shrinks until the column is this wide. */
  minWidth(game: ColumnGame): number
  /** It stays mounted while another column is shown: trackers record the rooms that the player visits. */
  isAlwaysOn?: boolean
  /** Fills the column's whole height. */
  Column: ComponentType
}

/** The columns that can stand beside the running game, in the order of the sidebar picker. */
export const sideColumns: SideColumn[] = [
  {
    id: 'ra',
    label: 'Achievements',
    icon: Trophy,
    isAvailable: ({ isKnown }) => isKnown,
    minWidth: () => 360,
    Column: RaProgressColumn,
  },
  {
    id: 'game',
    label: 'Dynamic Bezel',
    icon: Gamepad2,
    isAvailable: ({ raGameId }) => getTrackerRegistration(raGameId) !== null,
    minWidth: ({ raGameId }) => getTrackerRegistration(raGameId)!.minWidth,
    isAlwaysOn: true,
    Column: DynamicGameBezel,
  },
  {
    id: 'challengeAuthor',
    label: 'Challenge Author',
    icon: PencilRuler,
    isAvailable: ({ canAuthor }) => canAuthor,
    minWidth: () => 400,
    Column: ChallengeAuthorSidebar,
  },
  {
    id: 'debug',
    label: 'Debug',
    icon: Bug,
    isAvailable: () => true,
    minWidth: () => BEZEL_DESIGN_WIDTH,
    Column: DebugSidebar,
  },
]
