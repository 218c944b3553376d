/*
 * Builds the routes under /settings from the sections of the navigation, so a page added there
 * gets its route without a change here. The bare path leads to the first of those pages. The
 * routes written out by hand add redirects and pages that are reached by a path of their own.
 */
import { Navigate, type RouteObject } from 'react-router'
import { RaImportBrowser } from '../achievements/import/RaImportBrowser'
import { CorePage } from '../emulators/cores/CorePage'
import { EmulatorPage } from '../emulators/page/EmulatorPage'
import { AutoImportProcessingPage } from '../folders/import/AutoImportPages'
import { SettingsLayout } from './SettingsLayout'
import { SettingsNavSections } from './SettingsNavSections'

/**
 * The order counts, because the first page is where /settings leads. With an empty list, reading
 * its link would throw while this module loads.
 */
const pages = SettingsNavSections.flatMap((section) => section.pages)

export const settingsRoute = {
  path: '/settings',
  element: <SettingsLayout />,
  children: [
    { index: true, element: <Navigate to={pages[0]!.link} replace /> },
    ...pages.map(({ link, page }) => ({ path: link, element: page })),
    // Where older links lead.
    { path: '/settings/userFileSaves', element: <Navigate to="/settings/cloud-saves?tab=save-files" replace /> },
    { path: '/settings/userFileStates', element: <Navigate to="/settings/cloud-saves" replace /> },
    { path: '/settings/browser', element: <RaImportBrowser /> },
    { path: '/settings/emulators/emulator', element: <EmulatorPage /> },
    { path: '/settings/emulators/core', element: <CorePage /> },
    { path: '/settings/folders/auto-import/processing', element: <AutoImportProcessingPage /> },
  ],
} satisfies RouteObject
