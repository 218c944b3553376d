import type { PadRead } from '../../input/GamepadPoller'
import { buttonsByPlace } from '../../input/gamepadProfiles'
import { type CorePad, standIn } from '../runtime/corePads'
import type { ControllerPorts } from './controllerPorts'

/**
 * The gamepads as the core gets them. Where the player has chosen ports, the core's settings say by index who plays with
 * which pad. Otherwise they come by player, as another device that was connected before would take the first player's place.
 */
export function gamePadsGet(pads: PadRead[], ports: ControllerPorts): (CorePad | null)[] {
  const given: CorePad[] = []
  for (const pad of pads) {
    const index = ports.size > 0 ? pad.index : pad.player
    if (index >= 0) given[index] = corePadCreate(pad, index)
  }
  return Array.from(given, (pad) => pad ?? null)
}

const corePadCreate = (pad: PadRead, index: number): CorePad =>
  standIn<CorePad>(pad.raw, {
    index,
    // The page's object takes over the next pad that is plugged in.
    id: pad.id,
    mapping: pad.profile === 'raw' ? pad.browserMapping : 'standard',
    axes: pad.axes,
    buttons: buttonsByPlace(pad),
  })
