/*
 * Tells in which running events a game takes part, as labels ready to show. The groups are sorted
 * into daily, weekly and other ones, those with an achievement in this game are kept, and each
 * gets a text made from its slug, title or kind. PlayJam comes last and is judged by the hub's
 * list of games instead of a group.
 */
import type { Id, PlayJamHubGame, RaEventGroup } from '../../../common/records'
import { eventGroupsSplit, groupNumberOf, vantorClassOf } from './eventGroups'

export const PLAYJAM_LABEL = 'PlayJam'

const kindLabels: Record<string, string | undefined> = { DAILY: 'Daily', WEEKLY: 'Weekly', ROULETTE: 'Roulette' }

export function eventGroupLabel(group: RaEventGroup): string {
  const slug = group.slug.toLowerCase()
  if (slug.includes('achievement-of-the-week') || slug.includes('aotw')) return 'Achievement of the Week'
  if (slug.includes('roulette')) return 'Roulette'
  const vantorClass = vantorClassOf(group)
  if (vantorClass) {
    const points = groupNumberOf(group)
    return points === Number.MAX_SAFE_INTEGER ? vantorClass.label : `${vantorClass.label} ${points}pt`
  }
  // A title of blanks counts as none. A kind without a text of its own, such as OTHER, is shown as
  // it is.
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
  // Number would turn null and an empty text into 0, an id like any other. NaN equals nothing, so
  // a game without this id matches no item by it, while the text '7' matches the number 7.
  const raId = raGameId === null || raGameId === undefined || raGameId === '' ? Number.NaN : Number(raGameId)
  const isThisGame = (item: { appGameId: Id | null; raGameId: number }) =>
    (appId !== null && item.appGameId === appId) || item.raGameId === raId
  const { vantorDaily, vantorWeekly, other } = eventGroupsSplit(activeEventGroups)
  const labels = [...vantorDaily, ...vantorWeekly, ...other]
    .filter(({ achievements }) => achievements.some(isThisGame))
    .map((group) => ({ id: group.slug, label: eventGroupLabel(group) }))
  return weeklyHubGames.some(isThisGame) ? [...labels, { id: 'playjam', label: PLAYJAM_LABEL }] : labels
}
