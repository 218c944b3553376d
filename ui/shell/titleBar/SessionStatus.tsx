/*
 * Shows the number of active gamepads and the state of the online service as two small indicators
 * in the title bar. One function for each source turns its value into the same Status shape, and
 * StatusButton draws that shape without knowing the source. Only the controller indicator has a
 * click handler, which opens the controller settings.
 */
import { Cloud, CloudOff, Gamepad2, type LucideIcon, RefreshCw } from 'lucide-react'
import { useContext } from 'react'
import { useGamepad } from '../../input/GamepadProvider'
import { Tooltip } from '../../kit/Tooltip'
import { useAppApiStatus } from '../../state/connection/AppApiStatusProvider'
import { useHistoryNavigate } from '../../state/navigation/useHistoryNavigate'
import { TooltipLayerContext } from './TitleBarButton'

const CONTROLLER_PAGE = '/settings/controller/'

type Tone = 'good' | 'bad' | 'quiet'

const TONES: Record<Tone, string> = { good: 'text-emerald-400', bad: 'text-red-400', quiet: 'text-steel' }

/**
 * The text stands in the bar and is left to screen readers when the bar gets narrow. The hint
 * serves as both tooltip and accessible description.
 */
interface Status {
  icon: LucideIcon
  text: string
  hint: string
  tone: Tone
}

const serviceStatus = (isOnline: boolean | null): Status => {
  // Null has to be tested first, because the truth test below would let it fall through to
  // Offline.
  if (isOnline === null) return { icon: RefreshCw, text: 'Checking', hint: 'Checking API', tone: 'quiet' }
  if (isOnline) return { icon: Cloud, text: 'Sync', hint: 'API online', tone: 'good' }
  return { icon: CloudOff, text: 'Offline', hint: 'API offline', tone: 'bad' }
}

/**
 * Two gamepads give 2P in the good tone, none gives 0P in the quiet one.
 */
const controllerStatus = (count: number): Status => ({
  icon: Gamepad2,
  text: `${count}P`,
  hint: count ? `${count} active controller(s)` : 'No controller detected',
  tone: count ? 'good' : 'quiet',
})

/** Controllers and online service, as they stand now. */
export function SessionStatus() {
  const { activeGamepads } = useGamepad()
  const { apiIsOnline } = useAppApiStatus()
  const { navigate } = useHistoryNavigate()
  return (
    // biome-ignore lint/a11y/useSemanticElements: no fields stand in here.
    <div role="group" aria-label="Session status" className="@max-[560px]/bar:hidden mr-1 flex items-center gap-0.5">
      <StatusButton
        {...controllerStatus(activeGamepads.length)}
        isDisabled={!activeGamepads.length}
        onClick={() => navigate(CONTROLLER_PAGE)}
      />
      <StatusButton {...serviceStatus(apiIsOnline)} />
    </div>
  )
}

interface StatusButtonProps extends Status {
  /**
   * Disables the button for real. A button that merely lacks onClick stays enabled: it is
   * announced as disabled through aria-disabled and shows the default cursor.
   */
  isDisabled?: boolean
  onClick?: () => void
}

function StatusButton({ icon: Icon, text, hint, tone, isDisabled = false, onClick }: StatusButtonProps) {
  return (
    <Tooltip label={hint} portalRoot={useContext(TooltipLayerContext)} referenceClassName="inline-flex">
      <button
        type="button"
        tabIndex={-1}
        disabled={isDisabled}
        aria-disabled={!onClick}
        aria-description={hint}
        // A disabled button swallows pointer events. Without any, they reach the tooltip around it.
        className={`flex h-8 items-center gap-1.5 rounded-lg px-2 font-semibold text-xs tabular-nums transition-colors disabled:pointer-events-none disabled:opacity-60 ${TONES[tone]} ${onClick ? 'hover:bg-elevated' : 'cursor-default!'}`}
        onClick={onClick}
      >
        <Icon size={17} strokeWidth={1.75} aria-hidden />
        <span className="@max-[800px]/bar:sr-only">{text}</span>
      </button>
    </Tooltip>
  )
}
