// Every group that the core answers, with the class that error texts name.
export const channelGroups = {
  apiBase: 'BaseApi',
  apiApp: 'AppApi',
  apiAuth: 'AuthApi',
  apiEmulator: 'EmulatorApi',
  apiExpressServer: 'ExpressServerApi',
  apiFileSystem: 'FileSystemApi',
  apiJobQueue: 'JobQueueApi',
  apiLibrary: 'LibraryApi',
  apiLocalStorage: 'LocalStorageApi',
  apiLogger: 'LoggerApi',
  apiVantor: 'VantorApi',
  apiChallenges: 'ChallengesApi',
  apiScheduler: 'SchedulerApi',
  apiSteam: 'SteamApi',
  apiWorkers: 'WorkersApi',
  apiRetroAchieve: 'RetroAchieveApi',
  apiUserFileStates: 'UserFileStatesApi',
  apiUserFileSaves: 'UserFileSavesApi',
  apiUserEmulatorSaves: 'UserEmulatorSavesApi',
  apiUserFileData: 'UserFileDataApi',
  apiRamDebug: 'RamDebugApi',
  apiSignalingClient: 'SignalingClientApi',
  apiWebRtcRomServer: 'WebRtcRomServerApi',
} as const

export type ChannelGroup = keyof typeof channelGroups

export function methodMissingText(group: ChannelGroup, method: string): string {
  return `Method ${method} not found on ${channelGroups[group]}`
}

// The message with which a failed call reaches the page. Screens show what follows the colon.
export function channelErrorText(channel: string, error: unknown): string {
  return `Error invoking remote method '${channel}': ${String(error)}`
}
