import { createHash } from 'node:crypto'
import { EventEmitter } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import type { AppUpdateState } from '../../common/records'
import type { Desktop, DesktopWindow, MessageBox } from '../../desktop/Desktop'
import { folderTemporary } from '../../tests/support/temporaryFiles'
import { AppUpdates } from './AppUpdates'
import { Updater } from './Updater'

/**
 * Keyed by the request's path with its leading slash; a path that is not in here is answered with
 * 404.
 */
const files = new Map<string, Buffer>()
let asked: string[] = []
const server = createServer((request, response) => {
  asked.push(request.url!)
  const content = files.get(request.url!)
  response.statusCode = content ? 200 : 404
  response.end(content)
})
let feedUrl = ''
let folder = ''

beforeAll(async () => {
  // Port 0 lets the system pick a free port, so the feed's address is known only once the server
  // listens.
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  feedUrl = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
})
afterAll(() => server.close())
// A new folder for each test keeps a package fetched by one test from being found by the next.
beforeEach(() => {
  files.clear()
  asked = []
  folder = folderTemporary()
})

/**
 * The checksum is taken from `listed`, but `content` is what the server sends. Passing two
 * different buffers makes a damaged download whose size still agrees with the feed. Publishing
 * again replaces the feed and leaves packages of other versions in place.
 */
function releasePublish(version: string, content = Buffer.alloc(200_000, version), listed = content) {
  const name = `vantor-${version}.tar.gz`
  const sha512 = createHash('sha512').update(listed).digest('hex')
  files.set('/latest.json', Buffer.from(JSON.stringify({ version, files: [{ name, size: content.length, sha512 }] })))
  files.set(`/${name}`, content)
}

/**
 * Records what the player would see and gives the prepared answers in order. Its own listener
 * quits with a reason text, so a test can tell this from a `quit()` without arguments.
 */
class DesktopStandIn extends EventEmitter {
  windows: DesktopWindow[] = []
  boxes: MessageBox[] = []
  titles: string[] = []
  quit = vi.fn()
  exit = vi.fn()
  constructor(private readonly answers: (number | null)[]) {
    super()
    // As the program does: the end of the last window is the end of the program.
    this.on('windowsAllClosed', () => this.quit('all windows closed'))
  }
  windowsGet = () => this.windows
  async messageBoxShow(box: MessageBox) {
    this.boxes.push(box)
    // A box shown after the program has quit would come too late for the player, so this fails the
    // call at that moment.
    expect(this.quit).not.toHaveBeenCalled()
    return this.answers.shift() ?? null
  }
  /**
   * Destroying the notice reports that all windows are closed, as the end of a last window does.
   * Without a window of the program, this can trigger the listener that quits, possibly before a
   * box was shown.
   */
  async noticeWindowOpen() {
    const window = {
      isDestroyed: false,
      titleSet: (title: string) => void this.titles.push(title),
      evaluate: async () => {},
      destroy: () => {
        window.isDestroyed = true
        this.emit('windowsAllClosed')
      },
    }
    return window
  }
}

/**
 * `close` only records the call, so a test has to emit `closed` itself, or leave it out to play a
 * window that hangs.
 */
class WindowStandIn extends EventEmitter {
  isDestroyed = false
  sent: unknown[][] = []
  eventSend = (...values: unknown[]) => void this.sent.push(values)
  close = vi.fn()
}

function programStart({ answers = [] as (number | null)[], hasWindow = true } = {}) {
  const desktop = new DesktopStandIn(answers)
  const window = new WindowStandIn()
  if (hasWindow) desktop.windows = [window as unknown as DesktopWindow]
  const logger = { info: vi.fn(), warn: vi.fn(), error: vi.fn() }
  const install = {
    prepare: vi.fn(async (_path: string, _version: string) => {}),
    hasFailed: vi.fn((_version: string) => false),
    installAndRestartAtExit: vi.fn(),
    startConfirm: vi.fn(),
  }
  const state = { isQuitting: false }
  const updater = new Updater({ folderUrl: feedUrl, version: '1.2.0', updatesFolder: folder }, install)
  const settings = { kind: 'production' as const, version: '1.2.0' }
  const updates = new AppUpdates({ desktop: desktop as unknown as Desktop, settings, state, logger, updater, install })
  const statuses = () =>
    window.sent.filter(([event]) => event === 'app-update-state').map(([, state]) => (state as AppUpdateState).status)
  return { desktop, window, logger, install, state, updater, updates, statuses }
}

const base = (policy: unknown) => ({ _apiGet: async () => policy })

test('a newer release is offered, not fetched, and the program goes on', async () => {
  // Compared as text, 1.10.0 would come before 1.2.0; the offer shows that the parts are compared
  // as numbers.
  releasePublish('1.10.0')
  const { updates, statuses } = programStart()
  expect(await updates.appUpdatePolicyCheck(base({ forceUpdate: false }))).toBe(true)
  await vi.waitFor(() => expect(statuses()).toEqual(['available']))
  expect(updates.appUpdateState).toMatchObject({ currentVersion: '1.2.0', updateInfo: { version: '1.10.0' } })
  // Only the feed was asked for: the package waits until a download is requested.
  expect(asked).toEqual(['/latest.json'])
})

test('a release that could not start here is not offered again, but the next one is', async () => {
  releasePublish('1.10.0')
  const { install, updates } = programStart()
  install.hasFailed.mockImplementation((version) => version === '1.10.0')
  await updates.appUpdateCheck()
  expect(updates.appUpdateState.status).toBe('idle')
  releasePublish('1.10.1')
  await updates.appUpdateCheck()
  expect(updates.appUpdateState).toMatchObject({ status: 'available', updateInfo: { version: '1.10.1' } })
})

test('a policy that does not arrive holds the start for ten seconds at most', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const gate = programStart().updates.appUpdatePolicyCheck({ _apiGet: () => new Promise(() => {}) })
  await vi.advanceTimersByTimeAsync(5000)
  vi.useRealTimers()
  expect(await gate).toBe(true)
})

test('a wrong checksum is tried once more, then fails the job and nothing else', async () => {
  releasePublish('1.3.0', Buffer.from('changed on the way'), Buffer.from('as released'))
  const { updates, install, statuses, logger, desktop } = programStart()
  await expect(updates.appUpdateDownload('job')).rejects.toThrow('sha512 checksum mismatch')
  // The second try reads the feed again, not just the package.
  expect(asked).toEqual(['/latest.json', '/vantor-1.3.0.tar.gz', '/latest.json', '/vantor-1.3.0.tar.gz'])
  expect(statuses()).toEqual(['downloading', 'downloading', 'idle', 'downloading', 'error'])
  expect(logger.warn).toHaveBeenCalledTimes(2)
  expect(install.prepare).not.toHaveBeenCalled()
  expect(desktop.quit).not.toHaveBeenCalled()
  // The next attempt starts from the beginning.
  releasePublish('1.3.0')
  // The same version now has matching bytes, so this succeeds only if nothing of the damaged
  // package is kept.
  await updates.appUpdateDownload('job')
  expect(updates.appUpdateState.status).toBe('downloaded')
})

test('a download tells its progress, and is there at once after a restart of the program', async () => {
  releasePublish('1.3.0')
  const first = programStart()
  await first.updates.appUpdateDownload('job')
  expect(first.statuses()).toEqual(['downloading', 'downloading', 'downloaded'])
  expect(first.window.sent).toContainEqual(['workerProgress', 'job', 'Downloading update', 100])
  await first.updates.appUpdateCheck()
  // The two requests are the feed and the package of the download; checking again once it is
  // downloaded asks for nothing more.
  expect(asked).toHaveLength(2)

  const second = programStart()
  await second.updates.appUpdateDownload('job')
  expect(second.install.prepare).toHaveBeenCalledWith(join(folder, 'package', 'vantor-1.3.0.tar.gz'), '1.3.0')
  // The second program finds the package in the shared folder, so the server has sent it only
  // once, yet it is prepared again for installing.
  expect(asked.filter((path) => path.endsWith('.tar.gz'))).toHaveLength(1)
})

test('a required update is fetched and installed before anything opens', async () => {
  releasePublish('2.0.0')
  // The first 0 accepts the required update, the second answers the box that says it is ready.
  const { desktop, install, updates } = programStart({ answers: [0, 0], hasWindow: false })
  // False keeps the program from opening. The download goes on after this answer, which is why the
  // quit has to be waited for.
  expect(await updates.appUpdatePolicyCheck(base({ forceUpdate: true, currentVersion: '1.2.0' }))).toBe(false)
  await vi.waitFor(() => expect(desktop.quit).toHaveBeenCalledTimes(1))
  // The policy names no required version, hence the `n/a`.
  expect(desktop.boxes[0]).toMatchObject({
    message: 'A required update is available and must be installed before continuing.',
    detail: 'Current version: 1.2.0\nRequired version: n/a',
  })
  expect(desktop.boxes[1].title).toBe('Update Ready')
  expect(desktop.titles.at(-1)).toBe('Downloading required update (100%)')
  expect(install.installAndRestartAtExit).toHaveBeenCalled()
})

test.each([
  { what: 'is declined', answers: [null], boxes: ['Update Required'] },
  { what: 'is not in the feed', answers: [0], boxes: ['Update Required', 'Update Download Failed'] },
])('a required update that $what ends the program once the player knows', async ({ answers, boxes }) => {
  // The feed lists the version that is already running, so there is nothing newer to fetch even
  // when the player accepts.
  releasePublish('1.2.0')
  const { desktop, updates } = programStart({ answers, hasWindow: false })
  expect(await updates.appUpdatePolicyCheck(base({ forceUpdate: true }))).toBe(false)
  await vi.waitFor(() => expect(desktop.quit.mock.calls).toEqual([[]]))
  expect(desktop.boxes.map(({ title }) => title)).toEqual(boxes)
})

test('a restart waits for the windows, but not for ever', () => {
  vi.useFakeTimers()
  const { desktop, window, state, updates } = programStart()
  updates.appUpdateRestartAndInstall()
  expect(window.close).toHaveBeenCalled()
  expect(state.isQuitting).toBe(true)
  // Quitting is already marked, but the program must not end while a window is still open.
  expect(desktop.quit).not.toHaveBeenCalled()
  window.emit('closed')
  desktop.emit('windowsAllClosed')
  expect(desktop.quit.mock.calls).toEqual([[]])

  // This window never reports `closed`, so after 5000 ms the program ends through `exit` instead
  // of waiting on.
  const hung = programStart()
  hung.updates.appUpdateRestartAndInstall()
  vi.advanceTimersByTime(5000)
  expect(hung.desktop.exit).toHaveBeenCalled()
  vi.useRealTimers()
})
