import type { AppCalls } from './app'
import type { AuthCalls } from './auth'
import type { BaseCalls } from './base'
import type { ChallengesCalls } from './challenges'
import type { EmulatorCalls } from './emulator'
import type { ExpressServerCalls } from './expressServer'
import type { FileSystemCalls } from './fileSystem'
import type { JobQueueCalls } from './jobQueue'
import type { LocalStorageCalls } from './localStorage'
import type { LoggerCalls } from './logger'
import type { RetroAchieveCalls } from './retroAchieve'
import type { UserEmulatorSavesCalls, UserFileDataCalls, UserFileSavesCalls, UserFileStatesCalls } from './saves'
import type { SchedulerCalls } from './scheduler'
import type { SignalingClientCalls } from './signalingClient'
import type { SteamCalls } from './steam'
import type { VantorCalls } from './vantor/VantorCalls'
import type { WebRtcRomServerCalls } from './webRtcRomServer'
import type { WorkersCalls } from './workers'

// The groups of calls that the page finds on its bridge. A service of the core implements one of them.
export interface ChannelCalls {
  apiBase: BaseCalls
  apiApp: AppCalls
  apiAuth: AuthCalls
  apiEmulator: EmulatorCalls
  apiExpressServer: ExpressServerCalls
  apiFileSystem: FileSystemCalls
  apiJobQueue: JobQueueCalls
  apiLocalStorage: LocalStorageCalls
  apiLogger: LoggerCalls
  apiVantor: VantorCalls
  apiChallenges: ChallengesCalls
  apiScheduler: SchedulerCalls
  apiSteam: SteamCalls
  apiWorkers: WorkersCalls
  apiRetroAchieve: RetroAchieveCalls
  apiUserFileStates: UserFileStatesCalls
  apiUserFileSaves: UserFileSavesCalls
  apiUserEmulatorSaves: UserEmulatorSavesCalls
  apiUserFileData: UserFileDataCalls
  apiSignalingClient: SignalingClientCalls
  apiWebRtcRomServer: WebRtcRomServerCalls
}

// What a service has to offer for a group: the channel waits for a promise and takes a plain result as it is.
export type ServiceOf<Calls> = {
  [Method in keyof Calls]: Calls[Method] extends (...values: infer Values) => Promise<infer Result>
    ? (...values: Values) => Result | Promise<Result>
    : never
}
