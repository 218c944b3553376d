import { lazy } from 'react'
import { Navigate, type RouteObject } from 'react-router'
import { PlayJamPage } from './achievements/events/PlayJamPage'
import { UserProfilePage, UserProfileRedirect } from './achievements/profile/UserProfilePage'
import { bigPictureRoute } from './bigPicture/bigPictureRoute'
import { ChallengesPage } from './challenges/sets/ChallengesPage'
import { WelcomePage } from './firstRun/WelcomeWizard'
import { DesktopGamePage } from './gamePage/DesktopGamePage'
import { GamesLayout } from './gamePage/layout/GamesLayout'
import { CollectionPage } from './library/collections/CollectionPage'
import { DiscoverCollectionsPage } from './library/collections/DiscoverCollectionsPage'
import { LibraryDashboardPage } from './library/dashboard/LibraryDashboardPage'
import { FavoritesPage } from './library/favorites/FavoritesPage'
import { PopularGamesPage } from './library/popular/PopularGamesPage'
import { RecentlyPlayedPage } from './library/recentlyPlayed/RecentlyPlayedPage'
import { LibrarySearchPage } from './library/search/LibrarySearchPage'
import { SystemGamesPage } from './library/system/SystemGamesPage'
import { SystemsLayout } from './library/system/SystemsLayout'
import { LibraryMusicPage } from './music/page/LibraryMusicPage'
import { LibraryQuizIndexPage } from './music/quiz/library/LibraryQuizIndexPage'
import { LibraryQuizSessionPage } from './music/quiz/library/LibraryQuizSessionPage'
import { RewardsPage } from './rewards/campaigns/RewardsPage'
import { settingsRoute } from './settings/settingsRoute'
import { ScreenErrorBoundary } from './shell/frame/ScreenErrorBoundary'
import { FullscreenLayout } from './shell/layouts/FullscreenLayout'
import { LibraryLayout } from './shell/layouts/LibraryLayout'
import { SignedInLayout } from './shell/layouts/SignedInLayout'
import { AuthPage } from './shell/signIn/AuthPage'
import { DeviceLoginPage } from './shell/signIn/DeviceLoginPage'
import { ForgotPasswordPage } from './shell/signIn/ForgotPasswordPage'
import { SignedOutLayout } from './shell/signIn/SignedOutLayout'
import { SignUpPage } from './shell/signIn/SignUpPage'

const WebEmulatorPlayPage = lazy(async () => ({
  default: (await import('./playScreen/player/WebEmulatorPlayPage')).WebEmulatorPlayPage,
}))
const ChallengeStagePage = lazy(async () => ({
  default: (await import('./challenges/stage/ChallengeStagePage')).ChallengeStagePage,
}))

const FullscreenRewardsPage = lazy(async () => ({
  default: (await import('./rewards/show/FullscreenRewardsPage')).FullscreenRewardsPage,
}))

/** Every screen of the program. Large ones that few players open come with React's `lazy(() => import(…))`. */
export const routes: RouteObject[] = [
  {
    element: <SignedOutLayout />,
    children: [
      { path: '/auth', element: <AuthPage /> },
      { path: '/login', element: <DeviceLoginPage /> },
      { path: '/signup', element: <SignUpPage /> },
      { path: '/forgot-password', element: <ForgotPasswordPage /> },
    ],
  },
  {
    element: <SignedInLayout />,
    children: [
      {
        path: '/library',
        element: <LibraryLayout />,
        children: [
          {
            element: <ScreenErrorBoundary />,
            children: [
              { path: 'dashboard', element: <LibraryDashboardPage /> },
              { path: 'favorites', element: <FavoritesPage /> },
              { path: 'collections', element: <CollectionPage /> },
              { path: 'discover-collections', element: <DiscoverCollectionsPage /> },
              { path: 'recently-played', element: <RecentlyPlayedPage /> },
              { path: 'popular-games', element: <PopularGamesPage /> },
              { path: 'search', element: <LibrarySearchPage /> },
              { path: 'playjam', element: <PlayJamPage /> },
              { path: 'challenges', element: <ChallengesPage /> },
              { path: 'rewards', element: <RewardsPage /> },
              { path: 'users', element: <UserProfilePage /> },
              { path: 'music', element: <LibraryMusicPage /> },
              { path: 'quizes', element: <LibraryQuizIndexPage /> },
              { path: 'quizes/:quizId', element: <LibraryQuizSessionPage /> },
              { element: <SystemsLayout />, children: [{ path: 'systems/system', element: <SystemGamesPage /> }] },
            ],
          },
          {
            element: (
              <ScreenErrorBoundary subject="game">
                <GamesLayout />
              </ScreenErrorBoundary>
            ),
            children: [{ path: 'games/game', element: <DesktopGamePage /> }],
          },
        ],
      },
      { ...settingsRoute, children: [{ element: <ScreenErrorBoundary />, children: settingsRoute.children }] },
      bigPictureRoute,
      { path: '/webEmulator/play', element: <WebEmulatorPlayPage /> },
      { path: '/webEmulator/challenge', element: <ChallengeStagePage /> },
      {
        path: '/fullscreen',
        element: <FullscreenLayout />,
        children: [{ path: 'rewards', element: <FullscreenRewardsPage /> }],
      },
      { path: '/welcome', element: <WelcomePage /> },
      { path: '/users', element: <UserProfileRedirect /> },
    ],
  },
  { path: '*', element: <Navigate to="/library/dashboard" replace /> },
]
