import type { LucideIcon } from 'lucide-react'
import type { ReactNode } from 'react'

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
  return (
    <div
      role="status"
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
            onClick={onClick}
          >
            {label}
          </button>
        ))}
      </div>
    </div>
  )
}
