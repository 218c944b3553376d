import { Gamepad2 } from 'lucide-react'
import { FormProvider, useForm } from 'react-hook-form'
import { countText } from '../../../common/countText'
import type { ConnectedGamepad } from '../../input/GamepadPoller'
import { gamepadProfileLabel } from '../../input/gamepadProfiles'
import { FormSelect } from '../../kit/ComponentKit'
import type { ControllerPort } from '../../state/preferences/controllerPorts'

const PORTS = [
  { value: '0', label: '-' },
  { value: '1', label: 'Player 1' },
  { value: '2', label: 'Player 2' },
]

/** The first name that stands in the pad's id. */
const BADGES = [
  { words: ['xbox', 'xinput'], badge: 'Xbox' },
  { words: ['dualsense', '054c:0ce6'], badge: 'DualSense' },
  { words: ['dualshock', '054c'], badge: 'DualShock' },
  { words: ['nintendo', 'pro controller'], badge: 'Nintendo' },
  { words: ['8bitdo'], badge: '8BitDo' },
]

const badgeOf = (id: string): string =>
  BADGES.find(({ words }) => words.some((word) => id.toLowerCase().includes(word)))?.badge ?? 'Generic'

interface DetectedControllerRowProps {
  pad: ConnectedGamepad
  port: ControllerPort
  onPortChange: (port: ControllerPort) => void
}

/** A gamepad that the system has found, and the player who plays with it. */
export function DetectedControllerRow({ pad, port, onPortChange }: DetectedControllerRowProps) {
  const form = useForm()
  const { id, browserMapping, profile, buttonCount, axesCount, isActive } = pad
  return (
    <div className="kit-card flex items-center gap-4 px-5 py-4">
      <Gamepad2 size={28} className="shrink-0 text-accent" aria-hidden />
      <div className="min-w-0 flex-1">
        <p className="flex items-center gap-3">
          <span className="truncate font-semibold text-bright text-sm">{id}</span>
          <span className="controller-badge">{badgeOf(id)}</span>
        </p>
        <p className="mt-1 flex flex-wrap gap-x-4 text-steel text-xs">
          <span>Browser: {browserMapping === 'standard' ? 'Standard' : 'Non-standard'}</span>
          <span className={profile === 'raw' ? 'text-amber-400' : undefined}>App: {gamepadProfileLabel(profile)}</span>
          <span>{countText(buttonCount, 'button')}</span>
          <span>{countText(axesCount, 'axis', 'axes')}</span>
          <span className={isActive ? 'text-emerald-400' : 'text-amber-400'}>{isActive ? 'Awake' : 'Sleeping'}</span>
        </p>
      </div>
      <FormProvider {...form}>
        <FormSelect
          name="corePort"
          label="Slot"
          variant="filter"
          className="w-40"
          options={PORTS}
          defaultValue={PORTS[port]}
          onChange={({ value }) => onPortChange((Number(value) || 0) as ControllerPort)}
        />
      </FormProvider>
    </div>
  )
}
