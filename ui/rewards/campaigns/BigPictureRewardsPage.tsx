/*
 * Shows the campaign rewards as a grid of cards that is steered by input actions instead of the
 * pointer alone. One hook supplies the rows, and their number feeds both the movement in the grid
 * and its measures. An action goes to the grid first and then to the handling of the sub page,
 * except that confirm on an empty page does what the button shown there does. Spinner, message and
 * grid exclude one another, while a failure beside loaded rows adds only a banner.
 */
import './rewards.css'
import { useCallback, useMemo } from 'react'
import { BigPictureCardGrid, type GridCardSize } from '../../bigPictureKit/BigPictureCardGrid'
import { BigPictureMessage } from '../../bigPictureKit/BigPictureMessage'
import { ControllerHintBar } from '../../bigPictureKit/ControllerHintBar'
import { BigPicturePageHeader } from '../../bigPictureKit/headings'
import { useGridPage } from '../../bigPictureKit/useGridPage'
import { useScreenInput } from '../../bigPictureKit/useScreenInput'
import { ActionButton } from '../../kit/ComponentKit'
import { PixelPicture } from '../../kit/PixelPicture'
import { Spinner } from '../../kit/Spinner'
import { BIG_PICTURE_CHALLENGES_ROUTE } from '../../state/bigPicture/BigPictureRoutes'
import { useBigPictureSubPage } from '../../state/bigPicture/useBigPictureSubPage'
import { useHistoryNavigate } from '../../state/navigation/useHistoryNavigate'
import { CampaignRewardCard } from './CampaignRewardCard'
import { REWARDS_FAILED, REWARDS_NONE } from './CampaignRewardsGrid'
import type { CampaignRow } from './campaignRows'
import { rewardCardHeight, rewardGridMetrics } from './rewardGridMetrics'
import { useCampaignRewardRows } from './useCampaignRewardRows'

/** The reward of a campaign, or the way to earn it, without leaving the TV mode. */
const rowPath = ({ achieved, fullscreenPath }: CampaignRow): string =>
  achieved ? fullscreenPath : BIG_PICTURE_CHALLENGES_ROUTE

/** The rewards of all campaigns, on the television. */
export function BigPictureRewardsPage() {
  const { navigate } = useHistoryNavigate()
  const { handleSubPageInput } = useBigPictureSubPage()
  const { campaignRows, isLoading, error, retry } = useCampaignRewardRows()
  const count = campaignRows.length
  const { gridProps, actionHandle } = useGridPage({
    count,
    // The grid knows positions, not rows. The count given above must stay the length of this same
    // list, or the lookup yields undefined.
    onOpen: (index) => navigate(rowPath(campaignRows[index]!)),
  })
  // False while loading, so that confirm under the spinner does not set off a button that is not
  // drawn yet.
  const isEmpty = !isLoading && count === 0
  useScreenInput((action) => {
    // The sub page gets an action only if the grid has not used it.
    if (action !== 'confirm' || !isEmpty) return actionHandle(action) || handleSubPageInput(action)
    // The same choice as between the two messages below: without an error the way to the
    // challenges, with one another try.
    if (error === undefined) navigate(BIG_PICTURE_CHALLENGES_ROUTE)
    else retry()
    return true
  })

  // Kept until the number of cards changes, so that moving the highlight does not hand the grid
  // new metrics.
  const metricsGet = useMemo(() => rewardGridMetrics(count), [count])
  // The card's height is worked out from the width that the grid passes in, with the same text
  // height that the grid metrics use. A height set here alone would no longer fit the grid's rows.
  const renderCard = useCallback(
    (index: number, isHighlighted: boolean, { width }: GridCardSize) => {
      const row = campaignRows[index]!
      return (
        <CampaignRewardCard
          row={row}
          television={{ isHighlighted, height: rewardCardHeight(width) }}
          onOpen={() => navigate(rowPath(row))}
        />
      )
    },
    [campaignRows, navigate],
  )
  return (
    <>
      <BigPicturePageHeader
        title="Campaign"
        titleAccent="Rewards"
        subtitle="Unlock campaign art by completing challenge sets."
      />
      {isLoading && <Spinner isLate size={48} className="flex-1" />}
      {isEmpty && error !== undefined && (
        <BigPictureMessage
          isFailure
          title={REWARDS_FAILED}
          action={
            <ActionButton className="focus-mark" onClick={retry}>
              Try again
            </ActionButton>
          }
        />
      )}
      {isEmpty && error === undefined && (
        <BigPictureMessage
          picture={<PixelPicture name="star" />}
          title={REWARDS_NONE}
          action={
            <ActionButton className="focus-mark" onClick={() => navigate(BIG_PICTURE_CHALLENGES_ROUTE)}>
              Go to Challenges
            </ActionButton>
          }
        />
      )}
      {!isLoading && count > 0 && (
        <>
          {error !== undefined && (
            <p role="alert" className="bp-banner">
              {REWARDS_FAILED}
            </p>
          )}
          <BigPictureCardGrid {...gridProps} isFocused renderCard={renderCard} metricsGet={metricsGet} />
        </>
      )}
      <ControllerHintBar hideSortFilter l2R2Label="Switch system" />
    </>
  )
}
