import { Music, X } from 'lucide-react'
import type { ReactNode } from 'react'
import { IconButton } from '../../kit/buttons/IconButton'

interface AlbumPanelProps {
  title: string
  subTitle?: string
  onClose?: () => void
  children: ReactNode
}

/** The soundtrack side of the game's card, where it has no albums to step through. */
export const AlbumPanel = ({ title, subTitle, onClose, children }: AlbumPanelProps) => (
  <section className="album-panel">
    <header className="album-panel-header">
      <Music size={20} className="ml-2 text-accent" aria-hidden />
      <div className="min-w-0 flex-1 pl-1">
        <h2 className="font-semibold text-bright text-sm">{title}</h2>
        {subTitle && <p className="truncate text-xs">{subTitle}</p>}
      </div>
      {onClose && (
        <IconButton label="Close" onClick={onClose}>
          <X aria-hidden />
        </IconButton>
      )}
    </header>
    {children}
  </section>
)
