import { Navigate, type RouteObject } from 'react-router'
import { CollectionPage } from './library/collections/CollectionPage'
import { DiscoverCollectionsPage } from './library/collections/DiscoverCollectionsPage'
import { FavoritesPage } from './library/favorites/FavoritesPage'
import { RecentlyPlayedPage } from './library/recentlyPlayed/RecentlyPlayedPage'
import { SystemGamesPage } from './library/system/SystemGamesPage'
import { SystemsLayout } from './library/system/SystemsLayout'
import { LibraryWelcomePage } from './library/welcome/LibraryWelcomePage'
import { settingsRoute } from './settings/settingsRoute'
import { LibraryLayout } from './shell/layouts/LibraryLayout'
import { SignedInLayout } from './shell/layouts/SignedInLayout'
import { AuthPage } from './shell/signIn/AuthPage'
import { DeviceLoginPage } from './shell/signIn/DeviceLoginPage'
import { ForgotPasswordPage } from './shell/signIn/ForgotPasswordPage'
import { SignedOutLayout } from './shell/signIn/SignedOutLayout'
import { SignUpPage } from './shell/signIn/SignUpPage'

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
          { path: 'dashboard', element: <LibraryWelcomePage /> },
          { path: 'favorites', element: <FavoritesPage /> },
          { path: 'collections', element: <CollectionPage /> },
          { path: 'discover-collections', element: <DiscoverCollectionsPage /> },
          { path: 'recently-played', element: <RecentlyPlayedPage /> },
          { element: <SystemsLayout />, children: [{ path: 'systems/system', element: <SystemGamesPage /> }] },
        ],
      },
      settingsRoute,
    ],
  },
  { path: '*', element: <Navigate to="/library/dashboard" replace /> },
]
