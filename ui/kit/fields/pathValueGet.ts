/** Steps into nested records and lists along a dotted path. Without a dot the name is taken whole, brackets and all. */
export function pathValueGet(path: string, record: object): unknown {
  const steps = path.includes('.') ? path.split('.') : [path]
  return steps.reduce<unknown>((value, step) => {
    const isStepped = typeof value === 'object' && value !== null && Object.hasOwn(value, step)
    return isStepped ? (value as Record<string, unknown>)[step] : undefined
  }, record)
}
