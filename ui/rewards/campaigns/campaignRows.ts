// What follows from the lists of campaigns and achievements alone.
import type { AchievementCatalogItem, Campaign } from '../../../common/records'

export interface CampaignRow {
  campaign: Campaign
  /** The reward is open to the player. */
  achieved: boolean
  fullscreenPath: string
  challengesPath: string
}

type CampaignAchievement = Pick<AchievementCatalogItem, 'unlocked' | 'params'>

const pathOf = (page: string, query: Record<string, string>) => `${page}/?${new URLSearchParams(query)}`

/** The show that the player gets for a campaign. */
const campaignFullscreenPath = (slug: string): string => pathOf('/fullscreen/rewards', { slug })

const campaignChallengesPath = ({ groupSlug, title }: Pick<Campaign, 'groupSlug' | 'title'>): string =>
  pathOf('/library/challenges', { groupSlug, campaignTitle: title })

export function achievementGroupSlug(params: AchievementCatalogItem['params'] | null): string | null {
  const slug: unknown = params?.groupSlug
  return typeof slug === 'string' ? slug : null
}

/** One achievement of a campaign is enough. */
const campaignAchieved = (catalog: CampaignAchievement[], groupSlug: string, previewAll = false): boolean =>
  previewAll || catalog.some(({ unlocked, params }) => unlocked && achievementGroupSlug(params) === groupSlug)

export const campaignRowsBuild = (
  campaigns: Campaign[],
  catalog: CampaignAchievement[],
  previewAll = false,
): CampaignRow[] =>
  campaigns.map((campaign) => ({
    campaign,
    achieved: campaignAchieved(catalog, campaign.groupSlug, previewAll),
    fullscreenPath: campaignFullscreenPath(campaign.slug),
    challengesPath: campaignChallengesPath(campaign),
  }))

export const campaignRowPath = ({ achieved, fullscreenPath, challengesPath }: CampaignRow): string =>
  achieved ? fullscreenPath : challengesPath
