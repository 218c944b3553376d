/*
 * Ties the records of other catalogues to our games. An import follows a stored link if there is
 * one, then looks for a game of the same system with the same comparable title, and creates a game
 * only when both fail. The link is written to the game and to the outside record.
 */
import type { SystemCodeType } from '../../common/enumerations'
import { titleAdjust } from '../../common/library/titleAdjust'
import type { MatchOutsideRow } from '../../common/records'
import { idOf } from '../store/ids'
import type { StoredGame } from '../store/recordKinds'
import type { Store } from '../store/Store'
import { searchTextCreate, sortKeyCreate } from './titles'

/** Where a game keeps the id of its record in each other catalogue. */
export const LINK_FIELDS = { IGDB: 'idIgdb', LAUNCHBOX: 'idLaunchBox', STEAM: 'idSteam' } as const
export type LinkSource = keyof typeof LINK_FIELDS

/**
 * The given fields are spread last, so they win over the defaults and also over the three fields
 * derived from the title.
 */
export const storedGameCreate = (game: Partial<StoredGame> & Pick<StoredGame, 'id' | 'title' | 'systemCode'>) =>
  ({
    titleSort: sortKeyCreate(game.title),
    titleCompare: titleAdjust(game.title),
    searchText: searchTextCreate(game.title),
    year: null,
    rating: null,
    description: null,
    releaseType: 'RELEASED',
    inputProfile: null,
    idRa: null,
    idIgdb: null,
    idLaunchBox: null,
    idSteam: null,
    developers: [],
    publishers: [],
    composers: [],
    genreSlug: null,
    genreName: null,
    isAdult: false,
    region: null,
    regionVersions: null,
    hasCover: true,
    code: null,
    parentCode: null,
    titleParent: null,
    research: null,
    collections: [],
    ...game,
  }) satisfies StoredGame

/** The id of our game for a record of another catalogue; the game is created when we do not have it yet. */
export function outsideGameImport(
  store: Store,
  source: string,
  recordId: string,
  systemCode: SystemCodeType,
): string | undefined {
  // For this source the record id already is our game id, so only its existence is checked.
  if (source === 'VANTOR') return store.get('game', recordId)?.id
  const record = store.first('outsideGame', { source, recordId })
  if (!record) return undefined
  if (record.linkedGameId) return record.linkedGameId
  // Titles in other scripts have no text to compare.
  const known = record.titleCompare && store.first('game', { systemCode, titleCompare: record.titleCompare })
  // The source picks the field: record 42 of STEAM gives { idSteam: '42' }. A matched game and a
  // new one both receive it.
  const link = { [LINK_FIELDS[source as LinkSource]]: recordId }
  const game = known
    ? store.change('game', known, link)
    : store.insert(
        'game',
        storedGameCreate({
          id: idOf('game', `${source}:${recordId}:${systemCode}`),
          title: record.title,
          systemCode,
          year: record.year,
          ...link,
        }),
      )
  // With this link stored, the next import of the record returns early and compares no titles.
  store.change('outsideGame', record, { linkedGameId: game.id })
  return game.id
}

/**
 * Spreading false or null adds no key, so year and link are absent from a row when they are
 * unknown.
 */
export function outsideRows(store: Store, source: string, systemCode: SystemCodeType): MatchOutsideRow[] {
  return store.find('outsideGame', { source, systemCode }).map((record) => ({
    id: record.recordId,
    title: record.title,
    titleCompare: record.titleCompare,
    ...(record.year !== null && { releaseYear: record.year }),
    ...(record.linkedGameId && { linkedGameId: record.linkedGameId }),
    systemCode: record.systemCode,
    ...(source === 'STEAM' && { steamAppId: record.recordId }),
  }))
}
