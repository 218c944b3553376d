import { Outlet } from 'react-router'
import { FolderBrowserModal } from '../folders/folderBrowser/FolderBrowserModal'
import { useFocusSteering } from '../input/useFocusSteering'
import { useFocusReturn } from '../state/navigation/screenPlaces'
import { useBackGo } from '../state/navigation/useBackGo'
import { useLayout } from '../state/preferences/LayoutProvider'
import { SettingsNav } from './navigation/SettingsNav'

/** Around every settings page. The page decides what of it scrolls. */
export function SettingsLayout() {
  const { systemMenuMinimized } = useLayout()
  useFocusSteering(useBackGo())
  useFocusReturn()
  return (
    <div className="flex h-full min-h-0 overflow-hidden">
      <aside
        className={`shrink-0 overflow-y-auto border-elevated border-r transition-[width] duration-200 [scrollbar-width:none] ${systemMenuMinimized ? 'w-16' : 'w-36'}`}
      >
        <SettingsNav />
      </aside>
      <main className="min-w-0 flex-1 bg-deep pl-4">
        <Outlet />
      </main>
      <FolderBrowserModal />
    </div>
  )
}
