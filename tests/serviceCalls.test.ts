// Calls every row of the service client's tables once against the local service, which must have that endpoint and get
// the computer's name where it expects it.
import { afterAll, beforeAll, expect, test } from 'vitest'
import { AuthApi } from '../core/api/AuthApi'
import { BaseApi } from '../core/api/BaseApi'
import { accountTable } from '../core/api/table/accountTable'
import { achievementsTable } from '../core/api/table/achievementsTable'
import { catalogueTable } from '../core/api/table/catalogueTable'
import { challengesTable } from '../core/api/table/challengesTable'
import { curationTable } from '../core/api/table/curationTable'
import { libraryTable } from '../core/api/table/libraryTable'
import { musicTable } from '../core/api/table/musicTable'
import { serviceClientOf } from '../core/api/table/ServiceClient'
import type { ServiceRow } from '../core/api/table/ServiceRow'
import { emulatorSavesTable, fileDataTable, fileSavesTable, fileStatesTable } from '../core/api/table/savesTable'
import { vantorCreate } from '../core/api/testing/vantorCreate'
import type { ReceivedCall } from '../service/http/TestSwitches'
import { type RunningService, serviceStart } from '../service/serviceStart'
import { folderTemporary } from './support/temporaryFiles'

/**
 * Both the client and the tests are made from this list, so a table missing here gets no test and
 * adds no operation to `Client`.
 */
const tables = [
  accountTable,
  catalogueTable,
  libraryTable,
  curationTable,
  musicTable,
  achievementsTable,
  challengesTable,
  fileStatesTable,
  fileSavesTable,
  emulatorSavesTable,
  fileDataTable,
]
const Client = serviceClientOf(...tables)

type Operation = (...values: unknown[]) => Promise<unknown>

/**
 * `BaseApi` is given this very map while it is still empty. The token can only go in after
 * `/account/create` has answered, and that call needs a `BaseApi`.
 */
const store = new Map<string, unknown>()
let service: RunningService
let base: BaseApi

beforeAll(async () => {
  // With port 0 the system picks a free port, so the address is known only from `service.url`
  // afterwards.
  service = await serviceStart({ port: 0, dataFolder: folderTemporary() })
  base = new BaseApi(service.url, store)
  await base.init()
  const account = { name: 'ada', email: 'ada@example.com', password: 'a-long-password' }
  const { access_token } = (await base._apiPost('/account/create', account)) as { access_token: string }
  store.set('TOKEN', access_token)
})
afterAll(() => service.stop())

/**
 * Gives one 'sample' for each `{placeholder}` of the path, then what the row sends: an empty
 * object for 'record', or one 'sample' per entry of `sends`. Two placeholders and a `sends` of
 * length 3 make five values; without `sends` the two remain.
 */
function sampleValues({ call, sends }: ServiceRow): unknown[] {
  const ids = [...call.matchAll(/\{\w+\}/g)].map(() => 'sample')
  if (sends === 'record') return [...ids, {}]
  return sends ? Array(ids.length + sends.length).fill('sample') : ids
}

/**
 * Pairs of operation name and row. `test.each` spreads each pair over the parameters, and `%s`
 * puts the name in the title.
 */
const rows = tables.flatMap((table) => Object.entries<ServiceRow>(table.rows))

test.each(rows)('%s', async (name, row) => {
  const client = new Client(base) as unknown as Record<string, Operation>
  // Most are refused, as the sample ids lead nowhere. Only an unknown call is answered with "Cannot".
  const answer = await client[name](...sampleValues(row)).catch((error) => error)
  // An answer without a message, null included, becomes the text 'undefined' and passes. A name
  // that the client lacks throws before `catch` is attached, so it fails the test.
  expect(String((answer as Partial<Error> | null)?.message)).not.toMatch(/^Cannot /)
  const response = await fetch(new URL('/_test/requests', service.url))
  // The last recorded request has to be the one just made, which holds as long as these tests run
  // one after another.
  const { method, path, query, body } = ((await response.json()) as ReceivedCall[]).at(-1) as ReceivedCall
  // A row 'GET /games/{id}' has to arrive as 'GET /vantor/games/sample'. Only the first space is
  // replaced, the one between method and path.
  expect(`${method} ${path}`).toBe(row.call.replace(' ', ' /vantor').replace(/\{\w+\}/g, 'sample'))
  const identity = { computerName: base.computerName, os: base.os }
  // GET and PATCH carry the computer's name and system in the query, the other methods in the
  // body.
  const teller = method === 'GET' || method === 'PATCH' ? query : body
  // A bare row must send nothing at all, be it null, undefined or an empty object. For the others,
  // further fields beside the identity are allowed.
  if (row.isBare) expect(teller ?? {}).toEqual({})
  else expect(teller).toMatchObject(identity)
})

const bytes = new Uint8Array([1])

test.each<[string, unknown[]]>([
  ['deviceCodeCreate', []],
  ['accountUpdate', [{ tagline: 'x' }]],
  ['profileImageUpload', [{ buffer: bytes }]],
  ['userGamePortraitGeneratedDelete', ['sample']],
  ['userGamePortraitAiGenerate', ['sample', {}]],
  ['comfyUiImagesPost', [{}]],
  ['userGameSteamGridAssetUpload', ['sample', 'logo', 'x']],
  ['userGameYouTubeTrailerCreate', ['sample', 'x']],
  ['userGameCustomAssetUpload', ['sample', 'logo', bytes, 'a.png']],
  ['gameAssetUserImageUpload', ['sample', { fileData: bytes, fileName: 'a.png' }]],
  ['dynamicBezelMapAutomapSave', [{ image: bytes }]],
  ['raHashLookup', ['sample']],
  ['raGameLookup', [1]],
  ['raUserGameProgress', [1]],
  ['raUserCompletionProgress', []],
  ['raUserRecentAchievements', []],
  ['raUserGameAchievementGrid', [1]],
  ['raSyncUserAchievements', []],
  ['raWeeklyHubGet', []],
  ['userFileStateCreate', [{ stateBase64: 'eA==' }]],
  ['userFileSaveCreate', [{ saveBase64: 'eA==' }]],
  ['userEmulatorSaveCreate', [{ saveBase64: 'eA==' }]],
  ['userFileDataGet', ['sample']],
  ['matchesFindGamesByQuery', ['NES', 'x']],
  ['gameIgdbMediaMatchesGet', ['sample', 'NES', 'x']],
])('%s, which has rules of its own', async (name, values) => {
  const credentials = { retroAchievements: { username: 'ada', password: '' } }
  const vantor = vantorCreate(
    base,
    async () => ({}) as never,
    () => credentials,
  )
  // `in` also finds inherited methods. A name that `vantor` doesn't have is looked up on
  // `AuthApi`.
  const owner = (name in vantor ? vantor : new AuthApi(base)) as unknown as Record<string, Operation>
  const answer = await owner[name](...values).catch((error) => error)
  // An async operation that calls something missing inside rejects with a TypeError, which the
  // `catch` above turns into an answer. The second pattern keeps that from passing as a mere
  // refusal.
  expect(String((answer as Partial<Error> | null)?.message)).not.toMatch(/^Cannot |not a function/)
})
