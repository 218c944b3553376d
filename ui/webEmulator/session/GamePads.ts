// The gamepads as a game gets them: player 1's is the first one.
import { StorageKey } from '../../../common/enumerations'
import { type PadRead, padKey } from '../../input/GamepadPoller'
import { buttonsByPlace } from '../../input/gamepadProfiles'
import {
  type ControllerPortAssignments,
  padPortsGet,
  sanitizePortAssignments,
} from '../../state/preferences/controllerPorts'
import type { CorePad } from '../runtime/corePads'

export class GamePads {
  /**
   * The ports by `padKey` from the last call of `get`. They go back into `padPortsGet`, so a new
   * answer can build on the one before.
   */
  private ports = new Map<string, number>()

  private constructor(
    private readonly padsRead: () => PadRead[],
    private readonly assignments: ControllerPortAssignments,
  ) {}

  /**
   * The stored assignments are read once, here. Later changes to them do not reach this object.
   */
  static async create(padsRead: () => PadRead[]) {
    const stored = await ipc.apiLocalStorage.get(StorageKey.CONTROLLER_PORT_ASSIGNMENTS)
    return new GamePads(padsRead, sanitizePortAssignments(stored))
  }

  /** Whoever plays keeps his place while others switch their pads on and off. */
  get = (): (CorePad | null)[] => {
    const pads = this.padsRead()
    this.ports = padPortsGet(pads, this.assignments, this.ports)
    const byPlayer: CorePad[] = []
    for (const pad of pads) {
      const port = this.ports.get(padKey(pad))
      // Ports count from 1 and the core's places from 0. A pad without a port is left out.
      if (port) byPlayer[port - 1] = corePadCreate(pad, port - 1)
    }
    // With a pad only on port 3 the first two places are holes. `Array.from` visits holes, as
    // `map` would not, and gives [null, null, pad].
    return Array.from(byPlayer, (pad) => pad ?? null)
  }
}

/**
 * The index is the player's place, not the browser's number for the pad.
 */
const corePadCreate = (pad: PadRead, index: number): CorePad => ({
  index,
  id: pad.id,
  mapping: pad.profile === 'raw' ? pad.browserMapping : 'standard',
  connected: true,
  timestamp: pad.timestamp,
  axes: pad.axes,
  buttons: buttonsByPlace(pad),
})
