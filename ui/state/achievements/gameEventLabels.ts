import type { Id, PlayJamHubGame, RaEventGroup } from '../../../common/records'

export const PLAYJAM_LABEL = 'PlayJam'

const vantorClasses = [
  { start: 'vantor-daily', label: 'Vantor Daily' },
  { start: 'vantor-weekly', label: 'Vantor Weekly' },
]
const kindLabels: Record<string, string | undefined> = { DAILY: 'Daily', WEEKLY: 'Weekly', ROULETTE: 'Roulette' }

/** The points that an achievement of the group is worth, as its slug tells; groups without a number come last. */
const numberOf = ({ slug }: RaEventGroup, start: string): number =>
  Number(new RegExp(`${start}-(\\d+)`, 'i').exec(slug)?.[1] ?? Number.MAX_SAFE_INTEGER)

const isOfClass = ({ slug }: RaEventGroup, start: string) => slug.toLowerCase().startsWith(start)

/** Daily groups, then weekly ones, each with the fewest points first, then all others. */
function groupsOrdered(groups: readonly RaEventGroup[]): RaEventGroup[] {
  const ofClasses = vantorClasses.flatMap(({ start }) =>
    groups.filter((group) => isOfClass(group, start)).sort((a, b) => numberOf(a, start) - numberOf(b, start)),
  )
  return [...ofClasses, ...groups.filter((group) => !ofClasses.includes(group))]
}

export function eventGroupLabel(group: RaEventGroup): string {
  const slug = group.slug.toLowerCase()
  if (slug.includes('achievement-of-the-week') || slug.includes('aotw')) return 'Achievement of the Week'
  if (slug.includes('roulette')) return 'Roulette'
  const vantorClass = vantorClasses.find(({ start }) => isOfClass(group, start))
  if (vantorClass) {
    const points = numberOf(group, vantorClass.start)
    return points === Number.MAX_SAFE_INTEGER ? vantorClass.label : `${vantorClass.label} ${points}pt`
  }
  return group.title?.trim() || kindLabels[group.kind] || group.kind
}

interface GameInEvents {
  gameId: Id | null | undefined
  raGameId: number | string | null | undefined
  weeklyHubGames: readonly PlayJamHubGame[]
  activeEventGroups: readonly RaEventGroup[]
}

/** The events in which a game takes part at present. */
export function gameEventLabels({ gameId, raGameId, weeklyHubGames, activeEventGroups }: GameInEvents) {
  const appId = gameId?.trim() || null
  const raId = raGameId === null || raGameId === undefined || raGameId === '' ? Number.NaN : Number(raGameId)
  const isThisGame = (item: { appGameId: Id | null; raGameId: number }) =>
    (appId !== null && item.appGameId === appId) || item.raGameId === raId
  const labels = groupsOrdered(activeEventGroups)
    .filter(({ achievements }) => achievements.some(isThisGame))
    .map((group) => ({ id: group.slug, label: eventGroupLabel(group) }))
  return weeklyHubGames.some(isThisGame) ? [...labels, { id: 'playjam', label: PLAYJAM_LABEL }] : labels
}
