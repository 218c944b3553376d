import type { ReactNode, Ref } from 'react'

interface PageCanvasProps {
  /** Names the page for screen readers where it shows no title. */
  heading?: string
  children?: ReactNode
  className?: string
  /** Receives the panel that scrolls, for lists that watch its position. */
  forwardRef?: Ref<HTMLDivElement>
  /** The content runs up to the right edge. */
  bleedRight?: boolean
  /** Flat, for the settings pages; otherwise a card. */
  settingsCanvas?: boolean
  /** The content scrolls inside itself. Takes effect together with the two looks above. */
  containScrollInChildren?: boolean
  skipCanvasTopPadding?: boolean
  skipCanvasBottomPadding?: boolean
}

/** Holds a page's content, and scrolls it. */
export function PageCanvas({
  heading,
  children,
  className = '',
  forwardRef,
  bleedRight = false,
  settingsCanvas = false,
  containScrollInChildren = false,
  skipCanvasTopPadding = false,
  skipCanvasBottomPadding = false,
}: PageCanvasProps) {
  const isScrolling = !(containScrollInChildren && bleedRight && settingsCanvas)
  return (
    <div
      ref={forwardRef}
      data-look={settingsCanvas ? 'flat' : 'card'}
      data-bleed={bleedRight || undefined}
      data-scrolls={isScrolling}
      className={`kit-canvas ${className}`}
    >
      {heading && <h1 className="sr-only">{heading}</h1>}
      {bleedRight ? (
        <div
          className="kit-canvas-column"
          data-top-space={(settingsCanvas && !skipCanvasTopPadding) || undefined}
          data-bottom-space={(settingsCanvas && !skipCanvasBottomPadding) || undefined}
        >
          {children}
        </div>
      ) : (
        children
      )}
    </div>
  )
}
