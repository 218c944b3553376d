import type { GameInputProfileType, GameReleaseType, SystemCodeType } from '../../common/enumerations'

// Decides which catalogue games a collection holds: those that meet every given condition. One match in a list is enough.
export interface CollectionRule {
  // Found in the title as whole words, in the given case: "Mario" is in "Dr. Mario" and not in "Marionette".
  words?: string[]
  // "<system>/<title>"
  games?: string[]
  systems?: SystemCodeType[]
  genres?: string[]
  developers?: string[]
  releaseTypes?: GameReleaseType[]
  inputProfiles?: GameInputProfileType[]
  // First and last year.
  years?: [number, number]
}

export interface CollectionRuleGame {
  systemCode: SystemCodeType
  title: string
  year?: number | null
  developer?: string | null
  genre?: string | null
  releaseType?: string | null
  inputProfile?: string | null
}

const isWordCharacter = (character: string | undefined) => character !== undefined && /[\p{L}\p{N}]/u.test(character)

const titleHasWords = (title: string, words: string) => {
  for (let at = title.indexOf(words); at >= 0; at = title.indexOf(words, at + 1)) {
    if (!isWordCharacter(title[at - 1]) && !isWordCharacter(title[at + words.length])) return true
  }
  return false
}

const isOneOf = (list: readonly string[] | undefined, value: string | null | undefined) =>
  list === undefined || (value != null && list.includes(value))

export const collectionRuleMatches = (rule: CollectionRule, game: CollectionRuleGame): boolean =>
  (rule.words === undefined || rule.words.some((words) => titleHasWords(game.title, words))) &&
  (rule.years === undefined || (game.year != null && game.year >= rule.years[0] && game.year <= rule.years[1])) &&
  isOneOf(rule.games, `${game.systemCode}/${game.title}`) &&
  isOneOf(rule.systems, game.systemCode) &&
  isOneOf(rule.genres, game.genre) &&
  isOneOf(rule.developers, game.developer) &&
  isOneOf(rule.releaseTypes, game.releaseType) &&
  isOneOf(rule.inputProfiles, game.inputProfile)
