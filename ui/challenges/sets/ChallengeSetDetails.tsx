/*
 * Shows the inside of a set's dialog: a header with the sums of the set, the reasons why it cannot
 * be played, and one tile for each challenge. All of it is drawn from the `set` passed in; the
 * loader started with its id gives only the state of the load. Until the set has `stages`, the
 * header leaves out the system and the star sum, and the body has a spinner or the failure in
 * place of tiles. The footer and the end of the header belong to the caller.
 */
import './sets.css'
import { type ReactNode, type Ref, useLayoutEffect, useRef } from 'react'
import type { ChallengeSet } from '../../../common/records'
import { AlertBox } from '../../kit/AlertBox'
import { ArtMissing } from '../../kit/covers/ArtMissing'
import { CoverPicture } from '../../kit/covers/CoverPicture'
import { LoadFailure } from '../../kit/LoadFailure'
import { Spinner } from '../../kit/Spinner'
import { challengeSetLoader } from '../../state/challenges/ChallengeSetsStore'
import {
  challengeGameLabel,
  challengeSetLockedMessage,
  isChallengeSetPublished,
} from '../../state/challenges/challengeRules'
import { useLoaded } from '../../state/loader/useLoaded'
import { DraftChip } from './ChallengeSetFace'
import { ChallengeStars } from './ChallengeStars'
import {
  type ChallengeTileFacts,
  challengeBestTimeLabel,
  challengeSetProgress,
  challengeSetSystemLabel,
  challengeTiles,
  missingRomsMessage,
  stagesCountText,
} from './challengeSetProgress'

interface ChallengeSetDetailsProps {
  set: ChallengeSet
  titleId?: string
  /** At the right end of the header. */
  headerEnd?: ReactNode
  /** For a screen that scrolls the challenges itself. */
  bodyRef?: Ref<HTMLDivElement>
  footer: ReactNode
}

/** The inside of a set's dialog: its challenges with the player's times and stars, and what is missing to play them. */
export function ChallengeSetDetails({ set, titleId, headerEnd, bodyRef, footer }: ChallengeSetDetailsProps) {
  // The loaded value is not taken from here. Tiles appear when the caller passes a `set` that has
  // its stages, so a caller that holds on to an old set would go on showing none.
  const { error, isLoading, retry } = useLoaded(challengeSetLoader, set.id)
  // `stars` is the share of the maximum, rounded down: 7 stars in 4 stages are floor(7 / 12 * 3) =
  // 1 lit star. A single star won also lights one, so a set that was begun never looks untouched.
  const { best, maximum, stageCount, stars } = challengeSetProgress(set)
  const tiles = challengeTiles(set)
  // Titles of games come from the challenges, so before the stages are there the message can name
  // a file only by its hash.
  const missing = missingRomsMessage(set)
  // For a playable set both messages are null, and neither box is drawn.
  const locked = set.playable ? null : challengeSetLockedMessage(set)
  return (
    <>
      <header className="challenge-details-header">
        <div className="challenge-art">
          <CoverPicture source={set.urlThumb} placeholder={<ArtMissing name="Set key art" />} />
        </div>
        <div className="min-w-0 flex-1">
          {set.stages && <span className="challenge-chip">{challengeSetSystemLabel(set)}</span>}
          <h2 id={titleId} className="challenge-details-title">
            {set.title}
            {!isChallengeSetPublished(set) && <DraftChip />}
          </h2>
          <p className="challenge-details-meta">
            <ChallengeStars count={stars} size={20} />
            {set.stages &&
              `${best > 0 ? `Best run ${best} / ${maximum} stars` : `Not cleared yet · up to ${maximum} stars`} · `}
            {stagesCountText(stageCount)}
          </p>
        </div>
        {headerEnd}
      </header>
      <div ref={bodyRef} className="challenge-details-body">
        {missing && <AlertBox type="warning" message={missing} />}
        {locked && <AlertBox type="info" message={locked} />}
        {set.stages && (
          <h3 className="challenge-details-heading">
            Challenges <span>{tiles.length} TOTAL</span>
          </h3>
        )}
        {!set.stages && isLoading && <Spinner isLate size={36} className="h-48" />}
        {!set.stages && !isLoading && error !== undefined && <LoadFailure title={error} onRetry={retry} />}
        {tiles.map((tile) => (
          <ChallengeTile key={tile.challenge.id} set={set} {...tile} />
        ))}
      </div>
      {footer}
    </>
  )
}

/**
 * `stage.index` counts from 0, so the stage with index 0 reads "Stage 1". Each challenge of the
 * next stage is marked by `data-next`, but only the first of them has `isStart`, which adds "Up
 * next" and scrolls to it.
 */
function ChallengeTile({ set, challenge, stage, isNext, isStart }: ChallengeTileFacts & { set: ChallengeSet }) {
  // A challenge that was never cleared has no entry here: its time is then shown as a dash and
  // none of its stars is lit.
  const { bestTimeFrames, bestStars = 0 } = set.progressByChallengeId?.[challenge.id] ?? {}
  const gameLabel = challengeGameLabel(challenge)
  const ref = useRef<HTMLElement>(null)
  // A set that the player is in the middle of opens at its next stage.
  useLayoutEffect(() => {
    // A layout effect runs before the browser paints, so the list does not visibly jump. With
    // "nearest" a tile that is already in full view stays where it is.
    if (isStart) ref.current?.scrollIntoView({ block: 'nearest' })
  }, [isStart])
  return (
    <article ref={ref} className="challenge-tile" data-next={isNext || undefined}>
      <div className="challenge-tile-picture">
        <CoverPicture source={challenge.urlStateThumb} placeholder={<ArtMissing name="Challenge art" />} />
      </div>
      <div className="min-w-0 flex-1">
        {gameLabel && <p className="challenge-tile-game">{gameLabel}</p>}
        <h4 className="challenge-tile-title">{challenge.title || challenge.objectiveText}</h4>
        {challenge.title && <p className="line-clamp-2">{challenge.objectiveText}</p>}
        <p className="challenge-tile-facts">
          {`Stage ${stage.index + 1} · Difficulty ${challenge.difficulty}/10`}
          {isStart && <span className="challenge-next">Up next</span>}
        </p>
      </div>
      <dl className="challenge-tile-best">
        <dt>Best time</dt>
        <dd data-known={Boolean(bestTimeFrames) || undefined}>{challengeBestTimeLabel(bestTimeFrames)}</dd>
        <dt>Best stars</dt>
        <dd>
          <ChallengeStars count={bestStars} />
        </dd>
      </dl>
    </article>
  )
}
