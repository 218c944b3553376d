/*
 * Draws the settings menu from SettingsNavSections, one sidebar section for each group and one
 * item for each page. The current path decides which item is active, and a click navigates to the
 * item's link.
 */
import { useLocation } from 'react-router'
import { SidebarSection, sidebarNavClass } from '../../library/navigation/SidebarSection'
import { SystemsSidebarItem } from '../../library/navigation/SystemsSidebarItem'
import { useHistoryNavigate } from '../../state/navigation/useHistoryNavigate'
import { useLayout } from '../../state/preferences/LayoutProvider'
import { SettingsNavSections } from '../SettingsNavSections'
import { isSettingsNavEntryActive } from './isSettingsNavEntryActive'

/**
 * When minimized, the sections lose their titles, and the items get the flag along with their
 * icon.
 */
export function SettingsNav() {
  const { systemMenuMinimized: isMinimized } = useLayout()
  // The path is brought to one form, '/settings/x' becoming '/settings/x/', so links have to end
  // with a slash to be found equal.
  const { pathname } = useLocation()
  const { navigate } = useHistoryNavigate()
  // Paths with and without a last slash are the same page.
  const path = pathname.replace(/\/?$/, '/')

  return (
    <nav aria-label="Settings sections" className={sidebarNavClass(isMinimized)}>
      {SettingsNavSections.map(({ name, pages }) => (
        <SidebarSection key={name} title={isMinimized ? undefined : name}>
          {pages.map(({ link, title, icon }) => (
            <SystemsSidebarItem
              key={link}
              label={title}
              minimizedIcon={icon}
              isMinimized={isMinimized}
              isActive={isSettingsNavEntryActive(path, link)}
              onClick={() => navigate(link)}
            />
          ))}
        </SidebarSection>
      ))}
    </nav>
  )
}
