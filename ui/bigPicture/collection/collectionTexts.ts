/*
 * Builds the heading and the subtitle of a collection from its data alone.
 */
import { countText } from '../../../common/countText'
import { CollectionType } from '../../../common/enumerations'
import type { CollectionView } from '../../state/collections/CollectionView'

const SYSTEMS_NAMED = 3

/** Only the type tells a franchise everywhere; some answers also name it as their source. */
export const collectionHeading = ({ type, sourceType }: Pick<CollectionView, 'type' | 'sourceType'>): string =>
  [type, sourceType].includes(CollectionType.FRANCHISE) ? 'Franchise' : 'Collection'

/** "7 games · 1986 – 1994 · NES · SNES · GB +2" */
export function collectionSubtitle({ collectionGames }: Pick<CollectionView, 'collectionGames'>): string {
  const count = collectionGames.length
  // A missing or zero year would otherwise pull the start of the range down.
  const years = collectionGames.flatMap(({ game }) => (game?.year && game.year > 0 ? [game.year] : []))
  // Without years these are Infinity and -Infinity, which the length check below keeps out of the
  // text.
  const [first, last] = [Math.min(...years), Math.max(...years)]
  const systems = [...new Set(collectionGames.map(({ game }) => game?.systemCode).filter(Boolean))]
  // Five systems give 2 and the ending "+2"; three or fewer give no ending.
  const others = systems.length - SYSTEMS_NAMED
  return [
    countText(count, 'game'),
    years.length > 0 && (first === last ? first : `${first} – ${last}`),
    systems.length > 0 && `${systems.slice(0, SYSTEMS_NAMED).join(' · ')}${others > 0 ? ` +${others}` : ''}`,
  ]
    .filter(Boolean)
    .join(' · ')
}
