import type { ReactNode } from 'react'
import './match.css'

interface CandidateButtonProps {
  title: string
  /** Where the record comes from, its year and the like; what is missing is left out. */
  meta: ReactNode[]
  /** Percent. */
  score: number
  isSelected?: boolean
  disabled?: boolean
  onClick: () => void
}

/** A record that may be the wanted game. */
export function CandidateButton({ title, meta, score, isSelected = false, disabled, onClick }: CandidateButtonProps) {
  return (
    <button
      type="button"
      className="match-candidate"
      aria-pressed={isSelected}
      data-selected={isSelected || undefined}
      disabled={disabled}
      onClick={onClick}
    >
      <span className="min-w-0 flex-1">
        <span className="match-candidate-title">{title}</span>
        <span className="match-candidate-meta">
          {meta.filter(Boolean).map((part, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: the parts of one line never move.
            <span key={index}>{part}</span>
          ))}
        </span>
      </span>
      <span className="match-score" data-quality={score >= 90 ? 'good' : score >= 60 ? 'fair' : undefined}>
        {Math.round(score)}%
      </span>
    </button>
  )
}
