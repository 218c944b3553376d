/**
 * Adds up one number per item, counting a missing one as 0.
 */
export const sumOf = <Item>(items: Item[], numberOf: (item: Item) => number | null | undefined) =>
  items.reduce((total, item) => total + (numberOf(item) ?? 0), 0)
