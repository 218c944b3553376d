/*
 * Supplies the frames that the parts of a profile share: a titled card, a centred note for empty
 * content, a strip of figures and a list of rows with pictures. All of them only lay out the props
 * they are given and keep no state. The stylesheet imported here holds the classes they use.
 */
import './profile.css'
import { Trophy } from 'lucide-react'
import type { ReactNode } from 'react'
import { FallbackPicture } from '../../kit/covers/FallbackPicture'

interface ProfileSectionProps {
  /**
   * Serves as the visible heading and as the accessible name of the section.
   */
  title: string
  /** A control in the header. */
  action?: ReactNode
  note?: string
  children: ReactNode
}

/** The frame of every part of a profile. */
export const ProfileSection = ({ title, action, note, children }: ProfileSectionProps) => (
  <section aria-label={title} className="kit-card profile-section">
    <header className="profile-section-header">
      <h2>{title}</h2>
      {action}
      {note && <span className="text-2xs text-hint">{note}</span>}
    </header>
    {children}
  </section>
)

export const ProfileEmptyNote = ({ children }: { children: ReactNode }) => (
  <div className="py-10 text-center text-sm text-steel">{children}</div>
)

interface Stat {
  /**
   * Also the React key, so it must be unique within one strip.
   */
  label: string
  value: string | number
  sub?: string
}

export const ProfileStatStrip = ({ items }: { items: Stat[] }) => (
  <dl className="kit-card profile-stats">
    {items.map(({ label, value, sub }) => (
      <div key={label}>
        <dt>{label}</dt>
        <dd>{value}</dd>
        {sub && <dd className="profile-stat-sub">{sub}</dd>}
      </div>
    ))}
  </dl>
)

export interface ProfileRow {
  /**
   * Used as the React key, so two rows of one list must not share it.
   */
  id: string
  /**
   * The trophy icon is handed to FallbackPicture for the case that there is no picture.
   */
  imageUrl: string | null
  title: string
  text: string
  /**
   * Stands at the right edge and does not shrink; title and text are cut off instead when space is
   * short.
   */
  trailing: ReactNode
}

/** Unlocks and challenge runs. */
export const ProfileRows = ({ rows }: { rows: ProfileRow[] }) => (
  <ul className="profile-rows">
    {rows.map(({ id, imageUrl, title, text, trailing }) => (
      <li key={id}>
        <span className="profile-row-picture">
          <FallbackPicture url={imageUrl} loading="lazy">
            <Trophy size={18} aria-hidden className="text-accent" />
          </FallbackPicture>
        </span>
        <span className="min-w-0 flex-1">
          <span className="block truncate font-semibold text-bright text-sm">{title}</span>
          <span className="block truncate text-steel text-xs">{text}</span>
        </span>
        <span className="shrink-0 text-right text-2xs text-hint">{trailing}</span>
      </li>
    ))}
  </ul>
)
