// Controller ports: which gamepad controls which player, as set in the controller settings.
import { StorageKey } from '../../../common/enumerations'
import type { LaunchSessionWeb, RetroarchConfig } from '../../../common/records'

/** Port 1 or 2 by gamepad index. */
export type ControllerPorts = Map<number, 1 | 2>

export async function controllerPortsGet(): Promise<ControllerPorts> {
  const stored = await ipc.apiLocalStorage.get(StorageKey.CONTROLLER_PORT_ASSIGNMENTS)
  return controllerPortsRead(stored)
}

export function controllerPortsRead(stored: unknown): ControllerPorts {
  const ports: ControllerPorts = new Map()
  const entries = typeof stored === 'object' && stored ? Object.entries(stored) : []
  for (const [index, port] of entries)
    if (/^\d+$/.test(index) && (port === 1 || port === 2)) ports.set(Number(index), port)
  return new Map([...ports].sort(([a], [b]) => a - b))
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
    ...[...ports].map(([index, port]) => `input_remap_port_p${index + 1} = "${port - 1}"`),
    ...extraPlayers.flatMap((player) => buttons.map(({ name, value }) => `input_player${player}_${name} = ${value}`)),
    ...lines.filter((line) => !isReplaced(line)),
  ].join('\n')
}

/**
 * The controller ports for cores without a remap file. Together with one they would cancel each other out: two
 * exchanged gamepads would be exchanged twice.
 */
export function joypadConfigGet({ remapFiles }: LaunchSessionWeb, ports: ControllerPorts): RetroarchConfig {
  if (remapFiles.length) return {}
  const firstOf = (wanted: number) => [...ports].find(([, port]) => port === wanted)?.[0]
  const pads = [firstOf(1), firstOf(2)]
  return Object.fromEntries(
    pads.flatMap((pad, at) => (pad === undefined ? [] : [[`input_player${at + 1}_joypad_index`, pad]])),
  )
}
