import type { LucideIcon } from 'lucide-react'
import { createContext, type ReactNode, useContext, useState } from 'react'

const DOUBLE_CLICK_MS = 500
/** Whoever goes on pressing needs that long to see that another notice has come. */
const REPLACING_MS = 1000

/** When the player last pressed a button of any notice, in `performance.now()`. The next notice may take that one's place. */
export const NoticePressContext = createContext({ lastAt: Number.NEGATIVE_INFINITY })

interface NoticeToastProps {
  /** False while it fades out. */
  isVisible: boolean
  icon: LucideIcon
  title: string
  children: ReactNode
  /** The last one is the main action. */
  actions: { label: string; onClick: () => void }[]
}

/** What a toast shows that asks the player for a decision. */
export function NoticeToast({ isVisible, icon: Icon, title, children, actions }: NoticeToastProps) {
  const press = useContext(NoticePressContext)
  const [openedAt] = useState(() => performance.now())
  const [isReplacing] = useState(() => openedAt - press.lastAt < REPLACING_MS)
  const onPress = (onClick: () => void) => {
    const isDoubleClick = performance.now() - press.lastAt < DOUBLE_CLICK_MS
    const isSeen = !isReplacing || performance.now() - openedAt > REPLACING_MS
    const isMeant = isVisible && isSeen && !isDoubleClick
    press.lastAt = performance.now()
    if (isMeant) onClick()
  }
  return (
    <div
      role="status"
      data-replacing={isReplacing || undefined}
      className={`kit-notice w-[380px] rounded-xl border border-line bg-base p-4 shadow-floating transition duration-200 ${
        isVisible ? 'opacity-100 starting:translate-y-3 starting:opacity-0' : 'translate-y-3 opacity-0'
      }`}
    >
      <div className="flex gap-3">
        <span className="flex size-9 shrink-0 items-center justify-center rounded-lg bg-accent/15 text-accent">
          <Icon size={18} aria-hidden />
        </span>
        <div className="min-w-0 wrap-anywhere">
          <p className="font-semibold text-bright">{title}</p>
          <p className="mt-1 text-compact">{children}</p>
        </div>
      </div>
      <div className="mt-4 flex justify-end gap-2 font-medium text-compact">
        {actions.map(({ label, onClick }, at) => (
          <button
            key={label}
            type="button"
            className={`rounded-lg px-3 py-1.5 ${
              at === actions.length - 1 && at > 0
                ? 'bg-accent text-on-accent hover:brightness-110'
                : 'hover:bg-elevated hover:text-bright'
            }`}
            onClick={() => onPress(onClick)}
          >
            {label}
          </button>
        ))}
      </div>
    </div>
  )
}
