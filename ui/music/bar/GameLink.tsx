import type { ReactNode } from 'react'
import type { Track } from '../../../common/records'
import { gamePageUrl } from '../../game/gamePageUrl'
import { useHistoryNavigate } from '../../state/navigation/useHistoryNavigate'

interface GameLinkProps {
  track: Track | null
  className?: string
  label?: string
  children: ReactNode
}

/** Leads to the game that a track comes from, if that has a page. */
export function GameLink({ track, className = '', label, children }: GameLinkProps) {
  const { navigate } = useHistoryNavigate()
  const href = track?.album?.game && gamePageUrl(track.album.game)
  if (!href) return <span className={className}>{children}</span>
  return (
    // biome-ignore lint/a11y/useSemanticElements: a real link would have the browser show its address.
    <button
      type="button"
      role="link"
      aria-label={label}
      className={`music-link ${className}`}
      onClick={() => navigate(href)}
    >
      {children}
    </button>
  )
}
