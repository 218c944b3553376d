import { Outlet } from 'react-router'
import { FolderBrowserModal } from '../folders/folderBrowser/FolderBrowserModal'
import { useFocusSteering } from '../input/useFocusSteering'
import { SystemsSidebar } from '../library/navigation/SystemsSidebar'
import { useFocusReturn } from '../state/navigation/screenPlaces'
import { useBackGo } from '../state/navigation/useBackGo'
import { SettingsNav } from './navigation/SettingsNav'

/** The layout around every settings page. Each page decides which part of it scrolls. */
export function SettingsLayout() {
  useFocusSteering(useBackGo())
  useFocusReturn()
  return (
    <div className="flex h-full min-h-0 overflow-hidden">
      <SystemsSidebar>
        <SettingsNav />
      </SystemsSidebar>
      <main className="min-w-0 flex-1 bg-deep pl-4">
        <Outlet />
      </main>
      <FolderBrowserModal />
    </div>
  )
}
