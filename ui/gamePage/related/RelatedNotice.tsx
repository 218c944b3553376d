import { TriangleAlert } from 'lucide-react'
import type { ReactNode } from 'react'
import { ActionButton } from '../../kit/ComponentKit'

interface RelatedNoticeProps {
  icon: ReactNode
  title: string
  text: string | undefined
  note?: ReactNode
  action?: ReactNode
}

/** In the place of the row of related games. */
export const RelatedNotice = ({ icon, title, text, note, action }: RelatedNoticeProps) => (
  <section className="related-panel">
    <span className="related-panel-icon">{icon}</span>
    <div className="min-w-0 flex-1">
      <h2 className="font-semibold text-base text-bright">{title}</h2>
      <p className="text-sm">{text}</p>
      {note && <p className="mt-1 text-accent text-xs">{note}</p>}
    </div>
    {action}
  </section>
)

export const RelatedFailure = ({ text, onRetry }: { text: string; onRetry: () => void }) => (
  <RelatedNotice
    icon={<TriangleAlert size={24} aria-hidden />}
    title="The related games could not be loaded."
    text={text}
    action={<ActionButton onClick={onRetry}>Try again</ActionButton>}
  />
)
