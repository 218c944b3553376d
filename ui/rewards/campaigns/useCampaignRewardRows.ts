/*
 * Joins the list of campaigns with the player's achievements into rows for the reward pages. Both
 * come from loaders, and the rows are built anew only when a list or the right to preview changes.
 */
import { useMemo } from 'react'
import type { Campaign } from '../../../common/records'
import { useCampaignRewardsPreview } from '../../state/account/useCampaignRewardsPreview'
import { achievementsLoader } from '../../state/achievements/AchievementsStore'
import { answerWithin } from '../../state/loader/answerWithin'
import { keyedLoaderCreate } from '../../state/loader/keyedLoader'
import { useLoaded } from '../../state/loader/useLoaded'
import { campaignRowsBuild } from './campaignRows'

const campaignsLoader = keyedLoaderCreate(
  '[CampaignRewards] Campaigns not loaded',
  (): Promise<Campaign[]> => answerWithin(ipc.apiChallenges.campaignsGet()),
)

/** The campaigns, and whether the player has earned their rewards. */
export function useCampaignRewardRows() {
  const canPreview = useCampaignRewardsPreview()
  const campaigns = useLoaded(campaignsLoader)
  // Asked for anew each time: whoever comes from the last stage of a campaign finds its reward open.
  const achievements = useLoaded(achievementsLoader)
  const catalog = achievements.value?.catalog
  // A list that is not there counts as empty: without achievements the campaigns appear locked,
  // unless the preview opens them.
  const campaignRows = useMemo(
    () => campaignRowsBuild(campaigns.value ?? [], catalog ?? [], canPreview),
    [campaigns.value, catalog, canPreview],
  )
  // Only a list that has no value yet counts as loading, so a refresh keeps the cards on the
  // screen. Waiting for both lists keeps earned rewards from appearing locked at first.
  const isUnknown = [campaigns, achievements].some(({ value, isLoading }) => !value && isLoading)
  return {
    campaignRows,
    isLoading: isUnknown,
    error: achievements.error ?? campaigns.error,
    retry() {
      // A list that loaded well is not requested again.
      for (const loaded of [achievements, campaigns]) if (loaded.error !== undefined) loaded.retry()
    },
  }
}
