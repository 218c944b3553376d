// Makes the methods of a service client from its rows.
import { buffer } from 'node:stream/consumers'
import { pipeline } from 'node:stream/promises'
import { createGzip } from 'node:zlib'
import { isRecord } from '../../../common/isRecord'
import { listChunks } from '../../../common/lists/listChunks'
import {
  apiListOrThrow,
  apiResultOrThrow,
  isServiceFailure,
  SERVICE_ANSWER_UNEXPECTED,
} from '../../../common/serviceAnswer'
import { eventLoopYield } from '../../system/eventLoopYield'
import type { BaseApi, ServiceVerb } from '../BaseApi'
import type { ServiceRow, ServiceTable } from './ServiceRow'

type Tables = readonly ServiceTable<unknown>[]

type CallsOf<All extends Tables> = All extends readonly [ServiceTable<infer Calls>, ...infer Rest extends Tables]
  ? Calls & CallsOf<Rest>
  : unknown

export interface ServiceClient {
  readonly apiBase: BaseApi
}

/** A class with one method for each row. The request channel finds them on its prototype. */
export function serviceClientOf<const All extends Tables>(...tables: All) {
  class Client implements ServiceClient {
    constructor(readonly apiBase: BaseApi) {}
  }
  for (const { rows } of tables)
    for (const [name, row] of Object.entries(rows))
      Object.defineProperty(Client.prototype, name, {
        value(this: ServiceClient, ...values: unknown[]) {
          return rowCall(this.apiBase, row, values)
        },
      })
  return Client as unknown as new (
    apiBase: BaseApi,
  ) => ServiceClient & CallsOf<All>
}

/** Builds a service path. Each inserted value is encoded, so that it stays one segment whatever it holds. */
export function servicePath(parts: TemplateStringsArray, ...values: unknown[]): string {
  return parts.reduce((path, part, index) => path + segmentOf(values[index - 1]) + part)
}

function segmentOf(value: unknown): string {
  const text = String(value)
  // URLs are normalised before they are sent: these segments would vanish, and the call would reach another path.
  if (text === '.' || text === '..') throw new Error(`"${text}" is no id`)
  return encodeURIComponent(text)
}

async function rowCall(base: BaseApi, row: ServiceRow, values: unknown[]): Promise<unknown> {
  const [verb, template] = row.call.split(' ') as [ServiceVerb, string]
  const rest = [...values]
  const path = template.replace(/\{\w+\}/g, () => segmentOf(rest.shift()))
  const answer = await requestSend(base, verb, path, await recordOf(row, values, rest), row)
  if (row.holds && !isServiceFailure(answer) && !(isRecord(answer) && row.holds in answer))
    return { message: SERVICE_ANSWER_UNEXPECTED, error: true }
  if (row.orThrow) return apiResultOrThrow(answer, row.orThrow)
  if (row.listOrThrow) return apiListOrThrow(answer as unknown[], row.listOrThrow)
  return row.trims ? row.trims(answer) : answer
}

async function recordOf({ sends, packs }: ServiceRow, values: unknown[], rest: unknown[]): Promise<object | undefined> {
  if (typeof sends === 'function') return sends(...(values as never[]))
  if (!sends || typeof sends === 'string') return sends && (rest[0] as object | undefined)
  const record = Object.fromEntries(sends.map((name, index) => [name, rest[index]]))
  return packs ? { ...record, [packs]: await listPack(record[packs] as unknown[]) } : record
}

function requestSend(
  base: BaseApi,
  verb: ServiceVerb,
  path: string,
  record: object | undefined,
  { isBare, isUpsert, isToggle, silenceMs }: ServiceRow,
) {
  if (isBare) return base._apiCall({ path, verb })
  const calls = {
    GET: '_apiGet',
    POST: '_apiPost',
    PUT: '_apiPut',
    PATCH: '_apiPatch',
    DELETE: '_apiDelete',
  } as const
  return base[calls[verb]](path, record, isToggle ? false : isUpsert, silenceMs)
}

// A list can hold thousands of files. The core answers the window between its pieces, and between the steps that take
// the packed list as a whole.
async function listPack(list: unknown[]): Promise<string> {
  const packed = await pipeline(listTexts(list), createGzip(), buffer)
  await eventLoopYield()
  const text = packed.toString('base64')
  await eventLoopYield()
  return text
}

/** The list as JSON, piece by piece. */
function* listTexts(list: unknown[]) {
  let separator = '['
  for (const piece of listChunks(list)) {
    yield separator + JSON.stringify(piece).slice(1, -1)
    separator = ','
  }
  yield list.length ? ']' : '[]'
}
