import type { Game } from '../../common/records'

/** Where a game's page is; null for a record that does not say which game it is. */
export const gamePageUrl = ({ id, systemCode }: Partial<Pick<Game, 'id' | 'systemCode'>>): string | null =>
  id && systemCode ? `/library/games/game?id=${id}&code=${systemCode}` : null
