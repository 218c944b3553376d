import { Suspense } from 'react'
import { type RouteObject, useLocation, useRoutes } from 'react-router'
import { ErrorBoundary } from '../../kit/ErrorBoundary'
import { PathDialogsContext } from '../../kit/fields/pathDialogs'
import { AuthenticationProvider } from '../../state/account/AuthenticationProvider'
import { AppApiStatusProvider } from '../../state/connection/AppApiStatusProvider'
import { JobQueueProvider } from '../../state/jobs/JobQueueProvider'
import { AppSettingsProvider } from '../../state/preferences/AppSettingsProvider'
import { LayoutProvider } from '../../state/preferences/LayoutProvider'
import { ThemeSettingsProvider } from '../../state/theme/ThemeSettingsProvider'
import { TitleBar } from '../titleBar/TitleBar'
import { BigPictureEnd } from './BigPictureEnd'
import { ErrorPage } from './ErrorPage'
import { InputProvider } from './InputProvider'
import { pathDialogs } from './pathDialogs'
import { RootFrame } from './RootFrame'
import { UserFileDataFlushOnClose } from './UserFileDataFlushOnClose'

/** What lives as long as the window's page, around every screen. */
export function RootLayout({ routes }: { routes: RouteObject[] }) {
  const { pathname } = useLocation()
  const screen = useRoutes(routes)
  return (
    <AuthenticationProvider>
      <AppSettingsProvider>
        <LayoutProvider>
          <ThemeSettingsProvider>
            <AppApiStatusProvider>
              <JobQueueProvider>
                <InputProvider>
                  <PathDialogsContext value={pathDialogs}>
                    <UserFileDataFlushOnClose />
                    <BigPictureEnd />
                    <div className="flex h-screen flex-col">
                      <TitleBar />
                      <RootFrame>
                        <ErrorBoundary resetKey={pathname} fallback={ErrorPage}>
                          <Suspense>{screen}</Suspense>
                        </ErrorBoundary>
                      </RootFrame>
                    </div>
                  </PathDialogsContext>
                </InputProvider>
              </JobQueueProvider>
            </AppApiStatusProvider>
          </ThemeSettingsProvider>
        </LayoutProvider>
      </AppSettingsProvider>
    </AuthenticationProvider>
  )
}
