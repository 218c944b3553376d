import { SystemCodeType } from '../../../common/enumerations'
import type { Collection } from '../../../common/records'
import { systemCodeFromTopGamesSlug } from './topGamesSlug'

const systemCodes = new Set<unknown>(Object.values(SystemCodeType))

/** The systems of a statistic, without those that this program does not know. */
export const knownSystemCodes = (rows: readonly { systemCode: unknown }[]): SystemCodeType[] =>
  rows.map(({ systemCode }) => systemCode).filter((code): code is SystemCodeType => systemCodes.has(code))

type NamedCollection = Pick<Collection, 'id' | 'name' | 'slug'>

/**
 * The popular collections in the order of their systems: the player's own systems first, then the community's. With
 * `max` only those of the first systems, else all others follow.
 */
export function orderPopularSystemCollections<Item extends NamedCollection>(
  collections: readonly Item[],
  userCodes: readonly SystemCodeType[],
  communityCodes: readonly SystemCodeType[],
  max?: number,
): Item[] {
  const bySystem = new Map<SystemCodeType, Item>()
  for (const collection of collections) {
    const code = systemCodeFromTopGamesSlug(collection.slug)
    if (code && !bySystem.has(code)) bySystem.set(code, collection)
  }
  const codes = [...new Set([...userCodes, ...communityCodes])].slice(0, max)
  const picked = codes.map((code) => bySystem.get(code)).filter((collection) => collection !== undefined)
  if (max !== undefined) return picked

  const place = ({ slug }: Item) => {
    const code = systemCodeFromTopGamesSlug(slug)
    const at = code ? communityCodes.indexOf(code) : -1
    return at < 0 ? communityCodes.length : at
  }
  const pickedIds = new Set(picked.map(({ id }) => id))
  const others = collections.filter(({ id }) => !pickedIds.has(id))
  return [...picked, ...others.toSorted((a, b) => place(a) - place(b) || a.name.localeCompare(b.name))]
}

/** "Popular NES games" stands under a heading that says the rest. */
export const popularCollectionLabel = ({ name }: Pick<Collection, 'name'>): string =>
  name.replace('Popular ', '').replace(' games', '')
