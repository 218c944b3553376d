import { createContext, type ReactNode, useCallback, useContext, useEffect, useMemo, useRef, useState } from 'react'
import { StorageKey } from '../../../common/enumerations'
import { APP_SETTINGS_DEFAULTS, type AppSettings } from '../../../common/records/appSettings'
import { useAppLoadingStore } from '../start/AppLoadingStore'

export interface AppSettingsContextValue {
  appSettings: AppSettings
  /**
   * Stores the record and then uses it: callers lay their change over `appSettings`. What they have not changed stays as
   * an earlier call that is still under way has made it.
   */
  appSettingsUpdate(settings: AppSettings): Promise<void>
  appIsFullScreen: boolean
  computerName: string | null
  systemMenuMinimized: boolean
  setSystemMenuMinimized(isMinimized: boolean): void
  themeEditorIsOpen: boolean
  setThemeEditorIsOpen(isOpen: boolean): void
}

const settingsDefaults: AppSettings = { ...APP_SETTINGS_DEFAULTS, theme: null }

const AppSettingsContext = createContext<AppSettingsContextValue>({
  appSettings: settingsDefaults,
  appSettingsUpdate: async () => {},
  appIsFullScreen: false,
  computerName: null,
  systemMenuMinimized: false,
  setSystemMenuMinimized: () => {},
  themeEditorIsOpen: false,
  setThemeEditorIsOpen: () => {},
})

export const useAppSettings = (): AppSettingsContextValue => useContext(AppSettingsContext)

/**
 * The stored record over the defaults. Volume and autoplay of the carousel are checked, because the store holds
 * whatever was written.
 */
function settingsFromStored(stored: Partial<AppSettings>): AppSettings {
  const settings = { ...settingsDefaults, ...stored }
  const { steamCarouselVideoVolume: volume, steamCarouselVideoAutoplay: autoplay } = settings
  return {
    ...settings,
    steamCarouselVideoVolume: Number.isFinite(volume) ? Math.min(1, Math.max(0, volume)) : 0.5,
    steamCarouselVideoAutoplay: typeof autoplay === 'boolean' ? autoplay : true,
  }
}

const changesOf = (settings: AppSettings, before: AppSettings): Partial<AppSettings> =>
  Object.fromEntries(Object.entries(settings).filter(([field, value]) => value !== before[field as keyof AppSettings]))

const failureLog = (what: string) => (error: unknown) => console.error(`[AppSettingsProvider] ${what}:`, error)

export function AppSettingsProvider({ children }: { children: ReactNode }) {
  const [appSettings, setAppSettings] = useState(settingsDefaults)
  const [computerName, setComputerName] = useState<string | null>(null)
  const [appIsFullScreen, setAppIsFullScreen] = useState(false)
  const [themeEditorIsOpen, setThemeEditorIsOpen] = useState(false)
  const [isLoading, setIsLoading] = useState(true)
  // The newest record. State that React has not drawn yet would lose the first of two quick changes.
  const settingsInUse = useRef(settingsDefaults)
  const isStoredKnown = useRef(false)

  const settingsUse = useCallback((settings: AppSettings) => {
    settingsInUse.current = settings
    setAppSettings(settings)
  }, [])

  const settingsShown = useRef(appSettings)
  settingsShown.current = appSettings
  const lastUpdate = useRef<Promise<unknown>>(Promise.resolve())
  const appSettingsUpdate = useCallback(
    (settings: AppSettings) => {
      const changes = changesOf(settings, settingsShown.current)
      const update = lastUpdate.current.then(async () => {
        const changed = { ...settingsInUse.current, ...changes }
        await ipc.apiLocalStorage.set(StorageKey.APP_SETTINGS, changed)
        isStoredKnown.current = true
        settingsUse(changed)
      })
      // A failure belongs to its own caller.
      lastUpdate.current = update.catch(() => undefined)
      return update
    },
    [settingsUse],
  )

  /** Uses changed fields at once and stores them without waiting. */
  const settingsPatch = useCallback(
    (changes: Partial<AppSettings>) => {
      settingsUse({ ...settingsInUse.current, ...changes })
      // After a failed read the record in use is only the defaults, which must not replace the player's settings.
      if (!isStoredKnown.current) return
      ipc.apiLocalStorage
        .set(StorageKey.APP_SETTINGS, settingsInUse.current)
        .catch(failureLog('The settings could not be stored'))
    },
    [settingsUse],
  )

  const setSystemMenuMinimized = useCallback(
    (systemMenuMinimized: boolean) => settingsPatch({ systemMenuMinimized }),
    [settingsPatch],
  )

  useEffect(() => {
    let isMounted = true
    const settingsLoad = async () => {
      const name = await ipc.apiBase.computerNameGet().catch(failureLog('The computer name could not be read'))
      if (isMounted) setComputerName(name ?? null)
      const stored = (await ipc.apiLocalStorage.get(StorageKey.APP_SETTINGS)) as Partial<AppSettings> | null | undefined
      if (!isMounted) return
      isStoredKnown.current = true
      if (stored) settingsUse(settingsFromStored(stored))
    }
    settingsLoad()
      .catch(failureLog('The settings could not be read'))
      .finally(() => {
        if (isMounted) setIsLoading(false)
      })
    return () => {
      isMounted = false
    }
  }, [settingsUse])

  useEffect(() => useAppLoadingStore.getState().setSettingsLoading(isLoading), [isLoading])

  const { isFullScreen } = appSettings
  useEffect(() => {
    if (isLoading) return
    let isCurrent = true
    const unsubscribe = ipc.windowControls.onFullScreenChange((isWindowFullScreen) => {
      setAppIsFullScreen(isWindowFullScreen)
      settingsPatch({ isFullScreen: isWindowFullScreen })
    })
    const windowSync = async () => {
      const isWindowFullScreen = await ipc.windowControls.isFullScreen()
      if (!isCurrent) return
      if (isWindowFullScreen !== isFullScreen) await ipc.windowControls.toggleFullScreen()
      if (isCurrent) setAppIsFullScreen(isFullScreen)
    }
    windowSync().catch(failureLog('Full screen could not be set'))
    return () => {
      isCurrent = false
      unsubscribe()
    }
  }, [isLoading, isFullScreen, settingsPatch])

  const value = useMemo(
    () => ({
      appSettings,
      appSettingsUpdate,
      appIsFullScreen,
      computerName,
      systemMenuMinimized: appSettings.systemMenuMinimized,
      setSystemMenuMinimized,
      themeEditorIsOpen,
      setThemeEditorIsOpen,
    }),
    [appSettings, appSettingsUpdate, appIsFullScreen, computerName, setSystemMenuMinimized, themeEditorIsOpen],
  )
  return <AppSettingsContext value={value}>{children}</AppSettingsContext>
}
