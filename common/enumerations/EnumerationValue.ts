// Values are exact, case-sensitive texts: they travel unchanged in requests, stored settings and events.
export type EnumerationValue<T> = T[keyof T]
