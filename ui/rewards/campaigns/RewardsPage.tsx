import { PageCanvas } from '../../kit/PageCanvas'
import { CampaignRewardsGrid } from './CampaignRewardsGrid'

/** The rewards of all campaigns, in the library. */
export const RewardsPage = () => (
  <PageCanvas settingsCanvas bleedRight containScrollInChildren skipCanvasTopPadding skipCanvasBottomPadding>
    <h1 className="sr-only">Rewards</h1>
    <CampaignRewardsGrid />
  </PageCanvas>
)
