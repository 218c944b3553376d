import type { TableOrder, TableQuery } from './TableDataContext'

/** The keys in which a copy of a query differs from the query it was made of. */
export function queryChanges(copy: TableQuery, query: TableQuery): Partial<TableQuery> {
  const keys = new Set([...Object.keys(copy), ...Object.keys(query)])
  return Object.fromEntries(
    [...keys].filter((key) => !valuesEqual(copy[key], query[key])).map((key) => [key, copy[key]]),
  )
}

/** Queries hold plain data only. */
function valuesEqual(one: unknown, other: unknown): boolean {
  if (Object.is(one, other)) return true
  if (typeof one !== 'object' || typeof other !== 'object' || one === null || other === null) return false
  if (Array.isArray(one) !== Array.isArray(other)) return false
  const [keysOfOne, keysOfOther] = [Object.keys(one), Object.keys(other)]
  return (
    keysOfOne.length === keysOfOther.length &&
    keysOfOne.every((key) =>
      valuesEqual((one as Record<string, unknown>)[key], (other as Record<string, unknown>)[key]),
    )
  )
}

/** The order after a click on a column: that column comes first, and turns over when it was sorted by already. */
export function orderToggle(order: TableOrder[], column: string): TableOrder[] {
  const current = order.find((entry) => entry.column === column)
  const direction = current?.direction === 'ASC' ? 'DESC' : 'ASC'
  return [{ column, direction }, ...order.filter((entry) => entry !== current)]
}
