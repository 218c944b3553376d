import type { ServiceVerb } from '../BaseApi'

/** Describes one call of the online service. Unless `isBare` is set, the computer's name and system are added. */
export interface ServiceRow {
  /** Verb and path. The names in braces take the operation's first values, in this order. */
  call: `${ServiceVerb} /${string}`
  /**
   * What the call carries, in the query of a GET and in the body of every other verb: the next value as it is, the
   * next values under these names, or what the function makes of all values.
   */
  sends?: 'record' | readonly string[] | ((...values: never[]) => object)
  /** The name of a long list that is sent as gzipped JSON in base64. */
  packs?: string
  /** Carries neither the computer's name nor its system. */
  isBare?: true
  /** Of a POST: sent twice, it makes one record. It is sent again when its answer was lost. */
  isUpsert?: true
  /** Sent twice, it undoes what it did. It is never sent again once it may have arrived. */
  isToggle?: true
  /** Of a POST: how long the service may work on it without a sign, when that is longer than usual. */
  silenceMs?: number
  /** Leaves out what no caller of a long answer reads. Gets refusals as well, and hands them on. */
  trims?: (answer: unknown) => unknown
  /** What every answer has. One without it counts as failed. */
  holds?: string
  /** Throws for a refusal, with this text when the service gives none. */
  orThrow?: string
  /** As `orThrow`, and insists on a list. */
  listOrThrow?: string
}

/** The operations that a set of rows offers. */
export interface ServiceTable<Calls> {
  rows: Readonly<Record<string, ServiceRow>>
  /** Only for the compiler. */
  calls?: Calls
}

type PathValues<Call extends string> = Call extends `${string}{${string}}${infer Rest}`
  ? [unknown, ...PathValues<Rest>]
  : []

type SentValues<Row> = Row extends { sends: 'record' }
  ? [unknown]
  : Row extends { sends: infer Names extends readonly string[] }
    ? { [Index in keyof Names]: unknown }
    : []

type RowFits<Row extends ServiceRow, Values extends unknown[]> = Row extends { sends: (...values: never[]) => object }
  ? Row['sends'] extends (...values: Values) => object
    ? unknown
    : 'The values of this operation do not fit its function'
  : [...PathValues<Row['call']>, ...SentValues<Row>]['length'] extends Required<Values>['length']
    ? unknown
    : 'This row and its operation differ in the number of values'

type RowsFit<Rows extends Record<string, ServiceRow>, Calls> = {
  [Name in keyof Rows]: Name extends keyof Calls
    ? Calls[Name] extends (...values: infer Values) => unknown
      ? RowFits<Rows[Name], Values>
      : never
    : 'There is no such operation'
}

/** Checks each row against the type of its operation: a wrong name or number of values does not compile. */
export function serviceTable<Calls>() {
  return <const Rows extends Record<string, ServiceRow>>(
    rows: Rows & RowsFit<Rows, Calls>,
  ): ServiceTable<Pick<Calls, keyof Rows & keyof Calls>> => ({ rows })
}
