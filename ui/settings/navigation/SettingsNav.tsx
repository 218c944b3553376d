import { useLocation } from 'react-router'
import { Tooltip } from '../../kit/Tooltip'
import { useHistoryNavigate } from '../../state/navigation/useHistoryNavigate'
import { useLayout } from '../../state/preferences/LayoutProvider'
import { SettingsNavSections, type SettingsPage } from '../SettingsNavSections'
import { isSettingsNavEntryActive } from './isSettingsNavEntryActive'

export function SettingsNav() {
  const { systemMenuMinimized: isMinimized } = useLayout()
  const { pathname } = useLocation()
  const { navigate } = useHistoryNavigate()
  // A path names the same page with and without its last slash.
  const path = pathname.replace(/\/?$/, '/')

  return (
    <nav aria-label="Settings sections" className={isMinimized ? 'py-3' : 'py-5'}>
      {SettingsNavSections.map(({ name, pages }) => (
        <section
          key={name}
          className={
            isMinimized
              ? 'not-first:mt-2 not-first:border-elevated not-first:border-t not-first:pt-2'
              : 'not-first:mt-6 px-2'
          }
        >
          {!isMinimized && (
            <h2 className="mb-1.5 px-2 font-bold text-hint text-micro uppercase tracking-[0.14em]">{name}</h2>
          )}
          {pages.map((page) => (
            <SettingsNavEntry
              key={page.link}
              page={page}
              isMinimized={isMinimized}
              isActive={isSettingsNavEntryActive(path, page.link)}
              onOpen={() => navigate(page.link)}
            />
          ))}
        </section>
      ))}
    </nav>
  )
}

interface SettingsNavEntryProps {
  page: SettingsPage
  isMinimized: boolean
  isActive: boolean
  onOpen: () => void
}

function SettingsNavEntry({ page, isMinimized, isActive, onOpen }: SettingsNavEntryProps) {
  const { title, icon: Icon } = page
  const tone = isActive ? 'font-semibold text-accent' : 'font-medium text-steel hover:text-bright'
  const entry = (
    <button
      type="button"
      aria-label={title}
      aria-current={isActive ? 'page' : undefined}
      className={`block rounded-md transition-colors ${tone} ${isMinimized ? 'p-2.5' : 'w-full truncate px-2 py-1.5 text-left text-compact'}`}
      onClick={onOpen}
    >
      {isMinimized ? <Icon size={18} strokeWidth={1.8} aria-hidden /> : title}
    </button>
  )
  if (!isMinimized) return entry
  return (
    <Tooltip label={title} placement="right" referenceClassName="flex justify-center">
      {entry}
    </Tooltip>
  )
}
