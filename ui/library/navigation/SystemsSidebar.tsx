import type { ReactNode } from 'react'
import { useLayout } from '../../state/preferences/LayoutProvider'
import { SystemsMenu } from './SystemsMenu'

/** The left column of a layout: the library's menu, unless it is given another one. */
export function SystemsSidebar({ children = <SystemsMenu /> }: { children?: ReactNode }) {
  const { systemMenuMinimized } = useLayout()
  return (
    <aside
      className={`shrink-0 overflow-y-auto overflow-x-hidden border-elevated border-r transition-[width] duration-200 [scrollbar-width:none] ${systemMenuMinimized ? 'w-16' : 'w-36'}`}
    >
      {children}
    </aside>
  )
}
