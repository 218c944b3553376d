// Which sets a page shows, and in which order.
import type { ChallengeSet } from '../../../common/records'
import { isChallengeSetPublished } from '../../state/challenges/challengeRules'
import { challengeSetProgress, challengeSetSystemLabel } from './challengeSetProgress'

export type ChallengeSetTab = 'all' | 'not-cleared' | 'cleared' | 'mastered'
export type ChallengeSetSort = 'recent' | 'stars' | 'az'

export const challengeSetTabs: { key: ChallengeSetTab; label: string; has: (set: ChallengeSet) => boolean }[] = [
  { key: 'all', label: 'All', has: () => true },
  { key: 'not-cleared', label: 'Not cleared', has: (set) => !challengeSetProgress(set).isCleared },
  { key: 'cleared', label: 'Cleared', has: (set) => challengeSetProgress(set).isCleared },
  { key: 'mastered', label: 'Mastered', has: (set) => challengeSetProgress(set).isMastered },
]

/** The player's stars are there for all sets. Until then nobody can say how many are cleared. */
export const isProgressComplete = (sets: ChallengeSet[]): boolean => sets.every(({ stages }) => stages)

/** How many sets each tab has, as far as that is known. */
export const challengeSetTabCounts = (sets: ChallengeSet[]): (number | undefined)[] =>
  challengeSetTabs.map(({ key, has }) =>
    key === 'all' || isProgressComplete(sets) ? sets.filter(has).length : undefined,
  )

export const challengeSetsOfTab = (sets: ChallengeSet[], tab: ChallengeSetTab): ChallengeSet[] =>
  sets.filter((set) => challengeSetTabs.find(({ key }) => key === tab)!.has(set))

const comparisons: Record<ChallengeSetSort, (a: ChallengeSet, b: ChallengeSet) => number> = {
  recent: (a, b) => challengeSetProgress(b).attempts - challengeSetProgress(a).attempts,
  stars: (a, b) => challengeSetProgress(b).best - challengeSetProgress(a).best,
  az: (a, b) => a.title.localeCompare(b.title),
}

/** Drafts come last, whatever the order. */
export const challengeSetsSort = (sets: ChallengeSet[], sort: ChallengeSetSort): ChallengeSet[] =>
  [...sets].sort(
    (a, b) => Number(isChallengeSetPublished(b)) - Number(isChallengeSetPublished(a)) || comparisons[sort](a, b),
  )

/** Finds sets by their title or their system. */
export function challengeSetsSearch(sets: ChallengeSet[], text: string): ChallengeSet[] {
  const query = text.trim().toLowerCase()
  return sets.filter((set) => `${set.title}\n${challengeSetSystemLabel(set)}`.toLowerCase().includes(query))
}
