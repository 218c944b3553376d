/*
 * Checks `ipcCreate` against a fake transport that records what is sent and can raise events. One
 * test walks the table of calls, a table of cases covers the entries with a rule of their own, and
 * the last two check what listeners receive and how subscriptions end. Each test or case builds
 * its own recording, so no sent messages or listeners carry over. Expected values are flat arrays
 * with the channel first, then the values in the order sent.
 */
import { expect, test, vi } from 'vitest'
import type { Ipc, IpcFlags } from './Ipc'
import { type IpcTransport, ipcCreate } from './ipcCreate'
import { channelMethods } from './methods'

const flags: IpcFlags = {
  platform: 'linux',
  hasSystemFrame: false,
  isSteamDeckHardware: false,
  isLaunchedBySteam: false,
  isSteamGameMode: true,
  inputDiagnosticsEnabled: false,
  hasScaleFx: false,
  healthUrl: 'http://localhost/health',
  retroAchievementsUrl: 'http://localhost',
  retroAchievementsMediaUrl: 'http://localhost',
  videoThumbnailUrl: '',
  trackerPicturesUrl: '',
  storageUrl: '',
  golvelliusGameId: null,
  quizVideoHosts: [],
}

function ipcRecording() {
  // Requests and messages share this one list, so a case also fails when an entry sends something
  // extra.
  const sent: unknown[][] = []
  const listeners = new Map<string, Set<(...values: unknown[]) => void>>()
  const transport: IpcTransport = {
    // The push runs before the promise is returned, so a test can look at `sent` right after the
    // call without awaiting it.
    invoke: async (channel, values) => void sent.push([channel, ...values]),
    send: (channel, value) => void sent.push([channel, value]),
    on: (event, listener) => {
      // Records two items even when no value was given, which is why a bare message is expected as
      // its channel followed by undefined.
      const ofEvent = listeners.get(event) ?? new Set()
      listeners.set(event, ofEvent.add(listener))
      return () => {
        // Stricter than a plain removal: a second end that reached the transport would throw here,
        // so the guard has to sit in `ipcCreate` itself.
        if (!ofEvent.delete(listener)) throw new Error(`a subscription to ${event} ended twice`)
      }
    },
  }
  const emit = (event: string, ...values: unknown[]) => {
    for (const listener of listeners.get(event) ?? []) listener(...values)
  }
  return { ipc: ipcCreate(transport, flags), sent, emit }
}

test('every call reaches its own group and method with the number of values that the table gives', () => {
  const { ipc, sent } = ipcRecording()
  // Surplus values on purpose: for a count of 2 only 'a' and 'b' may arrive, while 'all' lets the
  // seven through.
  const values = ['a', 'b', 'c', 'd', 'e', 'f', 'g']
  for (const [group, methods] of Object.entries(channelMethods)) {
    for (const [method, count] of Object.entries(methods) as [string, number | 'all'][]) {
      const section = ipc[group as keyof Ipc] as unknown as Record<string, (...values: string[]) => unknown>
      // An entry missing from the built object throws here and so fails the test.
      section[method]!(...values)
      // Taking the record off again leaves the list empty for the next method. Entries with a
      // special rule must still agree with the table when given real values.
      expect(sent.pop()).toEqual([group, method, ...(count === 'all' ? values : values.slice(0, count))])
    }
  }
})

test.each<{ name: string; act: (ipc: Ipc) => unknown; sends: unknown[] }>([
  {
    name: 'a value left out keeps its place',
    // The cast gets past the compiler, which would ask for the second value. Its place must arrive
    // as undefined, so that the core's parameters don't shift.
    act: (ipc) => (ipc.apiAuth.login as (identifier: string) => unknown)('ann'),
    sends: ['apiAuth', 'login', 'ann', undefined],
  },
  {
    name: 'an app record left out has a default',
    act: (ipc) => ipc.apiApp.appUpsert(),
    sends: ['apiApp', 'appUpsert', { settings: {}, port: 0, reachable: false }],
  },
  { name: 'null as app record stays', act: (ipc) => ipc.apiApp.appUpsert(null), sends: ['apiApp', 'appUpsert', null] },
  {
    name: 'a quiz starts without options',
    act: (ipc) => ipc.apiVantor.musicQuizStart('NES'),
    sends: ['apiVantor', 'musicQuizStart', 'NES', {}],
  },
  {
    name: 'the save of a file is looked up in slot 0',
    // Null counts as left out here, unlike for the app record, where null is kept.
    act: (ipc) => ipc.apiUserFileSaves.userFileSaveLatestGet('file', null),
    sends: ['apiUserFileSaves', 'userFileSaveLatestGet', 'file', 0],
  },
  {
    name: 'the save of an emulator is looked up in slot 0',
    act: (ipc) => ipc.apiUserEmulatorSaves.userEmulatorSaveLatestGet('emulator'),
    sends: ['apiUserEmulatorSaves', 'userEmulatorSaveLatestGet', 'emulator', 0],
  },
  { name: 'a worker uploads the logs', act: (ipc) => ipc.apiLogger.logsUpload(), sends: ['apiWorkers', 'logsUpload'] },
  {
    name: 'a memory trace travels as one record',
    act: (ipc) => ipc.ramTrace.writeToProjectTmp('a.txt', 'text'),
    sends: ['apiRamDebug', 'writeTraceToProjectTmp', { filename: 'a.txt', content: 'text' }],
  },
  {
    name: 'an old entry is sent all the same',
    // 'now' is cut off, so only the method's name travels.
    act: (ipc) => ipc.apiAuth.logout('now'),
    sends: ['apiAuth', 'logout'],
  },
  { name: 'the window is maximized', act: (ipc) => ipc.windowControls.maximize(), sends: ['maximize-window'] },
  {
    name: 'the window is minimized',
    act: (ipc) => ipc.windowControls.minimize(),
    sends: ['minimize-window', undefined],
  },
  {
    name: 'a flush is confirmed',
    act: (ipc) => ipc.userFileAuxData.flushDone(),
    sends: ['app-user-file-data-flush-done', undefined],
  },
  {
    name: 'a link is opened',
    act: (ipc) => ipc.externalLinkOpen('https://a.example'),
    sends: ['external-link-open', 'https://a.example'],
  },
  {
    name: 'an overlay browser is told what to do',
    act: (ipc) => ipc.embeddedRaImportBrowser.loadUrl('https://a.example'),
    sends: ['embedded-ra-import-browser', 'loadUrl', 'https://a.example'],
  },
  { name: 'any request passes all values', act: (ipc) => ipc.invoke('x', 1, 2, 3), sends: ['x', 1, 2, 3] },
  {
    name: 'any message passes one value',
    // The cast allows a third value, which must not reach the transport.
    act: (ipc) => (ipc.send as (...values: unknown[]) => void)('x', 1, 2),
    sends: ['x', 1],
  },
])('$name', ({ act, sends }) => {
  const { ipc, sent } = ipcRecording()
  act(ipc)
  expect(sent).toEqual([sends])
})

test('a listener gets the values of its entry and no others', () => {
  const { ipc, emit } = ipcRecording()
  const heard = vi.fn()
  ipc.apiJobQueue.onJobAdded((...values) => heard('added', ...values))
  ipc.apiFileSystem.emulatorOnInstallProgress((...values) => heard('install', ...values))
  ipc.apiFileSystem.onWorkerProgress((...values) => heard('worker', ...values))
  ipc.userFileAuxData.onFlushRequest((...values) => heard('flush', ...values))
  ipc.on('embedded-web-browser-nav', (...values) => heard('any', ...values))

  // Two values are raised but the entry passes on one, so 'NES' must not be heard.
  emit('jobAdded', 'job', 'NES')
  emit('emulatorInstallProgress', 'id', 'download', 50, 1, 2)
  emit('workerProgress', 'id', 'scanning', 50, 1, 2)
  emit('app-request-user-file-data-flush', 'stray')
  // The general `on` has no count to cut by, so both values arrive.
  emit('embedded-web-browser-nav', 1, 2)

  expect(heard.mock.calls).toEqual([
    ['added', 'job'],
    ['install', 'id', 'download', 50],
    ['worker', 'id', 'scanning', 50, 1, 2],
    ['flush'],
    ['any', 1, 2],
  ])
})

test('subscriptions to one event end separately, and ending one twice does nothing', () => {
  const { ipc, emit } = ipcRecording()
  const heard = vi.fn()
  const firstEnd = ipc.windowControls.onFullScreenChange(() => heard('first'))
  ipc.windowControls.onFullScreenChange(() => heard('second'))
  firstEnd()
  // Without a guard this second call would reach the fake transport and throw.
  firstEnd()
  emit('full-screen-changed', true)
  expect(heard.mock.calls).toEqual([['second']])
})
