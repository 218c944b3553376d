import { act, renderHook, waitFor } from '@testing-library/react'
import type { ReactNode } from 'react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ipcStandIn } from '../../testing/ipcStandIn'
import { useAppLoading, useAppLoadingStore } from '../start/AppLoadingStore'
import { AppSettingsProvider, useAppSettings } from './AppSettingsProvider'
import { LayoutProvider, useLayout } from './LayoutProvider'

beforeEach(() => {
  useAppLoadingStore.setState(useAppLoadingStore.getInitialState(), true)
})

afterEach(() => {
  vi.restoreAllMocks()
})

/** The core with a stored record and a window that can be put into full screen. */
function coreCreate(stored: unknown) {
  const storage = { APP_SETTINGS: stored } as Record<string, unknown>
  const desktopWindow = { isFullScreen: false }
  const core = ipcStandIn({
    apiBase: { computerNameGet: () => 'DEN' },
    apiLocalStorage: {
      get: (key) => storage[key],
      set: (key, value) => {
        storage[key] = value
      },
    },
    'is-full-screen': () => desktopWindow.isFullScreen,
    'toggle-full-screen': () => fullScreenSet(!desktopWindow.isFullScreen),
  })
  const fullScreenSet = (isFullScreen: boolean) => {
    desktopWindow.isFullScreen = isFullScreen
    core.emit('full-screen-changed', isFullScreen)
  }
  return { core, storage, desktopWindow, fullScreenSet }
}

const wrapper = ({ children }: { children: ReactNode }) => (
  <AppSettingsProvider>
    <LayoutProvider>{children}</LayoutProvider>
  </AppSettingsProvider>
)

async function settingsLoaded() {
  const { result } = renderHook(() => ({ ...useAppSettings(), layout: useLayout() }), { wrapper })
  expect(result.current.computerName).toBeNull()
  expect(useAppLoadingStore.getState().settingsLoading).toBe(true)
  await waitFor(() => expect(useAppLoadingStore.getState().settingsLoading).toBe(false))
  return result
}

test.each([
  [1.7, 1, 'yes', true],
  [-0.2, 0, false, false],
  ['loud', 0.5, true, true],
])('a stored volume of %s is used as %s, a stored autoplay of %s as %s', async (volume, used, autoplay, played) => {
  coreCreate({ steamCarouselVideoVolume: volume, steamCarouselVideoAutoplay: autoplay, serverPort: 4444 })
  const result = await settingsLoaded()
  expect(result.current.appSettings).toMatchObject({
    serverPort: 4444,
    closeToTray: true,
    steamCarouselVideoVolume: used,
    steamCarouselVideoAutoplay: played,
  })
})

test('the window takes the stored full screen, and the record follows the window from then on', async () => {
  const { storage, desktopWindow, fullScreenSet } = coreCreate({ isFullScreen: true, serverPort: 4444 })
  const result = await settingsLoaded()
  await waitFor(() => expect(result.current.appIsFullScreen).toBe(true))
  expect(desktopWindow.isFullScreen).toBe(true)

  act(() => fullScreenSet(false))
  await waitFor(() => expect(storage.APP_SETTINGS).toMatchObject({ isFullScreen: false, serverPort: 4444 }))
  expect(result.current.appIsFullScreen).toBe(false)
  expect(desktopWindow.isFullScreen).toBe(false)
})

test('the systems menu is stored through the layout, the open theme editor nowhere', async () => {
  const { core, storage } = coreCreate({ serverPort: 4444 })
  const result = await settingsLoaded()
  act(() => result.current.layout.setThemeEditorIsOpen(true))
  expect(result.current.themeEditorIsOpen).toBe(true)
  expect(core.callsOf('apiLocalStorage', 'set')).toEqual([])
  act(() => result.current.layout.setSystemMenuMinimized(true))
  expect(result.current.layout.systemMenuMinimized).toBe(true)
  await waitFor(() => expect(storage.APP_SETTINGS).toMatchObject({ systemMenuMinimized: true, serverPort: 4444 }))
})

test('settings that cannot be read give the defaults, and the defaults are not written over them', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const { core } = coreCreate(null)
  core.answersAdd({
    apiBase: { computerNameGet: () => Promise.reject(new Error('no name')) },
    apiLocalStorage: { get: () => Promise.reject(new Error('no disk')) },
  })
  const result = await settingsLoaded()
  expect(result.current.appSettings.serverPort).toBe(3333)
  act(() => result.current.setSystemMenuMinimized(true))
  expect(result.current.systemMenuMinimized).toBe(true)
  expect(core.callsOf('apiLocalStorage', 'set')).toEqual([])
})

test('the program is loading until the last of its three loads has ended', () => {
  const { result } = renderHook(useAppLoading)
  const { setAuthLoading, setSettingsLoading, setThemeLoading } = useAppLoadingStore.getState()
  for (const flagSet of [setThemeLoading, setAuthLoading, setSettingsLoading]) {
    expect(result.current).toBe(true)
    act(() => flagSet(false))
  }
  expect(result.current).toBe(false)
})
