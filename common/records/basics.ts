// Plain names that say what a text in a record is.

// Opaque: an id says nothing about its record, and ids of different kinds are never equal.
export type Id = string
// ISO 8601 in UTC. A time without a zone mark is UTC, too.
export type Time = string
// A public picture, video or sound.
export type Url = string
// An address that works for a while and always carries a query: a file name is read from its path, never its end.
export type SignedUrl = string
// How the service writes yes and no in older records: true, 1 and "1" mean yes, everything else no.
export type Flag = boolean | number | string | null

export interface ErrorBody {
  statusCode: number
  message: string | string[]
  error: string
}

// One page of a list; total counts every match, on all pages.
export interface Page<T> {
  data: T[]
  total: number
}
