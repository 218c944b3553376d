/*
 * Draws the part of a card that tells about the set itself: key art, title, star count and status
 * line. The numbers come from `challengeSetProgress` and the status from `challengeSetStatus`,
 * both worked out anew at each drawing. While the stages are not there, the system chip is left
 * out and the texts have placeholders.
 */
import './sets.css'
import { FileQuestion, Lock } from 'lucide-react'
import type { ChallengeSet } from '../../../common/records'
import { ArtMissing } from '../../kit/covers/ArtMissing'
import { CoverPicture } from '../../kit/covers/CoverPicture'
import { isChallengeSetPublished } from '../../state/challenges/challengeRules'
import { ChallengeStars } from './ChallengeStars'
import {
  challengeSetProgress,
  challengeSetStatus,
  challengeSetSystemLabel,
  isOnlyFileMissing,
  stagesCountText,
} from './challengeSetProgress'

interface ChallengeSetFaceProps {
  set: ChallengeSet
  /** Authors also play what is not published. */
  isAuthor: boolean
}

/** What every card of a set shows: its key art, its name and how far the player has come. */
export function ChallengeSetFace({ set, isAuthor }: ChallengeSetFaceProps) {
  // Without stars `best` is shown as a dash, and a maximum of 0, as when the number of stages is
  // not known, as an ellipsis. With 4 stages and 5 stars the line reads "5 / 12".
  const { best, maximum, stageCount, stars } = challengeSetProgress(set)
  // A blocked set shows this text twice, over the art and in the status line. The one over the art
  // is hidden from screen readers, so that they read it once.
  const status = challengeSetStatus(set, isAuthor)
  // Seen only while the tone is "blocked": a missing file has its own icon, any other reason the
  // lock.
  const BlockedIcon = isOnlyFileMissing(set, isAuthor) ? FileQuestion : Lock
  return (
    <>
      <div className="challenge-art">
        <CoverPicture source={set.urlThumb} placeholder={<ArtMissing name="Set key art" />} />
        {set.stages && <span className="challenge-chip">{challengeSetSystemLabel(set)}</span>}
        {status.tone === 'blocked' && (
          <div className="challenge-art-blocked" aria-hidden>
            <BlockedIcon size={26} />
            {status.text}
          </div>
        )}
      </div>
      <div className="challenge-set-texts">
        <h2 className="challenge-set-title">
          <span className="truncate">{set.title}</span>
          {!isChallengeSetPublished(set) && <DraftChip />}
        </h2>
        <p className="challenge-set-stars">
          <ChallengeStars count={stars} />
          <span>
            {best > 0 ? best : '—'} / {maximum || '…'}
          </span>
          <span aria-hidden>·</span>
          <span>{stagesCountText(stageCount)}</span>
        </p>
        <p className="challenge-set-status" data-tone={status.tone}>
          {status.text}
        </p>
      </div>
    </>
  )
}

export const DraftChip = () => <span className="challenge-draft">Draft</span>
