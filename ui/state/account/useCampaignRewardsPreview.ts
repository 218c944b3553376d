import { useAuth } from './AuthenticationProvider'
import { canPreviewCampaignRewards } from './permissions'

/** Whether the player sees the reward of every campaign, completed or not. */
export function useCampaignRewardsPreview(): boolean {
  const { betaFeatures, userType } = useAuth()
  return canPreviewCampaignRewards(betaFeatures, userType)
}
