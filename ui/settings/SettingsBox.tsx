import type { ReactNode } from 'react'

interface SettingsBoxProps {
  title: string
  text: ReactNode
  /** Shown beside the title. */
  status?: ReactNode
  className?: string
  children: ReactNode
}

/** A framed group of settings, with a title and an explanation above them. */
export function SettingsBox({ title, text, status, className = '', children }: SettingsBoxProps) {
  return (
    <section className={`kit-card flex flex-col p-5 ${className}`}>
      <div className="flex items-center justify-between gap-3">
        <h2 className="font-semibold text-bright text-sm">{title}</h2>
        {status}
      </div>
      <p className="mt-1 text-compact text-steel">{text}</p>
      {children}
    </section>
  )
}
