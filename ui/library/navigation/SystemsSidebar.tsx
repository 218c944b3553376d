import type { ReactNode } from 'react'
import { PlainButton } from '../../kit/ComponentKit'
import { ErrorBoundary } from '../../kit/ErrorBoundary'
import { useLayout } from '../../state/preferences/LayoutProvider'
import { SystemsMenu } from './SystemsMenu'

// Where the window's zoom makes the page small, its type shrinks less than the page does. "RetroAchievements" must fit, also
// in the bolder type of the entry whose page is open.
const WIDTH = 'w-[max(9rem,140*var(--screen-px))]'

/** The left column of a layout: the library's menu, unless it is given another one. */
export function SystemsSidebar({ children = <SystemsMenu /> }: { children?: ReactNode }) {
  const { systemMenuMinimized } = useLayout()
  return (
    <aside
      className={`shrink-0 overflow-y-auto overflow-x-hidden border-elevated border-r transition-[width] duration-200 [scrollbar-width:none] ${systemMenuMinimized ? 'w-16' : WIDTH}`}
    >
      <ErrorBoundary
        fallback={({ reset }) => (
          <div role="alert" className="flex flex-col items-center gap-3 px-2 py-6 text-center text-xs">
            The menu could not be shown.
            <PlainButton size="small" onClick={reset}>
              Try again
            </PlainButton>
          </div>
        )}
      >
        {children}
      </ErrorBoundary>
    </aside>
  )
}
