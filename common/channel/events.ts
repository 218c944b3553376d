import type { GamePlayStatus, SystemCodeType } from '../enumerations'
import type { AppUpdateState, Job, LaunchEmulator, UserFile } from '../records'
import type { ProgramQuestion, SaveNotice } from './emulator'

type WorkerProgress = [id: string, stage: string, percent: number, current?: number, total?: number]

// What the core tells the page, with the values in their order.
export interface ChannelEvents {
  'auth-error': [failure: { statusCode: number; message: string }]
  toastMessage: [kind: 'success' | 'error', message: string, durationMs?: number]
  gamePlayStatusChanged: [status: GamePlayStatus, userEmulator: LaunchEmulator, userFile: UserFile | null]
  saveNotices: [notices: SaveNotice[]]
  programQuestion: [question: ProgramQuestion | null]
  fileDownloadProgress: [id: string, percent: number, type: string | undefined]
  archiveExtractionProgress: [id: string, percent: number]
  emulatorInstallProgress: WorkerProgress
  workerProgress: WorkerProgress
  jobAdded: [jobId: string, systemCode: SystemCodeType | null]
  jobStarted: [job: Job]
  jobCompleted: [job: Job]
  jobBlocked: [job: Job]
  jobUnblocked: [job: Job]
  jobFailed: [job: Job, message: string | undefined]
  jobSkipped: [job: Job, reason: string | undefined]
  'full-screen-changed': [isFullScreen: boolean]
  'window-maximized': [isMaximized: boolean]
  'tray-changed': [isSupported: boolean]
  'app-update-state': [state: AppUpdateState]
  'app-request-user-file-data-flush': []
  // These two have no entry of their own: the page listens to them with `on`.
  'embedded-web-browser-nav': []
  'embedded-ra-import-browser-nav': []
}

// The entries that listen to an event, and how many of its values they pass on.
export const channelSubscriptions = {
  apiApp: { onTrayChange: { event: 'tray-changed', values: 1 } },
  apiAuth: { onAuthError: { event: 'auth-error', values: 1 } },
  apiEmulator: {
    onGamePlayStatusChanged: { event: 'gamePlayStatusChanged', values: 3 },
    onSaveNotices: { event: 'saveNotices', values: 1 },
    onProgramQuestion: { event: 'programQuestion', values: 1 },
  },
  apiFileSystem: {
    fileOnDownloadProgress: { event: 'fileDownloadProgress', values: 3 },
    archiveOnExtractionProgress: { event: 'archiveExtractionProgress', values: 2 },
    emulatorOnInstallProgress: { event: 'emulatorInstallProgress', values: 3 },
    onWorkerProgress: { event: 'workerProgress', values: 5 },
  },
  apiJobQueue: {
    onJobAdded: { event: 'jobAdded', values: 1 },
    onJobStarted: { event: 'jobStarted', values: 1 },
    onJobCompleted: { event: 'jobCompleted', values: 1 },
    onJobFailed: { event: 'jobFailed', values: 2 },
    onJobBlocked: { event: 'jobBlocked', values: 1 },
    onJobUnblocked: { event: 'jobUnblocked', values: 1 },
    onJobSkipped: { event: 'jobSkipped', values: 2 },
  },
  windowControls: {
    onFullScreenChange: { event: 'full-screen-changed', values: 1 },
    onWindowMaximized: { event: 'window-maximized', values: 1 },
    onToastMessage: { event: 'toastMessage', values: 3 },
  },
  appUpdater: { onState: { event: 'app-update-state', values: 1 } },
  userFileAuxData: { onFlushRequest: { event: 'app-request-user-file-data-flush', values: 0 } },
} as const satisfies Record<string, Record<string, Subscription>>

export interface Subscription {
  event: keyof ChannelEvents
  values: number
}

export type SubscriptionSections = typeof channelSubscriptions

// A promise that the listener returns is not awaited. The returned function ends this one subscription.
export type SubscriptionEntries<Section extends keyof SubscriptionSections> = {
  [Entry in keyof SubscriptionSections[Section]]: SubscriptionSections[Section][Entry] extends {
    event: infer Event extends keyof ChannelEvents
    values: infer Count extends number
  }
    ? (listener: (...values: FirstValues<ChannelEvents[Event], Count>) => unknown) => () => void
    : never
}

type FirstValues<
  Values extends unknown[],
  Count extends number,
  Taken extends unknown[] = [],
> = Required<Values>['length'] extends Count
  ? [...Taken, ...Values]
  : Values extends [...infer Head, unknown?]
    ? FirstValues<Head, Count, Taken>
    : never
