/*
 * Lists the challenges of a stage and keeps the current one in sight. One number, `doneCount`,
 * decides everything: rows before it are done, the row at it is current and the later ones are
 * still ahead. It also drives the scrolling, which therefore happens only when another row becomes
 * current.
 */
import { Check } from 'lucide-react'
import { useEffect, useRef } from 'react'
import type { ChallengeStage } from '../../../common/records'
import type { ChallengeSessionState } from '../session/ChallengeSession'

interface ChallengeStageStripProps {
  /**
   * Null gives an empty list under the heading.
   */
  stage: ChallengeStage | null
  challengeIndex: number
  state: ChallengeSessionState
}

/** The stage's challenges: what is done, what is played and what is to come. */
export function ChallengeStageStrip({ stage, challengeIndex, state }: ChallengeStageStripProps) {
  const isOver = state === 'stageCleared' || state === 'results'
  // At index 1 the first row is done and the second current. Once that challenge is cleared the
  // count is 2, so the mark moves on before the index does. Infinity marks all rows as done and
  // none as current.
  const doneCount = isOver ? Number.POSITIVE_INFINITY : challengeIndex + (state === 'challengeCleared' ? 1 : 0)
  // Holds the current row, or null when no row is current; then nothing is scrolled.
  const currentRef = useRef<HTMLLIElement>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: another challenge is another row.
  useEffect(() => void currentRef.current?.scrollIntoView?.({ block: 'nearest' }), [doneCount])
  return (
    <aside aria-label="Challenges" className="stage-side stage-strip">
      <h2 className="stage-label">Challenges</h2>
      <ol>
        {stage?.challenges.map(({ id, title, objectiveText }, at) => {
          const isDone = at < doneCount
          const isCurrent = at === doneCount
          return (
            <li
              key={id}
              ref={isCurrent ? currentRef : undefined}
              title={title || objectiveText}
              data-is={isDone ? 'done' : isCurrent ? 'current' : 'ahead'}
              aria-current={isCurrent || undefined}
            >
              <span className="stage-strip-badge">{isDone ? <Check aria-label="Done" strokeWidth={4} /> : at + 1}</span>
              <span className="stage-strip-name">{title || `Challenge ${at + 1}`}</span>
            </li>
          )
        })}
      </ol>
    </aside>
  )
}
