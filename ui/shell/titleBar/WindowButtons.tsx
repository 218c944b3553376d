/*
 * Draws the buttons that minimize, maximize and close a window without a system frame, and nothing
 * where the system gives one. Clicks go out through ipc.windowControls. The one state kept here,
 * whether the window is maximized, is fed by the query at the start, the change event and the
 * answer to the maximize call.
 */
import { Copy, type LucideIcon, Minus, Square, X } from 'lucide-react'
import { useEffect, useState } from 'react'

/** Above everything else in the window, dialogs and loading screens included: the player can always leave. */
export const WindowButtons = () => (ipc.hasSystemFrame ? null : <ButtonsOfOwn />)

function ButtonsOfOwn() {
  const [isMaximized, setIsMaximized] = useState(false)

  useEffect(() => {
    // Marks the answer of the start query as outdated. If the event reports true while the query
    // is still under way, a late false from the query is dropped.
    let hasNewerState = false
    const unsubscribe = ipc.windowControls.onWindowMaximized((isNowMaximized) => {
      hasNewerState = true
      setIsMaximized(isNowMaximized)
    })
    ipc.windowControls.isWindowMaximized().then(
      (isMaximizedAtStart) => {
        if (!hasNewerState) setIsMaximized(isMaximizedAtStart)
      },
      (error) => console.error("[WindowButtons] The window's state could not be read:", error),
    )
    return () => {
      // An answer that arrives after unmounting then sets no state either.
      hasNewerState = true
      unsubscribe()
    }
  }, [])

  // Serves Maximize and Restore alike. The state is taken from the answer and not guessed from the
  // click, so a failed call leaves icon and label as they were.
  const maximizeToggle = () => {
    ipc.windowControls
      .maximize()
      .then(setIsMaximized, (error) => console.error('[WindowButtons] The window could not be maximized:', error))
  }

  return (
    <div className="relative z-[10000] flex h-full shrink-0 text-primary">
      <WindowButton icon={Minus} label="Minimize" onClick={() => ipc.windowControls.minimize()} />
      <WindowButton
        icon={isMaximized ? Copy : Square}
        iconClassName={isMaximized ? '-scale-x-100' : ''}
        iconSize={isMaximized ? 15 : 14}
        label={isMaximized ? 'Restore' : 'Maximize'}
        onClick={maximizeToggle}
      />
      <WindowButton
        icon={X}
        label="Close"
        className="hover:bg-[#dc2626] active:bg-[#b91c1c]"
        onClick={() => ipc.windowControls.close()}
      />
    </div>
  )
}

interface WindowButtonProps {
  icon: LucideIcon
  iconSize?: number
  iconClassName?: string
  label: string
  /**
   * Replaces the default hover and active colours instead of adding to them, which lets Close have
   * its own.
   */
  className?: string
  onClick: () => void
}

function WindowButton({
  icon: Icon,
  iconSize = 18,
  iconClassName = '',
  label,
  className = 'hover:bg-elevated active:bg-muted',
  onClick,
}: WindowButtonProps) {
  return (
    <button
      type="button"
      tabIndex={-1}
      aria-label={label}
      className={`-outline-offset-2 flex h-full w-12 items-center justify-center transition-colors hover:text-bright ${className}`}
      onClick={onClick}
    >
      <Icon size={iconSize} strokeWidth={1.75} aria-hidden className={iconClassName} />
    </button>
  )
}
