// What the show tells of the campaign's sets and of the player's stars in them.
import { SUMMIT_TRIALS, summitTrialsSetTitles } from '../../../common/challenges/summitTrials'
import type { AchievementCatalogItem, ChallengeSet, Id } from '../../../common/records'

export interface VictorySetCardData {
  id: string
  title: string
  urlThumb: string | null
}

export interface VictoryAchievedSet extends VictorySetCardData {
  /** 0 to 3. */
  stars: number
  /** Every stage was cleared with the rainbow rank. */
  isRainbow: boolean
  xp: number
}

type SetById = (id: Id) => ChallengeSet | undefined

/** Shown for sets whose challenges have no points. */
const PLACEHOLDER_XP = [150, 120, 210, 180, 390, 450, 330, 270]

export const victorySetsOf = (sets: ChallengeSet[]): ChallengeSet[] =>
  sets.filter(({ groupSlug }) => groupSlug === SUMMIT_TRIALS.groupSlug)

/** One entry for each title of the campaign, also for one whose set the service does not know. */
export function victorySetCardsBuild(sets: ChallengeSet[]): VictorySetCardData[] {
  const ordered = victorySetsOf(sets).sort((one, other) => one.slug.localeCompare(other.slug))
  const byTitle = new Map(ordered.map((set) => [set.title, set]))
  return summitTrialsSetTitles.map((title) => {
    const set = byTitle.get(title)
    return { id: set?.id ?? title, title, urlThumb: set?.urlThumb ?? null }
  })
}

/** The sets in which the player has a star; all of them for whoever may preview the rewards. */
export function victoryAchievedSetsBuild(sets: ChallengeSet[], setById: SetById, previewAll = false) {
  return victorySetCardsBuild(sets)
    .map((card, at): VictoryAchievedSet => {
      const set = setById(card.id)
      const summary = previewAll && !set ? { stars: 3, isRainbow: true } : setStarSummary(set)
      return { ...card, ...summary, xp: setPointsTotal(set) || PLACEHOLDER_XP[at % PLACEHOLDER_XP.length]! }
    })
    .filter(({ stars }) => stars > 0 || previewAll)
}

/** A set has the stars of its weakest stage. */
export function setStarSummary(set: ChallengeSet | undefined): { stars: number; isRainbow: boolean } {
  const progress = set?.stages?.map(({ id }) => set.progressByStageId?.[id]) ?? []
  if (progress.length === 0) return { stars: 0, isRainbow: false }
  return {
    stars: Math.min(3, ...progress.map((stage) => stage?.bestStars ?? 0)),
    isRainbow: progress.every((stage) => stage?.isRainbow === true),
  }
}

const setPointsTotal = (set: ChallengeSet | undefined): number =>
  (set?.stages ?? []).flatMap(({ challenges }) => challenges).reduce((total, { points }) => total + (points ?? 0), 0)

/** Either of the campaign's two achievements opens its show. */
export function victoryUnlockedView(catalog: AchievementCatalogItem[], canPreview: boolean): boolean {
  const codes: string[] = Object.values(SUMMIT_TRIALS.achievementCodes)
  return canPreview || catalog.some(({ code, unlocked }) => unlocked && codes.includes(code))
}
