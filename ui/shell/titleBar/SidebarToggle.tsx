/*
 * Draws the button that folds the side menu in and out. The state lives in the layout provider, so
 * icon and label follow it from there.
 */
import { PanelLeftClose, PanelLeftOpen } from 'lucide-react'
import { useLocation } from 'react-router'
import { useLayout } from '../../state/preferences/LayoutProvider'
import { TitleBarButton } from './TitleBarButton'

// The layouts whose side menu can be minimised.
const PAGES_WITH_SIDEBAR = ['/library', '/settings']

export function SidebarToggle() {
  const { systemMenuMinimized: isMinimized, setSystemMenuMinimized } = useLayout()
  const { pathname } = useLocation()
  // Compares by prefix, so /library/search gets the button as well.
  if (!PAGES_WITH_SIDEBAR.some((page) => pathname.startsWith(page))) return null
  return (
    <TitleBarButton
      icon={isMinimized ? PanelLeftOpen : PanelLeftClose}
      label={isMinimized ? 'Expand sidebar' : 'Collapse sidebar'}
      onClick={() => setSystemMenuMinimized(!isMinimized)}
    />
  )
}
