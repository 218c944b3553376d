import { Spinner } from '../../kit/Spinner'

/** `index.html` shows the same spinner before any script runs. Both turn in step, so that the change is not seen. */
function turnInStep(element: HTMLElement | null) {
  // Simulated pages know no animations.
  for (const animation of element?.getAnimations?.({ subtree: true }) ?? []) animation.startTime = 0
}

// An animation that runs on while it is invisible makes the browser draw every frame.
const OVER = 'pointer-events-none opacity-0 [&_svg]:[animation-play-state:paused]'

/** Covers all of the window but its buttons until there is something to show, and moves the window like a title bar. */
export function LoadingOverlay({ active = true }: { active?: boolean }) {
  return (
    <div
      ref={turnInStep}
      aria-hidden={!active}
      className={`fixed inset-0 z-[110] flex items-center justify-center bg-deep transition-opacity duration-150 ${
        active ? '[app-region:drag]' : OVER
      }`}
    >
      <Spinner size={52} className="text-accent" />
    </div>
  )
}
