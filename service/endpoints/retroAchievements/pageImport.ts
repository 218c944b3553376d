import { titleAdjust } from '../../../common/library/titleAdjust'
import type { StoredRaEventEntry, StoredRaGame, StoredRaPage } from '../../store/curationKinds'
import type { Store } from '../../store/Store'
import { type PageLink, pageLinksRead } from './pageRead'

/** A game that the page names by number and title: a known one, or one whose title is in our catalogue. */
function gameOf(store: Store, { id, text }: PageLink): StoredRaGame | undefined {
  const known = store.get('raGame', String(id))
  if (known) return known
  const titleCompare = titleAdjust(text)
  const game = titleCompare ? store.first('game', { titleCompare }) : undefined
  if (!game) return undefined
  const { title, systemCode } = game
  const gameId = store.count('raGame', { gameId: game.id }) ? null : game.id
  return store.insert('raGame', {
    id: String(id),
    raGameId: id,
    title,
    systemCode,
    gameId,
    hashes: [],
    achievements: [],
    isPending: false,
  })
}

/** On event pages a game follows its achievements, or stands before them. */
function eventEntries(store: Store, links: PageLink[]): StoredRaEventEntry[] {
  const entries = new Map<number, StoredRaEventEntry>()
  links.forEach((link, index) => {
    if (link.kind !== 'achievement' || entries.has(link.id)) return
    const near =
      links.slice(index).find((other) => other.kind === 'game') ??
      links.slice(0, index).findLast((other) => other.kind === 'game')
    const game = near && gameOf(store, near)
    if (!game) return
    const known = game.achievements.find((achievement) => achievement.id === link.id)
    entries.set(link.id, {
      achievementId: link.id,
      raGameId: game.raGameId,
      title: known?.title ?? link.text,
      description: known?.description ?? '',
      points: known?.points ?? 0,
      expiresAt: 'WEEK',
    })
  })
  return [...entries.values()]
}

/** Takes over what a page shows and says how much it was; a page without anything changes nothing. */
export function pageImport(store: Store, page: StoredRaPage, html: string): number {
  const links = pageLinksRead(html)
  if (page.type === 'PLAYJAM') {
    const games = links.flatMap((link) => (link.kind === 'game' ? (gameOf(store, link) ?? []) : []))
    const raGameIds = [...new Set(games.map((game) => game.raGameId))]
    if (raGameIds.length) store.change('raPage', page, { raGameIds, isStale: false })
    return raGameIds.length
  }
  const entries = eventEntries(store, links)
  const event = store.get('raEvent', page.eventId ?? '')
  if (!event || !entries.length) return 0
  store.change('raEvent', event, { entries })
  store.change('raPage', page, { isStale: false })
  return entries.length
}
