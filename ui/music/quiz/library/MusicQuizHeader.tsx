import { Flame, X } from 'lucide-react'
import type { ReactNode } from 'react'
import { PlainButton } from '../../../kit/ComponentKit'
import './quiz.css'

interface MusicQuizHeaderProps {
  eyebrow?: string
  title: string
  subtitle: string
  subtitleTone?: 'body' | 'nowPlaying'
  questionCurrent?: number
  questionTotal?: number
  score?: number
  streak?: number
  onEndSession?: () => void
  /** The chips with question, streak and score. */
  showSessionMeta?: boolean
}

export function MusicQuizHeader({
  eyebrow = 'ARCADE · MINI-GAME',
  title,
  subtitle,
  subtitleTone = 'body',
  questionCurrent,
  questionTotal,
  score = 0,
  streak = 0,
  onEndSession,
  showSessionMeta = false,
}: MusicQuizHeaderProps) {
  return (
    <header className="mb-5 flex flex-wrap items-end justify-between gap-4">
      <div>
        <p className="font-bold text-accent text-micro uppercase tracking-[0.14em]">{eyebrow}</p>
        <h1 className="font-bold text-bright text-title tracking-tight">{title}</h1>
        <p className="quiz-subtitle" data-tone={subtitleTone}>
          {subtitle}
        </p>
      </div>
      {showSessionMeta && questionCurrent !== undefined && questionTotal !== undefined && (
        <div className="flex flex-wrap items-center gap-2">
          <SessionChip label="Q">{`${questionCurrent}/${questionTotal}`}</SessionChip>
          <SessionChip
            label={
              <>
                <Flame size={14} aria-hidden className="text-orange-400" /> STREAK
              </>
            }
          >
            {streak}
          </SessionChip>
          <SessionChip label="Score">{score}</SessionChip>
          {onEndSession && (
            <PlainButton onClick={onEndSession}>
              <X size={14} aria-hidden /> End session
            </PlainButton>
          )}
        </div>
      )}
    </header>
  )
}

const SessionChip = ({ label, children }: { label: ReactNode; children: ReactNode }) => (
  <span className="quiz-chip">
    {label} <b>{children}</b>
  </span>
)
