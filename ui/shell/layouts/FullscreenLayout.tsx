import { Outlet } from 'react-router'
import { useFocusSteering } from '../../input/useFocusSteering'

/** For shows that have the whole window: there is no title bar. */
export function FullscreenLayout() {
  useFocusSteering()
  return (
    <div className="flex h-full w-full flex-col overflow-hidden bg-deep text-primary">
      <Outlet />
    </div>
  )
}
