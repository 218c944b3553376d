import { Disc3, History, type LucideIcon, RotateCcw, WandSparkles } from 'lucide-react'
import type { ReactNode } from 'react'
import type { WebEmulatorSession } from '../session/WebEmulatorSession'
import { CheatsPanel } from './panels/CheatsPanel'
import { DiscPanel } from './panels/DiscPanel'
import { ResetConfirmPanel } from './panels/ResetConfirmPanel'
import { SaveStatesPanel } from './panels/SaveStatesPanel'

export interface OptionPanelProps {
  /** Back to the game. */
  onClose(): void
  /** Back to the options bar. */
  onBarOpen(): void
}

interface PlayerOption {
  id: string
  label: string
  icon: LucideIcon
  isShown(session: WebEmulatorSession): boolean
  Panel(props: OptionPanelProps): ReactNode
}

/** What the options bar offers, in its order, and the panel that each button opens. */
export const playerOptions: PlayerOption[] = [
  {
    id: 'states',
    label: 'States',
    icon: History,
    isShown: ({ retroAchievementsHardcore }) => !retroAchievementsHardcore,
    Panel: SaveStatesPanel,
  },
  {
    id: 'cheats',
    label: 'Cheats',
    icon: WandSparkles,
    isShown: ({ cheatFiles, cheatsUnavailableInHardcore }) => cheatFiles.length > 0 || cheatsUnavailableInHardcore,
    Panel: CheatsPanel,
  },
  {
    id: 'discs',
    label: 'Disc',
    icon: Disc3,
    isShown: ({ multiDisc }) => (multiDisc?.entries.length ?? 0) > 1,
    Panel: DiscPanel,
  },
  { id: 'reset', label: 'Reset', icon: RotateCcw, isShown: () => true, Panel: ResetConfirmPanel },
]
