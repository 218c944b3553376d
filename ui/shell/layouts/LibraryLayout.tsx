import { Outlet } from 'react-router'
import { GameDialogs } from '../../gamePage/edit/GameDialogs'
import { useFocusSteering } from '../../input/useFocusSteering'
import { LibraryNavigationProvider } from '../../library/navigation/LibraryNavigationProvider'
import { SystemsSidebar } from '../../library/navigation/SystemsSidebar'
import { QueueSidebar } from '../../music/bar/QueueSidebar'
import { AudioDiscovery } from '../../music/radio/AudioDiscovery'
import { useFocusReturn } from '../../state/navigation/screenPlaces'
import { useBackGo } from '../../state/navigation/useBackGo'

/** Around every screen of the library. */
export function LibraryLayout() {
  useFocusSteering(useBackGo())
  useFocusReturn()
  return (
    <LibraryNavigationProvider>
      <div className="relative flex h-full min-h-0 overflow-clip">
        <SystemsSidebar />
        <div className="relative min-w-0 flex-1">
          <main className="h-full bg-deep">
            <Outlet />
          </main>
          <AudioDiscovery />
        </div>
        <QueueSidebar />
      </div>
      <GameDialogs />
    </LibraryNavigationProvider>
  )
}
