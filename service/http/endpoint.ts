import type { IncomingMessage, ServerResponse } from 'node:http'
import type { OsType } from '../../common/enumerations'
import type { StoredAccount } from '../store/recordKinds'
import type { Store } from '../store/Store'
import type { Addresses } from './Addresses'
import type { UploadedFile } from './multipart'
import type { Values } from './Values'

// How to add an endpoint: write one row in the file of its family in service/endpoints/ (a new file is named in
// endpoints/index.ts) and, when it stores something new, one kind in store/recordKinds.ts:
//
//   endpoint('GET /account/things/{thingId}', (call) => thingRecord(call, call.params.thingId)),
//
// The answer is sent as JSON. Throw a Refusal for an error. A call runs in one transaction, so it returns its answer at
// once and never a promise; `liveEndpoint` hands out the connection itself for streams.

export interface ServiceCall<Name extends string = string> {
  params: Record<Name, string>
  query: Values
  body: Values
  /** The files of a multipart upload; its other parts are in `body`. */
  files: UploadedFile[]
  /** The account that the token belongs to. Throws when the endpoint is a public one. */
  account: StoredAccount
  /** The name of the calling computer. Without one, records of all computers are included. */
  computerName: string | undefined
  os: OsType | undefined
  store: Store
  addresses: Addresses
  /** Where the service keeps its files. */
  dataFolder: string
  now: Date
}

type NamesOf<Path extends string> = Path extends `${string}{${infer Name}}${infer Rest}` ? Name | NamesOf<Rest> : never

export interface Endpoint {
  verb: string
  path: string
  isPublic: boolean
  answer?: (call: ServiceCall) => unknown
  live?: (call: ServiceCall, request: IncomingMessage, response: ServerResponse) => void
}

type Route = `${'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE'} /${string}`

function row(route: Route, rest: Omit<Endpoint, 'verb' | 'path'>): Endpoint {
  const [verb, path] = route.split(' ') as [string, string]
  return { verb, path, ...rest }
}

/** A call that needs a valid token. */
export const endpoint = <const Path extends Route>(
  route: Path,
  answer: (call: ServiceCall<NamesOf<Path>>) => unknown,
): Endpoint => row(route, { isPublic: false, answer: answer as Endpoint['answer'] })

/** A call that works without a token, whatever the Authorization header holds. */
export const publicEndpoint = <const Path extends Route>(
  route: Path,
  answer: (call: ServiceCall<NamesOf<Path>>) => unknown,
): Endpoint => row(route, { isPublic: true, answer: answer as Endpoint['answer'] })

/** A call that keeps its connection and writes to it itself. Needs a valid token. */
export const liveEndpoint = <const Path extends Route>(
  route: Path,
  live: (call: ServiceCall<NamesOf<Path>>, request: IncomingMessage, response: ServerResponse) => void,
): Endpoint => row(route, { isPublic: false, live: live as Endpoint['live'] })

export interface Match {
  endpoint: Endpoint
  params: Record<string, string>
}

/** Finds the endpoint of a call. Fixed path segments come before parameters, whatever the order of the table. */
export function routerCreate(endpoints: readonly Endpoint[]) {
  const rows = endpoints
    .map((endpoint) => ({ endpoint, segments: endpoint.path.split('/').slice(1) }))
    .sort((a, b) => fixedFirst(a.segments).localeCompare(fixedFirst(b.segments)))
  return (verb: string, path: string): Match | undefined => {
    const segments = path.split('/').slice(1)
    const found = rows.find(
      (row) =>
        row.endpoint.verb === verb &&
        row.segments.length === segments.length &&
        row.segments.every((segment, i) => isParameter(segment) || segment === segments[i]),
    )
    if (!found) return undefined
    const params: Record<string, string> = {}
    found.segments.forEach((segment, i) => {
      if (isParameter(segment)) params[segment.slice(1, -1)] = decodeURIComponent(segments[i]!)
    })
    return { endpoint: found.endpoint, params }
  }
}

const isParameter = (segment: string) => segment.startsWith('{')
const fixedFirst = (segments: string[]) => segments.map((segment) => Number(isParameter(segment))).join('')
