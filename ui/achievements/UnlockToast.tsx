import './achievements.css'
import { Trophy } from 'lucide-react'
import type { CSSProperties, ReactNode } from 'react'
import toast, { type Toast } from 'react-hot-toast'
import { FallbackPicture } from '../kit/covers/FallbackPicture'
import { accountStoreRegister } from '../state/account/accountStores'

export interface UnlockToastProps {
  t: Pick<Toast, 'id' | 'visible'>
  /** A trophy stands in for a missing picture. */
  image: string | null | undefined
  /** Over the picture's corner. */
  mark?: ReactNode
  /** Around the picture. */
  ringColor?: string
  banner: string
  /** What the achievement gives. */
  worth?: string
  /** Between the banner and the title. */
  labels?: ReactNode
  title: string
  description?: string
}

/** The card at the top right that tells of an achievement. A press puts it away. */
export function UnlockToast({
  t,
  image,
  mark,
  ringColor,
  banner,
  worth,
  labels,
  title,
  description,
}: UnlockToastProps) {
  return (
    <button
      type="button"
      className="unlock-toast"
      data-leaving={!t.visible || undefined}
      style={{ '--ring': ringColor } as CSSProperties}
      // A press on the card leaves the focus, and so the keys, with a running game.
      onMouseDown={(event) => event.preventDefault()}
      onClick={() => toast.dismiss(t.id)}
    >
      <span className="unlock-toast-picture">
        <FallbackPicture url={image}>
          <Trophy size={26} strokeWidth={1.5} aria-hidden />
        </FallbackPicture>
        {mark}
      </span>
      <span className="min-w-0 flex-1">
        <span className="unlock-toast-banner">
          {banner}
          {worth && <span className="unlock-toast-worth">{worth}</span>}
        </span>
        {labels && <span className="unlock-toast-labels">{labels}</span>}
        <span className="unlock-toast-title">{title}</span>
        {description && <span className="line-clamp-2">{description}</span>}
      </span>
    </button>
  )
}

const DURATION_MS = 6000

/** Those of the signed-in player. The next one must not read what this one has achieved. */
const shownIds = new Set<string>()
accountStoreRegister(() => {
  for (const id of shownIds) toast.remove(id)
  shownIds.clear()
})

/** Shows an unlock's card. One with the same `id` is replaced. Returns the toast's identifier. */
export const unlockToastShow = (
  card: (t: Toast) => ReactNode,
  { durationMs = DURATION_MS, id }: { durationMs?: number; id?: string },
): string => {
  const toastId = toast.custom((t) => <>{card(t)}</>, {
    id,
    duration: durationMs,
    position: 'top-right',
    // Long enough for the card to leave.
    removeDelay: 300,
  })
  shownIds.add(toastId)
  return toastId
}
