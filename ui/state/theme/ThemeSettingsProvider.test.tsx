import { act, fireEvent, render, waitFor } from '@testing-library/react'
import { MemoryRouter, type NavigateFunction, useNavigate } from 'react-router'
import { afterEach, expect, test, vi } from 'vitest'
import { formatColor, parseColor, THEME_TOKENS } from '../../kit/themeTokens'
import { type IpcAnswers, ipcStandIn } from '../../testing/ipcStandIn'
import { useBigPictureStore } from '../bigPicture/BigPictureStore'
import { useAppLoadingStore } from '../start/AppLoadingStore'
import { type ThemeSettingsContextValue, ThemeSettingsProvider, useThemeSettings } from './ThemeSettingsProvider'
import { autoZoomLevel } from './themeSettings'

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
  useBigPictureStore.setState({ isActive: false })
  document.documentElement.removeAttribute('style')
})

// The level is width / 1920 * 125, rounded to one decimal: 1280 gives 83.3, 1440 gives 93.75 and
// so 93.8. At scale 2 the width is capped at 3840 / 2 = 1920. A width of 600 would give 39.1 and
// is raised to 50. Without a width the default of 125 holds, and a scale of 0 counts as 1.
test.each([
  [1920, 1, 125],
  [1280, 1, 83.3],
  [3840, 2, 125],
  [1440, 1.25, 93.8],
  [600, 1, 50],
  [0, 1, 125],
  [1920, 0, 125],
])('a window of %d px at scale %d has zoom level %d', (width, scaleFactor, level) => {
  expect(autoZoomLevel(width, scaleFactor)).toBe(level)
})

// An opaque colour is written as hex, a translucent one as rgba with its alpha rounded to two
// decimals. Unreadable text becomes opaque black.
test.each([
  ['rgba(10, 20, 30, 0.5)', { r: 10, g: 20, b: 30, a: 0.5 }, 'rgba(10, 20, 30, 0.5)'],
  ['rgb(1,2,3)', { r: 1, g: 2, b: 3, a: 1 }, '#010203'],
  ['#f59e0b', { r: 245, g: 158, b: 11, a: 1 }, '#f59e0b'],
  ['rgba(245, 158, 11, 0.456)', { r: 245, g: 158, b: 11, a: 0.456 }, 'rgba(245, 158, 11, 0.46)'],
  ['no colour', { r: 0, g: 0, b: 0, a: 1 }, '#000000'],
])('the colour text %s is read and written', (text, color, written) => {
  expect(parseColor(text)).toEqual(color)
  expect(formatColor(color.r, color.g, color.b, color.a)).toBe(written)
})

/**
 * Overwritten whenever `PageReader` renders, so read `page.theme` afresh after each change instead
 * of keeping it in a variable.
 */
const page = {} as { theme: ThemeSettingsContextValue; navigate: NavigateFunction }

function PageReader() {
  page.theme = useThemeSettings()
  page.navigate = useNavigate()
  return null
}

async function themeStart(stored: unknown, answers: IpcAnswers = {}) {
  // Set before rendering, or the wait below could pass at once on the `false` that an earlier test
  // left behind.
  useAppLoadingStore.getState().setThemeLoading(true)
  let width = 1920
  const core = ipcStandIn({
    apiLocalStorage: { get: () => stored, set: () => undefined },
    apiApp: {
      primaryDisplayGet: () => ({ width: 1920, height: 1080, scaleFactor: 1 }),
      // Reads the variable at each call, so that `windowResize` can change the answer later.
      zoomEffectiveDipWidthGet: () => width,
      systemScaleFactorGet: () => 1,
      zoomFactorSet: () => undefined,
    },
  })
  // Must come before `render`, as the provider reads its settings when it mounts.
  core.answersAdd(answers)
  render(
    <MemoryRouter>
      <ThemeSettingsProvider>
        <PageReader />
      </ThemeSettingsProvider>
    </MemoryRouter>,
  )
  await waitFor(() => expect(useAppLoadingStore.getState().themeLoading).toBe(false))
  return {
    core,
    factorGet: () => core.callsOf('apiApp', 'zoomFactorSet').at(-1)?.[0],
    // The second argument is the stored record, the first its key.
    storedGet: () => core.callsOf('apiLocalStorage', 'set').at(-1)?.[1],
    windowResize: (to: number) => {
      width = to
      fireEvent(window, new Event('resize'))
    },
  }
}

const { style, dataset } = document.documentElement
const colorGet = (name: string) => style.getPropertyValue(name)

test('a first start follows the window and leaves the colours to the style sheet', async () => {
  const { factorGet } = await themeStart(undefined)
  expect(page.theme.themeSettings).toMatchObject({ zoomLevel: 125, zoomMode: 'auto' })
  expect(factorGet()).toBe(1.25)
  // Without stored tokens no colour is set inline, so the property is empty.
  expect(colorGet('--c-accent')).toBe('')
})

test('a stored theme keeps its colours, and gets what it lacks', async () => {
  const accent = { name: '--c-accent', label: 'Accent', value: '#00ff00' }
  // One token is stored, and the zoom lies above the maximum of 350.
  const { storedGet } = await themeStart({ tokens: [accent], zoomLevel: 400, zoomMode: 'manual' })
  expect(page.theme.themeSettings).toMatchObject({ zoomLevel: 350, zoomMode: 'manual' })
  expect(page.theme.themeSettings.tokens).toHaveLength(THEME_TOKENS.length)
  // Stored tokens come first, and the missing defaults are appended.
  expect(page.theme.themeSettings.tokens[0]).toEqual(accent)
  expect([colorGet('--c-accent'), colorGet('--c-bg-deep')]).toEqual(['#00ff00', '#0d1117'])

  act(() => page.theme.themeSettingsReset())
  expect(colorGet('--c-accent')).toBe('')
  await act(() => page.theme.themeSettingsSave(page.theme.themeSettings))
  // The reset brought back the default tokens but kept zoom level and mode.
  expect(storedGet()).toEqual({ tokens: THEME_TOKENS, zoomLevel: 350, zoomMode: 'manual', grainIntensity: 0 })
})

test('a theme that cannot be read neither holds up the program nor is overwritten', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => undefined)
  const refuse = () => Promise.reject(new Error('broken'))
  const { core, factorGet } = await themeStart(undefined, {
    apiLocalStorage: { get: refuse },
    apiApp: { primaryDisplayGet: refuse },
  })
  // The zoom still takes effect, but as the read failed, nothing may be written over the stored
  // record.
  await act(() => page.theme.zoomLevelSet(200))
  expect(factorGet()).toBe(2)
  expect(core.callsOf('apiLocalStorage', 'set')).toEqual([])
})

test("a television has a zoom of its own, which a game played there leaves for the player's", async () => {
  const { core, factorGet, storedGet } = await themeStart(undefined)
  // What the style sheets know of it.
  const stylesGet = () => [style.getPropertyValue('--page-zoom'), 'bigPicture' in dataset]
  expect(stylesGet()).toEqual(['1.25', false])
  act(() => useBigPictureStore.setState({ isActive: true }))
  expect(factorGet()).toBe(1)
  expect(stylesGet()).toEqual(['1', true])
  // Raised to the minimum of 50 and stored, while the television's factor stays in force.
  await act(() => page.theme.zoomLevelSet(20))
  expect(storedGet()).toMatchObject({ zoomLevel: 50, zoomMode: 'manual' })
  expect(factorGet()).toBe(1)
  // In a game the player's own level applies: 50 / 100.
  act(() => void page.navigate('/webEmulator/play/'))
  expect(factorGet()).toBe(0.5)
  act(() => void page.navigate('/bigPicture/'))
  expect(factorGet()).toBe(1)

  televisionResize(3840, 2160)
  expect(factorGet()).toBe(2)
  // Lines and texts grow with it.
  expect(stylesGet()).toEqual(['1', true])
  // The smaller ratio decides: 3440 / 1920 is 1.79, 1440 / 1080 is 1.333.
  televisionResize(3440, 1440)
  expect(factorGet()).toBeCloseTo(1.333)
  // The ratio would be 1280 / 1920 = 0.67, but from a width of 1024 on the factor does not fall
  // below 1.
  televisionResize(1280, 800)
  expect(factorGet()).toBe(1)
  const callsBefore = core.callsOf('apiApp', 'zoomFactorSet').length
  // The zoom itself changes the inner size, which is a "resize", too.
  fireEvent(window, new Event('resize'))
  // An unchanged factor must not be sent again, or each zoom could set off the next.
  expect(core.callsOf('apiApp', 'zoomFactorSet')).toHaveLength(callsBefore)
  act(() => useBigPictureStore.setState({ isActive: false }))
  expect(factorGet()).toBe(0.5)
})

/**
 * The sizes are stubbed before the event, because the provider reads them while handling it.
 */
function televisionResize(outerWidth: number, outerHeight: number) {
  vi.stubGlobal('outerWidth', outerWidth)
  vi.stubGlobal('outerHeight', outerHeight)
  fireEvent(window, new Event('resize'))
}

test('the zoom follows a burst of resizes once, until the player sets it', async () => {
  const { core, factorGet, windowResize } = await themeStart(undefined)
  // Switched on only after the start, whose `waitFor` relies on real time.
  vi.useFakeTimers()
  windowResize(1500)
  await act(() => vi.advanceTimersByTimeAsync(499))
  // Restarts the pause of 500 ms, so 499 ms later nothing has happened yet, though 998 ms have
  // passed since the first resize.
  windowResize(2560)
  await act(() => vi.advanceTimersByTimeAsync(499))
  expect(factorGet()).toBe(1.25)
  await act(() => vi.advanceTimersByTimeAsync(1))
  // 2560 / 1920 * 125 is 166.7 percent.
  expect(factorGet()).toBeCloseTo(1.667)
  expect(core.callsOf('apiLocalStorage', 'set')).toHaveLength(1)

  // Beyond 3840 the zoom no longer follows, so this resize stores nothing.
  windowResize(5000)
  await act(() => vi.advanceTimersByTimeAsync(500))
  // Sets 125 and turns the mode to manual, which ends the following. This is the second and last
  // write.
  await act(() => page.theme.zoomLevelReset())
  windowResize(1280)
  await act(() => vi.advanceTimersByTimeAsync(500))
  expect(factorGet()).toBe(1.25)
  expect(core.callsOf('apiLocalStorage', 'set')).toHaveLength(2)
})
