/**
 * The id after the current one, or before it for a negative step, and round again at the end. From an id that is not
 * among them it goes to the nearest in that direction.
 */
export function cycleNextId(ids: readonly number[], current: number, step: number): number | undefined {
  const at = ids.indexOf(current)
  if (at >= 0) return ids[(at + step + ids.length) % ids.length]
  return step > 0 ? (ids.find((id) => id > current) ?? ids[0]) : (ids.findLast((id) => id < current) ?? ids.at(-1))
}
