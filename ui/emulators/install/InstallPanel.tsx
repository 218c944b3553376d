/*
 * Shared layout for the tabs that install, register or remove an emulator: a panel with a text and
 * room for buttons, a list of facts to put inside it, and a plain notice for the cases without
 * such actions.
 */
import type { ReactNode } from 'react'

interface InstallPanelProps {
  /**
   * Without a title the text takes over the larger, brighter look of the heading.
   */
  title?: string
  text: ReactNode
  detail?: ReactNode
  children?: ReactNode
}

/** The frame of the install, register and uninstall tabs. */
export const InstallPanel = ({ title, text, detail, children }: InstallPanelProps) => (
  <section className="kit-card flex max-w-3xl flex-col items-start gap-5 p-6">
    <div className="min-w-0 max-w-full">
      {title && <h2 className="mb-1.5 font-semibold text-base text-bright">{title}</h2>}
      <p className={title ? '' : 'text-base text-bright'}>{text}</p>
      {detail && <p className="mt-1.5 break-all text-compact text-steel">{detail}</p>}
    </div>
    {children}
  </section>
)

/** Facts that are `false` are left out. */
export const InstallFacts = ({ title, facts }: { title: string; facts: (string | false)[] }) => (
  <div className="w-full border-line border-t pt-5">
    <h2 className="font-semibold text-bright text-compact">{title}</h2>
    <ul className="mt-2 list-disc space-y-1 pl-4 text-compact marker:text-hint">
      {facts.map((fact) => fact && <li key={fact}>{fact}</li>)}
    </ul>
  </div>
)

/**
 * The keys of this object are the allowed reasons of InstallNotice, so a new entry here extends
 * that prop by itself.
 */
const NOTICES = {
  notAvailable: {
    title: 'Not Available',
    text: 'This emulator is not available for automatic installation. Please download and install it manually from the official website.',
  },
  noDownload: {
    title: 'No Download Available',
    text: 'This emulator is not available for automatic download BUT you can still select an existing installation to register it.',
  },
}

export const InstallNotice = ({ reason }: { reason: keyof typeof NOTICES }) => (
  <section className="kit-card max-w-3xl p-6">
    <h2 className="font-semibold text-base text-bright">{NOTICES[reason].title}</h2>
    <p className="mt-1.5">{NOTICES[reason].text}</p>
  </section>
)
