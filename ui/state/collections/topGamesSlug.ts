import { SystemCodeType } from '../../../common/enumerations'

const TOP_GAMES_SLUG = 'top-library-games-'

/** The system whose most popular games a collection of the statistics holds. */
export function systemCodeFromTopGamesSlug(slug: string | null | undefined): SystemCodeType | null {
  if (!slug?.startsWith(TOP_GAMES_SLUG)) return null
  const code = slug.slice(TOP_GAMES_SLUG.length).toLowerCase()
  return Object.values(SystemCodeType).find((systemCode) => systemCode.toLowerCase() === code) ?? null
}
