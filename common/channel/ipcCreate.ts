/*
 * Turns tables of method names and events into the object through which the page talks to the
 * core. Calls go out through the transport with the group as channel and the method's name as
 * first value; window requests and messages have channels of their own. Events come back through
 * `subscribe`, which gives each listener an end function. The sections built from the tables, the
 * special entries and the window entries are merged by name, and their order decides which entry
 * stands.
 */
import type { ChannelEvents, Subscription } from './events'
import { channelSubscriptions } from './events'
import type { Ipc, IpcFlags } from './Ipc'
import { channelMethods, unansweredMethods } from './methods'
import type { ChannelMessage, ChannelRequests, OverlayBrowser } from './requests'

// How the bridge reaches the core. A channel is one request or message, values are plain data.
export interface IpcTransport {
  invoke(channel: string, values: unknown[]): Promise<unknown>
  send(channel: string, value?: unknown): void
  on(event: string, listener: (...values: unknown[]) => void): () => void
}

type Entry = (...values: unknown[]) => unknown
type Section = Record<string, Entry>
/**
 * Leaves out the names that begin with "on". Those entries come from the subscription table, while
 * the compiler still demands the others in `windowSections`.
 */
type WithoutSubscriptions<Name extends keyof Ipc> = Omit<Ipc[Name], `on${string}`>

interface WindowSections {
  windowControls: WithoutSubscriptions<'windowControls'>
  appUpdater: WithoutSubscriptions<'appUpdater'>
  userFileAuxData: WithoutSubscriptions<'userFileAuxData'>
  embeddedWebBrowser: OverlayBrowser
  embeddedRaImportBrowser: OverlayBrowser
}

/**
 * One object shared by the calls that use it, so nothing may change it.
 */
const APP_RECORD_DEFAULT = { settings: {}, port: 0, reachable: false }

// Entries that do more than pass their values on.
const sectionsSpecial = (call: (group: string, method: string, values: unknown[]) => Promise<unknown>) => ({
  apiApp: {
    // Only a missing record gets the default: null is sent as null.
    appUpsert: (record: unknown) => call('apiApp', 'appUpsert', [record === undefined ? APP_RECORD_DEFAULT : record]),
  },
  apiVantor: {
    // Null and undefined both become an empty record.
    musicQuizStart: (quizCode: unknown, options: unknown) =>
      call('apiVantor', 'musicQuizStart', [quizCode, options ?? {}]),
  },
  apiUserFileSaves: {
    // Null or undefined becomes slot 0; any other slot, 3 for example, is sent as it is.
    userFileSaveLatestGet: (userFileId: unknown, slot: unknown) =>
      call('apiUserFileSaves', 'userFileSaveLatestGet', [userFileId, slot ?? 0]),
  },
  apiUserEmulatorSaves: {
    userEmulatorSaveLatestGet: (userEmulatorId: unknown, slot: unknown) =>
      call('apiUserEmulatorSaves', 'userEmulatorSaveLatestGet', [userEmulatorId, slot ?? 0]),
  },
  apiLogger: { logsUpload: () => call('apiWorkers', 'logsUpload', []) },
  ramTrace: {
    // Two arguments become one record, because the core's method takes a single value.
    writeToProjectTmp: (filename: unknown, content: unknown) =>
      call('apiRamDebug', 'writeTraceToProjectTmp', [{ filename, content }]),
  },
})

// Builds the page's `ipc` from the tables of calls and events.
export function ipcCreate(transport: IpcTransport, flags: IpcFlags): Ipc {
  // `call('apiAuth', 'login', ['ann', undefined])` invokes channel 'apiAuth' with 'login', 'ann',
  // undefined.
  const call = (group: string, method: string, values: unknown[]) => transport.invoke(group, [method, ...values])
  const request =
    <Channel extends keyof ChannelRequests>(channel: Channel): ChannelRequests[Channel] =>
    // The answer's type is the core's promise: nothing here can check it.
    () =>
      transport.invoke(channel, []) as never
  const message = (channel: ChannelMessage) => () => transport.send(channel)

  const windowSections: WindowSections = {
    windowControls: {
      isFullScreen: request('is-full-screen'),
      isWindowMaximized: request('is-window-maximized'),
      toggleFullScreen: request('toggle-full-screen'),
      maximize: request('maximize-window'),
      minimize: message('minimize-window'),
      close: message('close-window'),
    },
    appUpdater: {
      stateGet: request('app-update-state-get'),
      restartAndInstall: request('app-update-restart-and-install'),
    },
    userFileAuxData: { flushDone: message('app-user-file-data-flush-done') },
    embeddedWebBrowser: overlayBrowserCreate(transport, 'embedded-web-browser'),
    embeddedRaImportBrowser: overlayBrowserCreate(transport, 'embedded-ra-import-browser'),
  }

  // The order matters: the special entries must follow the table of calls, or the plain entries
  // would replace them and the defaults would be lost.
  const sections = sectionsMerge(
    methodSections(channelMethods, call),
    methodSections(unansweredMethods, call),
    subscriptionSections(transport),
    sectionsSpecial(call),
    windowSections as unknown as Record<string, Section>,
  )
  return {
    ...flags,
    send: (channel: string, value?: unknown) => transport.send(channel, value),
    on: (event: string, listener: Entry) => subscribe(transport, event, listener),
    invoke: (channel: string, ...values: unknown[]) => transport.invoke(channel, values),
    externalLinkOpen: (url: string) => transport.invoke('external-link-open', [url]),
    ...sections,
  } as unknown as Ipc
}

function methodSections(
  table: Record<string, Record<string, number | 'all'>>,
  call: (group: string, method: string, values: unknown[]) => Promise<unknown>,
): Record<string, Section> {
  return sectionsMap(table, (count, group, method) => (...values) => {
    // Cuts and pads to the count. With a count of 2, 'a', 'b', 'c' becomes 'a', 'b', and a lone
    // 'ann' becomes 'ann', undefined, so later parameters keep their places.
    return call(group, method, count === 'all' ? values : Array.from({ length: count }, (_, at) => values[at]))
  })
}

function subscriptionSections(transport: IpcTransport): Record<string, Section> {
  return sectionsMap<Subscription>(channelSubscriptions, ({ event, values: count }) => (listener) => {
    // Only cuts, never pads: with a count of 3, five raised values become the first three, and a
    // count of 0 calls the listener with none.
    return subscribe(transport, event, (...values) => (listener as Entry)(...values.slice(0, count)))
  })
}

function subscribe(transport: IpcTransport, event: keyof ChannelEvents | string, listener: Entry): () => void {
  // The fresh wrapper makes each subscription distinct, even when the same listener is passed
  // twice, and drops whatever the listener returns.
  let end: (() => void) | null = transport.on(event, (...values) => void listener(...values))
  return () => {
    end?.()
    // Forgetting the end function makes further calls do nothing, so callers may end a
    // subscription more than once.
    end = null
  }
}

function overlayBrowserCreate(transport: IpcTransport, channel: keyof ChannelRequests): OverlayBrowser {
  // Both browsers use one channel each, and the operation's name as first value tells the core
  // what to do.
  const operation = (name: keyof OverlayBrowser) => () => transport.invoke(channel, [name]) as never
  const operationOf = (name: keyof OverlayBrowser) => (argument: unknown) =>
    transport.invoke(channel, [name, argument]) as never
  return {
    open: operation('open'),
    close: operation('close'),
    setBounds: operationOf('setBounds'),
    loadUrl: operationOf('loadUrl'),
    goBack: operation('goBack'),
    goForward: operation('goForward'),
    reload: operation('reload'),
    navigationState: operation('navigationState'),
    extract: operation('extract'),
  }
}

/**
 * Keeps the two levels of names and replaces each row by the function made from it.
 */
function sectionsMap<Row>(
  table: Record<string, Record<string, Row>>,
  entryCreate: (row: Row, section: string, name: string) => Entry,
): Record<string, Section> {
  return Object.fromEntries(
    Object.entries(table).map(([section, rows]) => [
      section,
      Object.fromEntries(Object.entries(rows).map(([name, row]) => [name, entryCreate(row, section, name)])),
    ]),
  )
}

// Later tables win: that is how an entry gets a rule of its own.
function sectionsMerge(...tables: Record<string, Section>[]): Record<string, Section> {
  const merged: Record<string, Section> = {}
  for (const table of tables) {
    // Merges entry by entry, not section by section: `apiVantor` keeps its other methods when
    // `musicQuizStart` is replaced. Copying into a new object leaves the source tables unchanged.
    for (const [name, section] of Object.entries(table)) merged[name] = { ...merged[name], ...section }
  }
  return merged
}
