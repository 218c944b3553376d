// Controller ports: which gamepad controls which player, as set in the controller settings.
import { StorageKey } from '../../../common/enumerations'
import type { LaunchSessionWeb, RetroarchConfig } from '../../../common/records'
import { type ControllerPort, effectivePort, sanitizePortAssignments } from '../../state/preferences/controllerPorts'

/** By gamepad index, for every pad whose port is known: that of player 1 or 2, or 0 for none. */
export type ControllerPorts = Map<number, ControllerPort>

/** A port that no game reads, for gamepads that play for nobody. The core has 16 of them, counted from 0. */
const PORT_UNUSED = 15

export async function controllerPortsGet(): Promise<ControllerPorts> {
  const stored = await ipc.apiLocalStorage.get(StorageKey.CONTROLLER_PORT_ASSIGNMENTS)
  return controllerPortsRead(stored)
}

/** Empty while the player has chosen nothing: the core then does the same by itself. */
export function controllerPortsRead(stored: unknown): ControllerPorts {
  const assignments = sanitizePortAssignments(stored)
  const chosen = Object.keys(assignments).map(Number)
  const indices = chosen.length > 0 ? [...new Set([0, 1, ...chosen])].sort((a, b) => a - b) : []
  return new Map(indices.map((index) => [index, effectivePort(assignments, index)]))
}

/**
 * Writes the controller ports into a core's remap file. A second gamepad on port 1 gets the buttons of the first one.
 */
export function remapFileRewrite(content: string, ports: ControllerPorts): string {
  const lines = content.split(/\r?\n/)
  const buttons = lines.flatMap((line) => {
    const [, name, value] = /^\s*input_player1_(btn_\S+?)\s*=\s*(.*)$/.exec(line) ?? []
    return name ? [{ name, value }] : []
  })
  const playersOf = (wanted: number) => [...ports].filter(([, port]) => port === wanted).map(([index]) => index + 1)
  const extraPlayers = playersOf(1).filter((player) => player !== 1)
  const isReplaced = (line: string) => {
    const player = Number(/^\s*input_player(\d+)_btn_/.exec(line)?.[1])
    return /^\s*input_remap_port_p\d+\s*=/.test(line) || extraPlayers.includes(player)
  }
  return [
    ...[...ports].map(([index, port]) => `input_remap_port_p${index + 1} = "${port === 0 ? PORT_UNUSED : port - 1}"`),
    ...extraPlayers.flatMap((player) => buttons.map(({ name, value }) => `input_player${player}_${name} = ${value}`)),
    ...lines.filter((line) => !isReplaced(line)),
  ].join('\n')
}

/**
 * The controller ports for cores without a remap file. Together with one they would cancel each other out: two
 * exchanged gamepads would be exchanged twice.
 */
export function joypadConfigGet({ remapFiles }: LaunchSessionWeb, ports: ControllerPorts): RetroarchConfig {
  if (remapFiles.length || ports.size === 0) return {}
  const padOf = (wanted: number) => [...ports].find(([, port]) => port === wanted)?.[0] ?? PORT_UNUSED
  return { input_player1_joypad_index: padOf(1), input_player2_joypad_index: padOf(2) }
}
