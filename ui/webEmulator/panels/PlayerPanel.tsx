import { type ReactNode, useId, useLayoutEffect, useRef } from 'react'
import { useTopLayer } from '../../input/useTopLayer'
import { focusLossPrevent } from './focusLossPrevent'
import { itemFocus } from './panelItems'

interface PlayerPanelProps {
  /** A small heading above the title. */
  eyebrow?: string
  title: string
  text?: ReactNode
  /** The button hints at the foot of the panel. */
  hints: ReactNode
  onClose(): void
  size?: 'narrow' | 'medium' | 'wide'
  children?: ReactNode
}

/** The frame of every panel over the paused game. The focus starts on the item marked `data-start`. */
export function PlayerPanel({
  eyebrow = 'Game options',
  title,
  text,
  hints,
  onClose,
  size = 'narrow',
  children,
}: PlayerPanelProps) {
  const ref = useRef<HTMLDivElement>(null)
  const titleId = useId()
  useTopLayer([ref], true, onClose, 'dialog')
  useLayoutEffect(() => {
    const itemGet = (selector: string) => ref.current?.querySelector<HTMLElement>(selector)
    itemFocus(itemGet('[data-start]') ?? itemGet('[data-item]') ?? ref.current)
  }, [])
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: keys close the panel as the top layer.
    // biome-ignore lint/a11y/useKeyWithClickEvents: keys close the panel as the top layer.
    <div className="player-backdrop" onClick={({ target, currentTarget }) => target === currentTarget && onClose()}>
      <div
        ref={ref}
        role="dialog"
        aria-modal
        aria-labelledby={titleId}
        tabIndex={-1}
        className="player-panel"
        data-size={size}
        onMouseDown={focusLossPrevent}
      >
        <header className="player-panel-head">
          <p className="player-eyebrow">{eyebrow}</p>
          <h2 id={titleId} className="player-title">
            {title}
          </h2>
          {text && <p className="player-text">{text}</p>}
        </header>
        {children}
        <footer className="player-panel-hints">{hints}</footer>
      </div>
    </div>
  )
}
