import { create } from 'zustand'

interface AppLoadingState {
  settingsLoading: boolean
  themeLoading: boolean
  authLoading: boolean
  setSettingsLoading(isLoading: boolean): void
  setThemeLoading(isLoading: boolean): void
  setAuthLoading(isLoading: boolean): void
}

/** What has to be known before the first screen is drawn; each provider clears its own flag. */
export const useAppLoadingStore = create<AppLoadingState>()((set) => ({
  settingsLoading: true,
  themeLoading: true,
  authLoading: true,
  setSettingsLoading: (settingsLoading) => set({ settingsLoading }),
  setThemeLoading: (themeLoading) => set({ themeLoading }),
  setAuthLoading: (authLoading) => set({ authLoading }),
}))

/** True while any of the start-up loads runs. */
export const useAppLoading = (): boolean =>
  useAppLoadingStore((state) => state.settingsLoading || state.themeLoading || state.authLoading)
