import { Spinner } from '../kit/Spinner'

/** Covers the whole window, title bar included, until there is something to show. */
export function LoadingOverlay({ active = true }: { active?: boolean }) {
  return (
    <div
      aria-hidden={!active}
      className={`fixed inset-0 z-[110] flex items-center justify-center bg-deep transition-opacity duration-150 ${
        active ? '' : 'pointer-events-none opacity-0'
      }`}
    >
      <Spinner size={52} className="text-accent" />
    </div>
  )
}
