import type { ReactNode } from 'react'

/** Rows of a sidebar that belong together, under their title where there is room for it. */
export const SidebarSection = ({ title, children }: { title?: string; children: ReactNode }) => (
  <section className="space-y-0.5">
    {title && <h2 className="mb-1.5 px-2 font-bold text-hint text-micro uppercase tracking-[0.14em]">{title}</h2>}
    {children}
  </section>
)

/** The classes of the element around the sections. */
export const sidebarNavClass = (isMinimized: boolean) => (isMinimized ? 'space-y-3 px-0.5 py-3' : 'space-y-5 px-1 py-5')
