import { Disc3, History, type LucideIcon, PanelLeft, RotateCcw, Trophy, WandSparkles } from 'lucide-react'
import type { ReactNode } from 'react'
import { RaAchievementsPanel } from '../../webEmulator/achievements/RaAchievementsPanel'
import { type RunningRaGame, useRunningRaGame } from '../../webEmulator/achievements/useRunningRaGame'
import { CheatsPanel } from '../../webEmulator/panels/CheatsPanel'
import { DiscPanel } from '../../webEmulator/panels/DiscPanel'
import type { OptionPanelProps } from '../../webEmulator/panels/OptionPanelProps'
import { ResetConfirmPanel } from '../../webEmulator/panels/ResetConfirmPanel'
import { SaveStatesPanel } from '../../webEmulator/panels/SaveStatesPanel'
import { usePlayerSession } from '../../webEmulator/panels/usePlayerSession'
import type { WebEmulatorSession } from '../../webEmulator/session/WebEmulatorSession'
import { SidebarPicker } from '../column/SidebarPicker'
import { useSideColumn } from '../column/useSideColumn'

type SideColumnShown = ReturnType<typeof useSideColumn>

interface PlayerOption {
  id: string
  label: string
  icon: LucideIcon
  isShown(session: WebEmulatorSession, raGame: RunningRaGame, side: SideColumnShown): boolean
  /** Whether the row is shown as switched on. */
  isActive?(side: SideColumnShown): boolean
  Panel(props: OptionPanelProps): ReactNode
}

/** The rows of the options bar, in their order, each with the panel that it opens. */
const playerOptions: PlayerOption[] = [
  {
    id: 'sidebar',
    label: 'Sidebar',
    icon: PanelLeft,
    isShown: (_session, _raGame, { hasChoice }) => hasChoice,
    isActive: ({ column, artUrl }) => column !== null || artUrl !== null,
    Panel: SidebarPicker,
  },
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
    id: 'achievements',
    label: 'Achievements',
    icon: Trophy,
    isShown: (_, { isKnown }) => isKnown,
    Panel: RaAchievementsPanel,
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

/** The rows that apply to the running game. */
export function usePlayerOptions() {
  const session = usePlayerSession()
  const raGame = useRunningRaGame()
  const side = useSideColumn()
  return playerOptions
    .filter(({ isShown }) => isShown(session, raGame, side))
    .map((option) => ({ ...option, isActive: option.isActive?.(side) ?? false }))
}
