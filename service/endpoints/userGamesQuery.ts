/*
 * Turns the filters of a call into pieces of SQL that callers assemble into their own statements.
 * Conditions and values grow together, so the values must be bound in the order given, with the
 * caller's own ones placed according to its statement. The conditions rely on the aliases `r` and
 * `g` from the returned `from`.
 */
import type { ServiceCall } from '../http/endpoint'
import { searchTextCreate, slugCreate } from './titles'
import { IN_LIBRARY, NOT_HIDDEN } from './userGames'

type Value = string | number

/**
 * The library as the filters of a call show it. The list and the neighbours of a game use the same conditions and the
 * same order, so that "next game" is always the next card.
 */
export function userGamesQuery({ account, computerName, query }: ServiceCall) {
  const parts = ['r.accountId = ?']
  const values: Value[] = [account.id]
  const add = (sql: string, ...added: Value[]) => {
    parts.push(sql)
    values.push(...added)
  }
  const systemCode = query.text('systemCode')
  if (systemCode) add('r.systemCode = ?', systemCode)
  // With a computer name, a file counts only if it lies on that computer; games added without a
  // file show everywhere.
  if (computerName)
    add(
      `(r.isEnsured OR EXISTS (SELECT 1 FROM userFile f
         WHERE f.accountId = r.accountId AND f.gameId = r.gameId AND f.computerName = ?))`,
      computerName,
    )
  else add(IN_LIBRARY)
  if (!query.flag('includeUnsupported') && computerName) add(NOT_HIDDEN, computerName)
  if (account.nsfwEnabled === false) add('NOT g.isAdult')
  // Each word must occur, in any order. Splitting an empty text gives one empty word, which is
  // skipped.
  for (const word of searchTextCreate(query.text('title') ?? '').split(' '))
    if (word) add('instr(r.searchText, ?)', word)
  const genre = query.text('genre')
  if (genre) add('g.genreSlug = ?', slugCreate(genre))
  const letter = query.text('startingLetter')?.toLowerCase()
  // "#" collects titles whose sort key starts with a digit or a letter outside a to z.
  if (letter === '#') add(`substr(r.sortKey, 1, 1) NOT BETWEEN 'a' AND 'z'`)
  else if (letter) add('substr(r.sortKey, 1, 1) = ?', letter)
  const ratingMin = query.number('ratingMin')
  if (ratingMin) add('g.rating >= ?', ratingMin)
  const withRa = query.flag('idRa')
  // An absent flag means no filter, while false asks for games without the id.
  if (withRa !== undefined) add(withRa ? 'g.idRa IS NOT NULL' : 'g.idRa IS NULL')
  const withCheats = query.flag('hasCheats')
  if (withCheats !== undefined)
    add(`${withCheats ? '' : 'NOT '}EXISTS (SELECT 1 FROM gameCheat c WHERE c.gameId = r.gameId)`)
  const isDescending = query.text('sortDirection')?.toUpperCase() === 'DESC'
  // Unrated games count as -1: a null key would make the neighbour comparison fail.
  return {
    from: 'userGame r JOIN game g ON g.id = r.gameId',
    where: parts.join(' AND '),
    values,
    sortBy: query.text('sortBy') === 'rating' ? 'coalesce(g.rating, -1)' : 'r.sortKey',
    isDescending,
  }
}
