export interface ListOption<Value> {
  value: Value
  label: string
}

/** One option for each row of a table of label to value. */
export function enumToOptions<Value>(table: Readonly<Record<string, Value>>): ListOption<Value>[] {
  return Object.entries(table).map(([label, value]) => ({ value, label }))
}

/** One option for each record, after one that stands for no choice. */
export function listToOptions<Row, Key extends keyof Row>(
  list: readonly Row[],
  valueKey: Key,
  labelKey: keyof Row = valueKey,
): ListOption<Row[Key] | null>[] {
  return [{ value: null, label: 'ANY' }, ...list.map((row) => ({ value: row[valueKey], label: String(row[labelKey]) }))]
}
