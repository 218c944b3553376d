// Which gamepad plays for which player in the in-app emulator. The settings page writes it, and the emulator reads it at
// the start of a game.

/** By gamepad index: 1 or 2 for the player, 0 for none. A pad that is not listed has its usual port. */
export type ControllerPortAssignments = Readonly<Record<string, number>>

/** 0 for none. */
export type ControllerPort = 0 | 1 | 2

const NUMBER_TYPES = ['number', 'string']

/** The store on the disk holds whatever was written. */
export function sanitizePortAssignments(stored: unknown): ControllerPortAssignments {
  const entries = typeof stored === 'object' && stored ? Object.entries(stored) : []
  return Object.fromEntries(
    entries.flatMap(([key, value]) => {
      const [index, port] = [Number(key || Number.NaN), Number(value)]
      const isValid =
        Number.isInteger(index) && index >= 0 && NUMBER_TYPES.includes(typeof value) && [0, 1, 2].includes(port)
      return isValid ? [[String(index), port]] : []
    }),
  )
}

/** Without a choice by the player, the first two pads play for players 1 and 2. */
export const effectivePort = (assignments: ControllerPortAssignments, padIndex: number): ControllerPort =>
  (assignments[padIndex] ?? (padIndex < 2 ? padIndex + 1 : 0)) as ControllerPort

/** Gives the pad a port, and takes that port from every other pad. */
export function portAssign(
  assignments: ControllerPortAssignments,
  padIndex: number,
  port: ControllerPort,
  connectedIndices: readonly number[],
): ControllerPortAssignments {
  const others = new Set([...connectedIndices, ...Object.keys(assignments).map(Number), 0, 1])
  others.delete(padIndex)
  const losers = port === 0 ? [] : [...others].filter((index) => effectivePort(assignments, index) === port)
  return { ...assignments, ...Object.fromEntries(losers.map((index) => [index, 0])), [padIndex]: port }
}
