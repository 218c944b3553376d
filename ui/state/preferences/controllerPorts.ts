// Which gamepad plays for which player in the in-app emulator. The settings page writes what the player has chosen.
import { type PadRead, padKey } from '../../input/GamepadPoller'

/** 0 for none. */
export type ControllerPort = 0 | 1 | 2

/** By the name of the pad: 1 or 2 for the player, 0 for none. Others play for the first player who has no pad. */
export type ControllerPortAssignments = Readonly<Record<string, ControllerPort>>

type Pad = Pick<PadRead, 'index' | 'id' | 'playerOrder'>

const isPort = (value: unknown): value is ControllerPort => value === 0 || value === 1 || value === 2

/** The store on the disk holds whatever was written. */
export function sanitizePortAssignments(stored: unknown): ControllerPortAssignments {
  const entries = typeof stored === 'object' && stored ? Object.entries(stored) : []
  return Object.fromEntries(entries.filter((entry): entry is [string, ControllerPort] => isPort(entry[1])))
}

/** The id, as the index is another one when pads are switched on in another order. Pads that are alike are counted. */
function padNameGet(pads: readonly Pad[], { index, id }: Pad): string {
  const before = pads.filter((pad) => pad.id === id && pad.index < index).length
  return before === 0 ? id : `${id} #${before + 1}`
}

export const chosenPortGet = (pads: readonly Pad[], assignments: ControllerPortAssignments, pad: Pad) =>
  // Earlier versions stored the index in place of the name.
  assignments[padNameGet(pads, pad)] ?? assignments[pad.index]

/**
 * The player for whom each pad plays, from 1 on, or 0 for none, by `padKey`: the one that was chosen for it, else the one
 * that it had `before`, else the first who has none. Pads that nobody has pressed yet are left out: they may be off, or
 * keyboards that call themselves gamepads.
 */
export function padPortsGet(
  pads: readonly Pad[],
  assignments: ControllerPortAssignments,
  before: ReadonlyMap<string, number> = new Map(),
): Map<string, number> {
  const wishes = pads
    .filter(({ playerOrder }) => playerOrder >= 0)
    .sort((one, other) => one.playerOrder - other.playerOrder)
    .map((pad) => ({ key: padKey(pad), chosen: chosenPortGet(pads, assignments, pad) }))
  const ports = new Map<string, number>()
  const portGive = (key: string, wanted: number) => {
    const taken = new Set(ports.values())
    let port = wanted
    if (port > 0 && taken.has(port)) for (port = 1; taken.has(port); ) port++
    ports.set(key, port)
  }
  for (const { key, chosen } of wishes) if (chosen !== undefined) portGive(key, chosen)
  for (const { key } of wishes) if (!ports.has(key) && before.has(key)) portGive(key, before.get(key)!)
  for (const { key } of wishes) if (!ports.has(key)) portGive(key, 1)
  return ports
}

/** Gives the pad a port, and takes that port from the pad for which it was chosen before. */
export function portAssign(
  assignments: ControllerPortAssignments,
  pads: readonly Pad[],
  pad: Pad,
  port: ControllerPort,
): ControllerPortAssignments {
  const others = Object.entries(assignments).filter(([, other]) => port === 0 || other !== port)
  return { ...Object.fromEntries(others), [padNameGet(pads, pad)]: port }
}
