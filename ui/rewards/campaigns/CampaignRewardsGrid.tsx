/*
 * Lists the campaign rewards in the library as a scrolling grid of cards. The state of the shared
 * hook decides what is drawn: a skeleton while loading, a full-size failure or empty message
 * without rows, and otherwise the cards, with an alert above them if something failed. The texts
 * for failure and emptiness are exported, so that the television page says the same.
 */
import './rewards.css'
import type { CSSProperties } from 'react'
import { AlertBox } from '../../kit/AlertBox'
import { ActionButton } from '../../kit/ComponentKit'
import { EmptyState } from '../../kit/EmptyState'
import { LoadFailure } from '../../kit/LoadFailure'
import { PixelPicture } from '../../kit/PixelPicture'
import { Skeleton } from '../../kit/Skeleton'
import { useHistoryNavigate } from '../../state/navigation/useHistoryNavigate'
import { useScrollerPlace } from '../../state/navigation/useScrollerPlace'
import { CampaignRewardCard } from './CampaignRewardCard'
import { campaignRowPath } from './campaignRows'
import { useCampaignRewardRows } from './useCampaignRewardRows'

export const REWARDS_FAILED = 'Could not load rewards right now. Try again later.'
export const REWARDS_NONE = 'No active challenge campaigns are available right now.'

/**
 * Hands the number of cards to the stylesheet as a custom property. The cast is needed because the
 * React type for styles does not know such names.
 */
const cardsCount = (count: number) => ({ '--reward-count': count }) as CSSProperties

/** Every campaign: an earned one opens its show, the others lead to what is still to be done. */
export function CampaignRewardsGrid() {
  const { navigate } = useHistoryNavigate()
  const { campaignRows, isLoading, error, retry } = useCampaignRewardRows()
  const { ref } = useScrollerPlace()
  // An error does not rule out rows. If the campaigns arrive but the achievements fail, the cards
  // are still drawn, and the alert explains why earned ones may look locked.
  const hasFailed = !isLoading && error !== undefined
  return (
    <div ref={ref} className="reward-scroller">
      {isLoading && <CampaignRewardsSkeleton />}
      {hasFailed && campaignRows.length === 0 && (
        <LoadFailure className="h-full" title={REWARDS_FAILED} onRetry={retry} />
      )}
      {hasFailed && campaignRows.length > 0 && <AlertBox type="error" message={REWARDS_FAILED} />}
      {!isLoading && !hasFailed && campaignRows.length === 0 && (
        <EmptyState
          className="h-full"
          picture={<PixelPicture name="star" />}
          title={REWARDS_NONE}
          action={<ActionButton onClick={() => navigate('/library/challenges/')}>Go to Challenges</ActionButton>}
        />
      )}
      {!isLoading && campaignRows.length > 0 && (
        <div className="reward-grid" style={cardsCount(campaignRows.length)}>
          {campaignRows.map((row) => (
            <CampaignRewardCard key={row.campaign.id} row={row} onOpen={() => navigate(campaignRowPath(row))} />
          ))}
        </div>
      )}
    </div>
  )
}

/**
 * Each width is also the key of its line in the skeleton, so no width may appear twice.
 */
const TEXT_WIDTHS = ['w-3/4', 'w-full', 'w-5/6', 'w-2/5']

/**
 * Three cards stand in for the unknown number, and the same 3 goes to the grid's custom property
 * so that the columns match.
 */
const CampaignRewardsSkeleton = () => (
  <div className="reward-grid" role="status" aria-busy aria-label="Loading campaigns" style={cardsCount(3)}>
    {[1, 2, 3].map((card) => (
      <div key={card} className="flex flex-col gap-3">
        <Skeleton className="aspect-video" />
        {TEXT_WIDTHS.map((width) => (
          <Skeleton key={width} className={`h-3 ${width}`} />
        ))}
      </div>
    ))}
  </div>
)
