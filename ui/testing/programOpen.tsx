import { render, waitFor } from '@testing-library/react'
import { BrowserRouter } from 'react-router'
import { vi } from 'vitest'
import { routes } from '../routes'
import { RootLayout } from '../shell/frame/RootLayout'
import { useAppLoadingStore } from '../state/start/AppLoadingStore'
import { type IpcAnswers, ipcStandIn } from './ipcStandIn'

interface ProgramStart {
  path?: string
  /** What the core has stored, by key; it follows what the program stores. */
  stored?: Record<string, unknown>
  answers?: IpcAnswers
}

/** Of a player who has an emulator. Without one he would see the first-run wizard. */
export const userEmulatorsAnswer = (fields: object = {}) =>
  ({ installCatalog: {}, installedUserEmulators: [{ userEmulatorId: 'any', emulatorId: 'any' }], ...fields }) as never

/** Opens the whole UI at a path, with a core that knows a player named Ada, and waits for the first screen. */
export async function programOpen({ path = '/auth/', stored = {}, answers = {} }: ProgramStart = {}) {
  window.history.replaceState(null, '', path)
  useAppLoadingStore.setState(useAppLoadingStore.getInitialState(), true)
  vi.stubGlobal('fetch', async () => new Response('OK'))
  const core = ipcStandIn({
    apiLocalStorage: {
      get: (key) => stored[key],
      set: (key, value) => {
        stored[key] = value
      },
      remove: (key) => {
        delete stored[key]
      },
      credentialsGet: () => ({}),
    },
    apiApp: {
      appGet: () => undefined,
      appUpsert: () => ({}),
      primaryDisplayGet: () => ({ width: 1920, height: 1080, scaleFactor: 1 }),
      zoomEffectiveDipWidthGet: () => 1920,
      zoomFactorSet: () => undefined,
    },
    apiAuth: { profileGet: () => ({ id: '1', name: 'Ada', thumb: null }) as never },
    apiBase: { computerNameGet: () => 'den' },
    apiChallenges: { setsGet: () => [] },
    apiEmulator: { gameIsRunning: () => false, saveNoticesGet: () => [], programQuestionGet: () => null },
    apiJobQueue: { queueInfo: () => ({ isRunning: false, numJobs: 0, jobs: [] }) },
    apiVantor: {
      systemsGet: () => ({ systems: [], systemsGrouped: {} }) as never,
      userEmulatorsGet: () => userEmulatorsAnswer(),
      userGamesGet: () => ({ data: [], total: 0 }),
      // The dashboard of a player who has nothing yet.
      recentlyPlayedGet: () => [],
      userCollectionGamesGet: () => ({ items: [] }) as never,
      collectionsGet: () => [],
      userCollectionsGet: () => ({ data: [], total: 0 }),
      userStatsGamesBySystemGet: () => [],
      statsUsersWithGamesBySystemGet: () => [],
      playlistsRadioGet: () => [],
      accountAchievementsGet: () => ({ catalog: [], progression: null }),
      accountAchievementsRecentGet: () => ({ items: [] }),
      raUserRecentAchievements: () => ({ noCredentials: true }),
      musicQuizEditionDailyCurrentGet: () => null as never,
      musicQuizEditionWeeklyCurrentGet: () => null as never,
      musicQuizEditionPersonalWeeklyCurrentGet: () => null as never,
      // What stands around a game on its page.
      gameCheatForLaunchGet: () => [],
      gameAlbumsGet: () => [],
      gameFavoriteGet: () => ({ isFavorite: false }),
      eventsGet: () => [],
      userGamePrevGet: () => null,
      userGameNextGet: () => null,
      userGamesRelatedGet: () => [],
      raWeeklyHubGet: () => ({ games: [] }) as never,
      raActiveEventsGet: () => ({ groups: [] }) as never,
      raUserCompletionProgress: () => ({ noCredentials: true }),
    },
    'is-full-screen': () => false,
    'is-window-maximized': () => false,
    'app-update-state-get': () => ({ status: 'idle', currentVersion: '1.0.0', updateInfo: null, errorMessage: null }),
  })
  core.answersAdd(answers)
  const view = render(
    <BrowserRouter>
      <RootLayout routes={routes} />
    </BrowserRouter>,
  )
  await waitFor(() => {
    const { authLoading, settingsLoading, themeLoading } = useAppLoadingStore.getState()
    if (authLoading || settingsLoading || themeLoading) throw new Error('The program is still loading')
  })
  return { core, stored, ...view }
}
