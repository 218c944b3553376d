/** The groups of the request channel, and the class that answers each: its name stands in error texts. */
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
