import type { ReactNode } from 'react'

/** One part of the gallery, with its name above it. */
export function Group({
  title,
  className = 'w-64',
  children,
}: {
  title: string
  className?: string
  children: ReactNode
}) {
  return (
    <section className={`flex flex-col gap-3 ${className}`}>
      <h3 className="font-semibold text-bright text-sm">{title}</h3>
      {children}
    </section>
  )
}
