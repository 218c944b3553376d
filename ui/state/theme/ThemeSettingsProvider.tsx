import {
  createContext,
  type ReactNode,
  useCallback,
  useContext,
  useEffect,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
  useSyncExternalStore,
} from 'react'
import { useLocation } from 'react-router'
import { StorageKey } from '../../../common/enumerations'
import { THEME_TOKENS } from '../../kit/themeTokens'
import { useBigPictureStore } from '../bigPicture/BigPictureStore'
import { isEmulatorPath } from '../play/isEmulatorPath'
import { useAppLoadingStore } from '../start/AppLoadingStore'
import {
  grainReset,
  THEME_SETTINGS_DEFAULTS,
  type ThemeSettings,
  themeSettingsFromStored,
  themeTokensApply,
  themeTokensRemove,
  windowZoomLevel,
  ZOOM_LEVEL_DEFAULT,
  ZOOM_WIDTH_MAX,
  zoomLevelClamp,
} from './themeSettings'

const RESIZE_PAUSE_MS = 500

export interface ThemeSettingsContextValue {
  themeSettings: ThemeSettings
  /** Shows the colours of a record, and stores nothing. */
  themeSettingsUpdate(settings: ThemeSettings): void
  themeSettingsSave(settings: ThemeSettings): Promise<void>
  /** Back to the program's own colours. Stores nothing, and leaves the zoom alone. */
  themeSettingsReset(): void
  zoomLevelSet(level: number): Promise<void>
  zoomLevelReset(): Promise<void>
  /** Lets the zoom follow the window again. */
  zoomLevelAutoScale(): Promise<void>
  /** Of the primary display. */
  systemScaleFactor: number
}

const ThemeSettingsContext = createContext<ThemeSettingsContextValue>({
  themeSettings: THEME_SETTINGS_DEFAULTS,
  themeSettingsUpdate: () => undefined,
  themeSettingsSave: async () => undefined,
  themeSettingsReset: () => undefined,
  zoomLevelSet: async () => undefined,
  zoomLevelReset: async () => undefined,
  zoomLevelAutoScale: async () => undefined,
  systemScaleFactor: 1,
})

const failureLog = (text: string) => (error: unknown) => console.error(`[ThemeSettingsProvider] ${text}:`, error)

/** Waits for the program's fonts, because texts change their width when the font arrives after them. */
async function fontsLoad() {
  // Simulated pages have no `document.fonts`.
  await Promise.all(['Inter Variable', 'JetBrains Mono Variable'].map((name) => document.fonts?.load(`1rem "${name}"`)))
}

/** Colours and zoom of the whole window. */
export function ThemeSettingsProvider({ children }: { children: ReactNode }) {
  const [themeSettings, setThemeSettings] = useState(THEME_SETTINGS_DEFAULTS)
  const [systemScaleFactor, setSystemScaleFactor] = useState(1)
  const [isLoading, setIsLoading] = useState(true)
  const settingsInUse = useRef(themeSettings)
  const isStoredKnown = useRef(false)
  const televisionZoom = useTelevisionZoom()
  const isTelevision = televisionZoom !== null
  const isTelevisionRef = useRef(isTelevision)
  isTelevisionRef.current = isTelevision

  const settingsUse = useCallback((settings: ThemeSettings) => {
    settingsInUse.current = { ...settings, grainIntensity: 0 }
    setThemeSettings(settingsInUse.current)
  }, [])

  const themeSettingsUpdate = useCallback(
    (settings: ThemeSettings) => {
      settingsUse(settings)
      themeTokensApply(settings.tokens)
    },
    [settingsUse],
  )

  const themeSettingsSave = useCallback(async (settings: ThemeSettings) => {
    await ipc.apiLocalStorage.set(StorageKey.THEME_SETTINGS, settings)
    isStoredKnown.current = true
  }, [])

  const themeSettingsReset = useCallback(() => {
    themeTokensRemove()
    settingsUse({ ...settingsInUse.current, tokens: [...THEME_TOKENS] })
  }, [settingsUse])

  const zoomChange = useCallback(
    async (zoomLevel: number, zoomMode: ThemeSettings['zoomMode']) => {
      settingsUse({ ...settingsInUse.current, zoomLevel, zoomMode })
      if (!isTelevisionRef.current) await ipc.apiApp.zoomFactorSet(zoomLevel / 100)
      // After a failed read the colours in use are only the defaults, which must not replace the player's own.
      if (isStoredKnown.current) await ipc.apiLocalStorage.set(StorageKey.THEME_SETTINGS, settingsInUse.current)
    },
    [settingsUse],
  )

  const zoomLevelSet = useCallback((level: number) => zoomChange(zoomLevelClamp(level), 'manual'), [zoomChange])
  const zoomLevelReset = useCallback(() => zoomLevelSet(ZOOM_LEVEL_DEFAULT), [zoomLevelSet])
  const zoomLevelAutoScale = useCallback(async () => {
    const [width, scaleFactor] = await Promise.all([
      ipc.apiApp.zoomEffectiveDipWidthGet(),
      ipc.apiApp.systemScaleFactorGet(),
    ])
    await zoomChange(windowZoomLevel(width, scaleFactor), 'auto')
  }, [zoomChange])

  useEffect(() => {
    let isMounted = true
    const settingsLoad = async () => {
      const [stored, display, width] = await Promise.all([
        ipc.apiLocalStorage.get(StorageKey.THEME_SETTINGS).then((record) => {
          isStoredKnown.current = true
          return record
        }, failureLog('The theme could not be read')),
        ipc.apiApp.primaryDisplayGet().catch(failureLog('The display could not be read')),
        ipc.apiApp.zoomEffectiveDipWidthGet().catch(failureLog("The window's width could not be read")),
        fontsLoad().catch(failureLog('The fonts could not be loaded')),
      ])
      if (!isMounted) return
      const scaleFactor = display?.scaleFactor ?? 1
      setSystemScaleFactor(scaleFactor)
      const settings = themeSettingsFromStored(stored, width ?? 0, scaleFactor)
      settingsUse(settings)
      if ((stored as Partial<ThemeSettings> | undefined)?.tokens?.length) themeTokensApply(settings.tokens)
      else grainReset()
      // Awaited, so that the first screen does not change its size before the player's eyes.
      await ipc.apiApp.zoomFactorSet(settings.zoomLevel / 100)
    }
    settingsLoad()
      .catch(failureLog('The theme could not be applied'))
      .finally(() => {
        if (isMounted) setIsLoading(false)
      })
    return () => {
      isMounted = false
    }
  }, [settingsUse])

  useEffect(() => useAppLoadingStore.getState().setThemeLoading(isLoading), [isLoading])

  const { zoomLevel, zoomMode } = themeSettings
  // Style sheets read both from the root element, as the kit knows no store: `--page-zoom` for what keeps its size on
  // the screen whatever the zoom, and `data-big-picture` for what the TV mode shows differently. On a television all of
  // it grows, as the player sits no nearer to a finer screen.
  useLayoutEffect(() => {
    document.documentElement.style.setProperty('--page-zoom', String(isTelevision ? 1 : zoomLevel / 100))
  }, [isTelevision, zoomLevel])
  const isBigPicture = useBigPictureStore((state) => state.isActive)
  useLayoutEffect(() => {
    document.documentElement.toggleAttribute('data-big-picture', isBigPicture)
  }, [isBigPicture])

  const zoomFactor = televisionZoom ?? zoomLevel / 100
  useEffect(() => {
    if (!isLoading) ipc.apiApp.zoomFactorSet(zoomFactor).catch(failureLog('The zoom could not be set'))
  }, [isLoading, zoomFactor])

  const { pathname } = useLocation()
  // biome-ignore lint/correctness/useExhaustiveDependencies: a change of the record or the route ends a pending wait.
  useEffect(() => {
    if (isLoading || isTelevision || zoomMode !== 'auto') return
    let timer: ReturnType<typeof setTimeout>
    const zoomFollow = async () => {
      if ((await ipc.apiApp.zoomEffectiveDipWidthGet()) <= ZOOM_WIDTH_MAX) await zoomLevelAutoScale()
    }
    const onResize = () => {
      clearTimeout(timer)
      timer = setTimeout(() => zoomFollow().catch(failureLog('The zoom could not follow the window')), RESIZE_PAUSE_MS)
    }
    window.addEventListener('resize', onResize)
    return () => {
      clearTimeout(timer)
      window.removeEventListener('resize', onResize)
    }
  }, [isLoading, isTelevision, zoomMode, themeSettings, pathname, zoomLevelAutoScale])

  const value = useMemo(
    () => ({
      themeSettings,
      themeSettingsUpdate,
      themeSettingsSave,
      themeSettingsReset,
      zoomLevelSet,
      zoomLevelReset,
      zoomLevelAutoScale,
      systemScaleFactor,
    }),
    [
      themeSettings,
      themeSettingsUpdate,
      themeSettingsSave,
      themeSettingsReset,
      zoomLevelSet,
      zoomLevelReset,
      zoomLevelAutoScale,
      systemScaleFactor,
    ],
  )
  return <ThemeSettingsContext value={value}>{children}</ThemeSettingsContext>
}

/** The size for which the screens of the TV mode are drawn. */
const TELEVISION = { width: 1920, height: 1080 }

/** The narrowest width on which they fit. */
const TELEVISION_WIDTH_MIN = 1024

/** The outer size, as the zoom changes the inner one. */
const televisionZoomGet = () =>
  Math.max(
    Math.min(1, outerWidth / TELEVISION_WIDTH_MIN),
    Math.min(outerWidth / TELEVISION.width, outerHeight / TELEVISION.height),
  )

const resizeSubscribe = (onResize: () => void) => {
  window.addEventListener('resize', onResize)
  return () => window.removeEventListener('resize', onResize)
}

/**
 * The zoom of the TV mode, whose screens grow with the window, or null where the player's own zoom holds: outside of that
 * mode, and in a game that is played in the program.
 */
function useTelevisionZoom(): number | null {
  const isBigPicture = useBigPictureStore((state) => state.isActive)
  const { pathname } = useLocation()
  const isTelevision = isBigPicture && !isEmulatorPath(pathname)
  return useSyncExternalStore(resizeSubscribe, () => (isTelevision ? televisionZoomGet() : null))
}

export const useThemeSettings = (): ThemeSettingsContextValue => useContext(ThemeSettingsContext)
