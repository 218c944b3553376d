import { Outlet } from 'react-router'
import { useFocusSteering } from '../../input/useFocusSteering'
import { useBackGo } from '../../state/navigation/useBackGo'

/** Around every screen of the library. */
export function LibraryLayout() {
  useFocusSteering(useBackGo())
  return (
    <div className="flex h-full flex-col">
      <div className="flex min-h-0 flex-1 overflow-hidden">
        <main className="flex min-w-0 flex-1 flex-col bg-deep">
          <div className="min-h-0 flex-1">
            <Outlet />
          </div>
        </main>
      </div>
    </div>
  )
}
