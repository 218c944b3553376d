export interface AppUpdateState {
  status: 'idle' | 'available' | 'downloading' | 'downloaded' | 'error'
  currentVersion: string
  updateInfo: AppUpdateInfo | null
  errorMessage: string | null
}

export interface AppUpdateInfo {
  version: string
  releaseName: string | null
  releaseNotes: string | null
  releaseDate: string | null
}
