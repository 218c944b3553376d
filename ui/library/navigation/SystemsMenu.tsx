/*
 * Builds the library's menu from three parts: links to places, the pinned systems, and the
 * remaining systems behind a button that unfolds them. The available systems and the loaded menu
 * settings decide the split, and the layout decides between the wide and the narrow form. Every
 * part ends in the same kind of row. One context menu is mounted here for all rows, whose buttons
 * reach it through a window event.
 */
import { ChevronDown, ChevronRight } from 'lucide-react'
import { useEffect, useState } from 'react'
import { useLocation } from 'react-router'
import type { System } from '../../../common/records'
import { useSystemFiltersStore } from '../../state/games/SystemFiltersStore'
import { useLoaded } from '../../state/loader/useLoaded'
import { useHistoryNavigate } from '../../state/navigation/useHistoryNavigate'
import { useLayout } from '../../state/preferences/LayoutProvider'
import { useAvailableSystems } from '../../state/systems/SystemsStore'
import {
  formatSystemGroupLabel,
  groupSystemsByMaker,
  orderSystemGroups,
  systemMenuLabel,
  systemsMenuSplit,
} from '../../state/systems/systemsMenu'
import { menuSettingsLoader } from '../../state/systems/systemsMenuSettings'
import { discoverLinks, discoverLinksNarrow } from './discoverLinks'
import { SidebarSection, sidebarNavClass } from './SidebarSection'
import { SystemContextMenu } from './SystemContextMenu'
import { SystemsSidebarItem } from './SystemsSidebarItem'

/** The places of the library, and the systems that the player can play. */
export function SystemsMenu() {
  const { systemMenuMinimized: isMinimized } = useLayout()
  const systems = useAvailableSystems()
  // Until the settings are there, an empty object stands in, so the menu starts as a plain list
  // without groups.
  const { value: settings = {} } = useLoaded(menuSettingsLoader)
  const { pinned, others } = systemsMenuSplit(systems, settings)
  // Only the pinned systems are grouped; the others keep a section of their own whatever the
  // settings say.
  const groups = groupSystemsByMaker(pinned)

  // Loads the stored filters of all systems ahead, so that a system's page need not wait for them.
  useEffect(() => {
    // Nothing waits for these calls, and they run again for every system when the list changes.
    // `void` marks the promise as deliberately not awaited.
    for (const { code } of systems) void useSystemFiltersStore.getState().initSystemFilters(code)
  }, [systems])

  // Groups need their titles, for which the narrow form has no room, so it always gets the plain
  // list. In the grouped form, `groups.get(key)!` relies on `orderSystemGroups` giving back only
  // keys that it was given.
  return (
    <nav aria-label="Library" className={sidebarNavClass(isMinimized)}>
      <DiscoverSection isMinimized={isMinimized} />
      {settings.groupByCategory && !isMinimized ? (
        orderSystemGroups([...groups.keys()], settings.groupsOrder).map((key) => (
          <SidebarSection key={key} title={formatSystemGroupLabel(key)}>
            <SystemRows systems={groups.get(key)!} isMinimized={false} />
          </SidebarSection>
        ))
      ) : (
        <SidebarSection>
          <SystemRows systems={pinned} isMinimized={isMinimized} />
        </SidebarSection>
      )}
      {others.length > 0 && <OtherSystems systems={others} isMinimized={isMinimized} />}
      <SystemContextMenu />
    </nav>
  )
}

/**
 * The rows get their own `onClick` and `isActive`, since they belong to no system and the row
 * could not work out either by itself.
 */
function DiscoverSection({ isMinimized }: { isMinimized: boolean }) {
  const { pathname } = useLocation()
  const { navigate } = useHistoryNavigate()
  // The narrow list has an order of its own, so it is a separate list and not the wide one with
  // shorter labels.
  const links = isMinimized ? discoverLinksNarrow : discoverLinks
  // A link is marked by the beginning of the path: `/library/favorites/` is kept as
  // `/library/favorites`, which matches with and without the final slash. A link with no paths is
  // never marked, as `some` on an empty list is false.
  return (
    <SidebarSection title={isMinimized ? undefined : 'Discover'}>
      {links.map(({ label, href, icon, paths }) => (
        <SystemsSidebarItem
          key={href}
          label={label}
          minimizedIcon={icon}
          isMinimized={isMinimized}
          isActive={paths.some((path) => pathname.startsWith(path))}
          showAccentBar
          onClick={() => navigate(href)}
        />
      ))}
    </SidebarSection>
  )
}

/**
 * Passes neither `onClick` nor `isActive`, so each row opens its own system and is marked by the
 * active system code. The rows come without an element around them, so the spacing of the section
 * applies to them directly.
 */
function SystemRows({ systems, isMinimized }: { systems: readonly System[]; isMinimized: boolean }) {
  return systems.map((system) => (
    <SystemsSidebarItem key={system.code} system={system} label={systemMenuLabel(system)} isMinimized={isMinimized} />
  ))
}

/**
 * Closed at first, and its rows are mounted only while it is open. The state is the component's
 * own, so it is lost when the last of the other systems goes and the section is unmounted. The
 * `aria-label` names the button in the narrow form too, where its text is just dots.
 */
function OtherSystems({ systems, isMinimized }: { systems: readonly System[]; isMinimized: boolean }) {
  const [isOpen, setIsOpen] = useState(false)
  const Chevron = isOpen ? ChevronDown : ChevronRight
  return (
    <section className="space-y-0.5">
      <button
        type="button"
        aria-label="Other"
        aria-expanded={isOpen}
        className={`flex w-full items-center rounded-md py-1.5 font-medium text-compact text-steel transition-colors hover:text-bright focus-visible:outline-offset-[-2px] ${isMinimized ? 'justify-center' : 'justify-between px-2'}`}
        onClick={() => setIsOpen(!isOpen)}
      >
        {isMinimized ? '...' : 'Other'}
        {!isMinimized && <Chevron size={14} aria-hidden />}
      </button>
      {isOpen && <SystemRows systems={systems} isMinimized={isMinimized} />}
    </section>
  )
}
