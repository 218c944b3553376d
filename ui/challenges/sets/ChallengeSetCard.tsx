/*
 * Draws one set in the library as its face, its leaders and a single button that carries the set's
 * id. The status of the set decides whether that button works, and a click hands the id to
 * `onOpen`. The leaders are resolved from the set's leaderboard for the viewer and then cut into
 * rows.
 */
import { memo } from 'react'
import type { ChallengeSet, Id } from '../../../common/records'
import { challengeLeaderboardResolve, challengeLeaderboardRows } from '../../state/challenges/challengeLeaderboard'
import { ChallengeLeadersRow } from './ChallengeLeadersRow'
import { ChallengeSetFace } from './ChallengeSetFace'
import { challengeSetStatus, isOnlyFileMissing } from './challengeSetProgress'

const LEADERS_TOP = 3

interface ChallengeSetViewer {
  isAuthor: boolean
  userName: string | null
  userId: string | null
}

interface ChallengeSetCardProps {
  set: ChallengeSet
  viewer: ChallengeSetViewer
  onOpen: (setId: Id) => void
}

/** A set in the library, with the fastest players. Keep `viewer` and `onOpen` the same, or every card is drawn anew. */
export const ChallengeSetCard = memo(function ChallengeSetCard({ set, viewer, onOpen }: ChallengeSetCardProps) {
  const { isAuthor } = viewer
  const isBlocked = challengeSetStatus(set, isAuthor).tone === 'blocked'
  // A set that lacks only a game file is blocked but still opens, since its dialog names the file.
  // A blocked set that is locked, or a draft for somebody who is no author, has its button
  // disabled.
  const isDisabled = isBlocked && !isOnlyFileMissing(set, isAuthor)
  return (
    <article className="challenge-set" data-blocked={isBlocked || undefined} data-disabled={isDisabled || undefined}>
      <ChallengeSetFace set={set} isAuthor={isAuthor} />
      <ChallengeSetLeaders set={set} viewer={viewer} />
      <button
        type="button"
        className="challenge-set-open"
        data-set-id={set.id}
        aria-label={set.title}
        disabled={isDisabled}
        onClick={() => onOpen(set.id)}
      />
    </article>
  )
})

function ChallengeSetLeaders({ set, viewer: { userName, userId } }: Pick<ChallengeSetCardProps, 'set' | 'viewer'>) {
  // A name that is null or only blanks becomes "You" for the board, while the rows below get the
  // name as it is.
  const board = challengeLeaderboardResolve(set.leaderboard, set, userName?.trim() || 'You', userId)
  const rows = challengeLeaderboardRows(board?.entries, LEADERS_TOP, { displayName: userName, userId })
  return (
    <section className="challenge-leaders" aria-label={`Leaders of ${set.title}`}>
      <h3>Leaders</h3>
      {rows.length === 0 && <p>No runs recorded yet.</p>}
      <ol>
        {(rows.length > 0 ? rows : [{ kind: 'unranked' } as const]).map((row) => (
          <ChallengeLeadersRow
            key={row.kind === 'entry' ? `${row.entry.rank} ${row.entry.displayName}` : row.kind}
            row={row}
          />
        ))}
      </ol>
    </section>
  )
}
