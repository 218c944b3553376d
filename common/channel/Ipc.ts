import type { ChannelCalls } from './ChannelCalls'
import type { SubscriptionEntries } from './events'
import type { unansweredMethods } from './methods'
import type { TraceContent } from './ramDebug'
import type { ChannelRequests, OverlayBrowser } from './requests'
import type { LogsUploadCalls } from './workers'

export interface IpcFlags {
  platform: 'win32' | 'darwin' | 'linux'
  // The system draws the window's frame, with the buttons that minimise, maximise and close it.
  hasSystemFrame: boolean
  isSteamDeckHardware: boolean
  isLaunchedBySteam: boolean
  isSteamGameMode: boolean
  inputDiagnosticsEnabled: boolean
  // The program comes with the files of this shader for games in the window.
  hasScaleFx: boolean
  // Answers the plain text "OK" while the online service is reachable.
  healthUrl: string
  // The RetroAchievements site, and the host of its badges.
  retroAchievementsUrl: string
  retroAchievementsMediaUrl: string
  // Small pictures of the video site's films.
  videoThumbnailUrl: string
  // Pictures of items, for trackers: a folder for each game.
  trackerPicturesUrl: string
  storageUrl: string
  // The catalogue's game whose map the preview of its tracker shows.
  golvelliusGameId: string | null
  // Parts of addresses by which films of the service's own file storage are known.
  quizVideoHosts: string[]
}

// Unanswered entries can be called, but nothing ever comes back from them but an error.
type Unanswered<Group extends keyof typeof unansweredMethods> = {
  [Method in keyof (typeof unansweredMethods)[Group]]: (...values: unknown[]) => Promise<never>
}

// The core does not know the window's frame.
export type CoreFlags = Omit<IpcFlags, 'hasSystemFrame'>

// Everything that the page can call in the core, and the events that it can listen to.
export interface Ipc
  extends IpcFlags,
    Omit<
      ChannelCalls,
      | 'apiApp'
      | 'apiAuth'
      | 'apiEmulator'
      | 'apiFileSystem'
      | 'apiJobQueue'
      | 'apiLogger'
      | 'apiVantor'
      | 'apiScheduler'
      | 'apiWorkers'
    > {
  send(channel: string, value?: unknown): void
  // Listens to any event, with all its values. The returned function ends the subscription.
  on(event: string, listener: (...values: never[]) => unknown): () => void
  invoke(channel: string, ...values: unknown[]): Promise<unknown>

  apiApp: ChannelCalls['apiApp'] & SubscriptionEntries<'apiApp'>
  apiAuth: ChannelCalls['apiAuth'] & SubscriptionEntries<'apiAuth'> & Unanswered<'apiAuth'>
  apiEmulator: ChannelCalls['apiEmulator'] & SubscriptionEntries<'apiEmulator'>
  apiFileSystem: ChannelCalls['apiFileSystem'] & SubscriptionEntries<'apiFileSystem'>
  apiJobQueue: ChannelCalls['apiJobQueue'] & SubscriptionEntries<'apiJobQueue'>
  apiLogger: ChannelCalls['apiLogger'] & LogsUploadCalls
  apiVantor: ChannelCalls['apiVantor'] & Unanswered<'apiVantor'>
  apiScheduler: ChannelCalls['apiScheduler'] & Unanswered<'apiScheduler'>
  apiWorkers: ChannelCalls['apiWorkers'] & Unanswered<'apiWorkers'>
  apiJobAutomation: Unanswered<'apiJobAutomation'>
  apiLibrary: Unanswered<'apiLibrary'>

  windowControls: {
    isFullScreen: ChannelRequests['is-full-screen']
    isWindowMaximized: ChannelRequests['is-window-maximized']
    toggleFullScreen: ChannelRequests['toggle-full-screen']
    maximize: ChannelRequests['maximize-window']
    minimize(): void
    close(): void
  } & SubscriptionEntries<'windowControls'>
  appUpdater: {
    stateGet: ChannelRequests['app-update-state-get']
    restartAndInstall: ChannelRequests['app-update-restart-and-install']
  } & SubscriptionEntries<'appUpdater'>
  // The core asks for a flush before it closes the window, and closes it when flushDone comes or after a while.
  userFileAuxData: { flushDone(): void } & SubscriptionEntries<'userFileAuxData'>
  embeddedWebBrowser: OverlayBrowser
  embeddedRaImportBrowser: OverlayBrowser
  ramTrace: { writeToProjectTmp(filename: string, content: TraceContent): Promise<{ path: string }> }
  externalLinkOpen: ChannelRequests['external-link-open']
}
