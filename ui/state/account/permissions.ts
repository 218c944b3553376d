import { UserType } from '../../../common/enumerations'
import type { BetaFeatures } from '../../../common/records'

// Only a flag that is exactly true counts: the service's record may hold anything under its names.
const isGranted =
  (feature: keyof BetaFeatures) =>
  (betaFeatures: BetaFeatures | null | undefined, userType: UserType | null | undefined): boolean =>
    userType === UserType.ADMIN || betaFeatures?.[feature] === true

export const canAuthorChallenges = isGranted('challenge_author')
export const canPreviewCampaignRewards = isGranted('campaign_rewards_preview')
