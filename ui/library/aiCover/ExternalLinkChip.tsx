/*
 * Draws a small link with an icon and hands its address to the main process when it is pressed.
 */
import type { ReactNode } from 'react'

interface ExternalLinkChipProps {
  href: string
  icon: ReactNode
  children: ReactNode
}

/** A link that opens in the player's own browser. */
export const ExternalLinkChip = ({ href, icon, children }: ExternalLinkChipProps) => (
  <a
    href={href}
    className="inline-flex items-center gap-1.5 rounded-chip border border-control px-2 py-0.5 align-middle font-medium text-bright text-xs hover:border-accent hover:text-accent"
    onClick={(event) => {
      // Without this the app's own window would follow `href` and leave the interface.
      event.preventDefault()
      ipc.externalLinkOpen(href).catch((error) => console.error('[ExternalLinkChip] The page did not open:', error))
    }}
  >
    {icon}
    {children}
  </a>
)
