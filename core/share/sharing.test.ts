import { symlinkSync } from 'node:fs'
import { createServer, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { SERVICE_FAILURE_FALLBACK } from '../../common/serviceAnswer'
import { fileWrite, folderTemporary, testWithLinks } from '../../tests/support/temporaryFiles'
import type { BaseApi } from '../api/BaseApi'
import { LibraryFolders } from './LibraryFolders'
import { SignalingClientApi } from './SignalingClientApi'
import { WebRtcRomServerApi } from './WebRtcRomServerApi'

let inbox: ServerResponse | null = null
let refusal: object | null = null
const service = createServer((_request, response) => {
  if (refusal) return response.writeHead(401).end(JSON.stringify(refusal))
  inbox = response.writeHead(200, { 'Content-Type': 'text/event-stream' })
  response.flushHeaders()
})
beforeAll(() => new Promise<void>((resolve) => void service.listen(0, '127.0.0.1', resolve)))
afterAll(() => void service.closeAllConnections())

function clientCreate() {
  const romServer = {
    handleOffer: vi.fn(async () => {}),
    remoteIceCandidateAdd: vi.fn(async () => {}),
    sessionsEnd: vi.fn(),
  }
  let token: string | null = 'ada'
  let onToken = () => {}
  const tokenWatch = (listener: () => void) => {
    onToken = listener
  }
  const store = { get: () => token, tokenWatch }
  const { port } = service.address() as AddressInfo
  const client = new SignalingClientApi(`http://127.0.0.1:${port}`, 'Desk', store, romServer)
  const tokenSet = (next: string | null) => {
    token = next
    onToken()
  }
  return { client, romServer, tokenSet }
}

test('offers arrive whole, and signing out ends inbox and sessions', async () => {
  const { client, romServer, tokenSet } = clientCreate()
  client.start()
  await expect.poll(() => client.statusGet().connected).toBe(true)
  inbox!.write('data: no JSON\n\ndata: {"type":"session:offer",\r\ndata: "sessionId":"s1","fi')
  inbox!.write('leId":"f1","sdp":"ü"}\r\n\r\n')
  await expect
    .poll(() => romServer.handleOffer.mock.calls)
    .toEqual([[{ type: 'session:offer', sessionId: 's1', fileId: 'f1', sdp: 'ü' }]])
  tokenSet(null)
  expect(romServer.sessionsEnd).toHaveBeenCalledOnce()
  expect(client.statusGet()).toMatchObject({ connected: false, lastError: 'No auth token available for signaling' })
  tokenSet('ben')
  await expect.poll(() => client.statusGet().connected).toBe(true)
  client.restart()
  expect(romServer.sessionsEnd).toHaveBeenCalledTimes(2)
  client.stop()
  expect(romServer.sessionsEnd).toHaveBeenCalledTimes(3)
})

test('a refusal is told, and tried again later', async () => {
  refusal = { message: ['Too old', 'Sign in'] }
  const { client } = clientCreate()
  client.start()
  await expect.poll(() => client.statusGet().lastError).toBe('Too old, Sign in')
  expect(client.statusGet()).toMatchObject({ running: true, lastStatusCode: 401, reconnectAttempt: 1 })
  client.stop()
  expect(client.statusGet()).toMatchObject({ running: false, nextReconnectAt: null })
})

/** Two library folders, and what becomes of another computer's wish for a file. */
async function sharingCreate() {
  const closed = vi.fn(async () => ({}))
  const [library, userDataFolder] = [folderTemporary(), folderTemporary()]
  let stored = [{ path: library }]
  const accounts = { currentGet: () => 'ada', isCurrent: () => true, idLearn: async () => false }
  const base: Pick<BaseApi, 'sessionHold' | 'jobRun'> = { sessionHold: () => (run) => run(), jobRun: (run) => run() }
  const vantor = { userFoldersGet: async () => ({ data: stored, total: 1 }) as never }
  const foldersCreate = () => new LibraryFolders(base, vantor, accounts, userDataFolder)
  await foldersCreate().accountLearn()
  const later = foldersCreate()
  const added = folderTemporary()
  later.added(added)
  // A folder that only the service's record names was never added on this computer.
  stored = [{ path: '/' }]

  let path = ''
  const server = new WebRtcRomServerApi(
    { _apiGet: async () => ({}), _apiPost: async () => ({}), _apiDelete: closed },
    {
      userFileGet: async () => ({ path, systemCode: 'NES' }) as never,
      systemsGet: async () => ({ systems: [{ code: 'NES', validExtensions: ['nes', 'zip'] }] }) as never,
    },
    { hiddenPageOpen: () => Promise.reject(new Error('A page opens')) },
    later,
  )
  const offer = async (file: string) => {
    path = file
    await server.handleOffer({ sessionId: 's1', fileId: 'f1', sdp: '' })
    return closed.mock.lastCall as unknown
  }
  return { library, added, offer }
}
const refused = ['/signaling/sessions/s1', { reason: 'Only game files leave this computer' }]

test('only games of the folders that were added on this computer leave it', async () => {
  const { library, added, offer } = await sharingCreate()
  const secret = fileWrite(join(folderTemporary(), 'taxes.zip'), 'secret')
  for (const file of [fileWrite(join(library, 'config.json')), secret]) expect(await offer(file)).toEqual(refused)
  for (const file of [fileWrite(join(library, 'Game.nes')), fileWrite(join(added, 'sub/Game.zip'))])
    expect(await offer(file)).toEqual([refused[0], { reason: 'A page opens' }])
})

testWithLinks('no link in a library folder lets another file leave', async () => {
  const { library, offer } = await sharingCreate()
  const link = join(library, 'x.nes')
  symlinkSync(fileWrite(join(folderTemporary(), 'taxes.zip'), 'secret'), link)
  expect(await offer(link)).toEqual(refused)
})

test('the games of a scan ask once whose folders these are, and again after no answer', async () => {
  const calls = {
    sessionHold:
      () =>
      <Answer>(run: () => Answer) =>
        run(),
    jobRun: <Answer>(run: () => Answer) => run(),
  }
  const library = folderTemporary()
  const game = fileWrite(join(library, 'Game.exe'))
  const userFoldersGet = vi.fn(async (): Promise<unknown> => SERVICE_FAILURE_FALLBACK)
  const accounts = { currentGet: () => 'ada', isCurrent: () => true, idLearn: vi.fn(async () => false) }
  const folders = new LibraryFolders(calls, { userFoldersGet } as never, accounts, folderTemporary())
  const gamesAsk = () => Promise.all(Array.from({ length: 50 }, () => folders.has(game)))
  expect(new Set(await gamesAsk())).toEqual(new Set([false]))
  userFoldersGet.mockResolvedValue({ data: [{ path: library }], total: 1 })
  expect(new Set(await gamesAsk())).toEqual(new Set([true]))
  expect([userFoldersGet, accounts.idLearn].map(({ mock }) => mock.calls.length)).toEqual([2, 2])
})
