/*
 * Finds records of other catalogues that may belong to a game, and links the one that the player
 * confirms. The match endpoints score unlinked records of the same system by title; the confirm
 * endpoints write the link on both sides, the record and the game. LaunchBox, IGDB and Steam share
 * gameLink, while RetroAchievements has its own records and repeats the same steps on them.
 */
import { titleAdjust } from '../../../common/library/titleAdjust'
import type { MatchCandidate, MatchResults } from '../../../common/records'
import { endpoint, type ServiceCall } from '../../http/endpoint'
import { notFound, Refusal } from '../../http/Refusal'
import type { StoredGame } from '../../store/recordKinds'
import type { Store } from '../../store/Store'
import { gameGet, matchCatalogsGet } from '../gameEndpoints'
import { LINK_FIELDS, type LinkSource } from '../outsideGames'
import { picturesImport } from './outsidePictures'
import { titleSimilarity } from './titleSimilarity'

/**
 * Applies to the scale of titleSimilarity, 0 to 100; a score of exactly 25 still passes.
 */
const SCORE_MIN = 25
const CANDIDATES_MAX = 12

/**
 * Scores, filters and sorts before cutting, so the best matches survive the limit; equal scores go
 * by title. A query that titleAdjust reduces to nothing scores 0 everywhere and gives an empty
 * list.
 */
function ranked(query: string, candidates: Omit<MatchCandidate, 'score'>[]): MatchResults {
  const wanted = titleAdjust(query)
  const matches = candidates
    .map((candidate) => ({ ...candidate, score: titleSimilarity(wanted, titleAdjust(candidate.targetTitle)) }))
    .filter((candidate) => candidate.score >= SCORE_MIN)
    .sort((a, b) => b.score - a.score || a.targetTitle.localeCompare(b.targetTitle))
  return { results: [{ matches: matches.slice(0, CANDIDATES_MAX) }] }
}

/** Links a game to its record in another catalogue, and unlinks the record that it had there before. */
function gameLink(store: Store, game: StoredGame, source: LinkSource, recordId: string): StoredGame {
  const record = store.first('outsideGame', { source, recordId })
  if (!record) throw notFound('Record')
  // Null when the record is free or already linked to this game, so linking the same record again
  // is allowed.
  const otherGameId = record.linkedGameId === game.id ? null : record.linkedGameId
  if (otherGameId && source === 'LAUNCHBOX') throw new Refusal(400, 'This record belongs to another game.')
  // Must run before the new link is written: the search would otherwise find the new record as
  // well and clear it.
  for (const earlier of store.find('outsideGame', { source, linkedGameId: game.id }))
    store.change('outsideGame', earlier, { linkedGameId: null })
  // A record that another game holds stays with that game, and this game only notes its id. If B
  // holds record 7 and A links to it, the record still points to B while A stores 7. LaunchBox
  // records never get here in that state.
  store.change('outsideGame', record, { linkedGameId: otherGameId ?? game.id })
  return store.change('game', game, { [LINK_FIELDS[source]]: recordId })
}

function mediaLink(call: ServiceCall<'gameId'>) {
  // Any value but STEAM, a missing one included, means IGDB.
  const source = call.body.text('source') === 'STEAM' ? 'STEAM' : 'IGDB'
  const game = gameGet(call, call.params.gameId)
  const linked = gameLink(call.store, game, source, call.body.textRequired('catalogRecordId'))
  return {
    linked,
    source,
    answer: { link: { message: `Linked to ${source === 'IGDB' ? 'IGDB' : 'Steam'}.` } },
  } as const
}

export const linkEndpoints = [
  endpoint('POST /account/games/{gameId}/igdb-media/matches', (call) => matchCatalogsGet(call)),

  endpoint('POST /account/games/{gameId}/igdb-media/confirm-link', (call) => mediaLink(call).answer),

  endpoint('POST /account/games/{gameId}/igdb-media/confirm-sync', (call) => {
    const { linked, source, answer } = mediaLink(call)
    // The import needs the game as gameLink returned it, because picturesOffered gives nothing for
    // a game whose id field is still null.
    picturesImport(call.store, linked, source, call.now)
    return answer
  }),

  endpoint('POST /account/games/{gameId}/launchbox/matches', (call) => {
    const { systemCode } = gameGet(call, call.params.gameId)
    // Records that already have a game are left out, this game's own included.
    const records = call.store.find('outsideGame', { source: 'LAUNCHBOX', systemCode, linkedGameId: null })
    return ranked(
      call.body.text('query') ?? '',
      records.map(({ recordId, title, year }) => ({
        targetId: recordId,
        targetTitle: title,
        targetData: year ? { releaseYear: year } : {},
      })),
    )
  }),

  endpoint('POST /account/games/{gameId}/launchbox/confirm-link', (call) => {
    gameLink(call.store, gameGet(call, call.params.gameId), 'LAUNCHBOX', call.body.textRequired('lbDbId'))
    return { message: 'LaunchBox linked.' }
  }),

  endpoint('POST /account/games/{gameId}/retroachievements/matches', (call) => {
    const { systemCode } = gameGet(call, call.params.gameId)
    return ranked(
      call.body.text('query') ?? '',
      call.store.find('raGame', { systemCode, gameId: null }).map(({ id, title, achievements }) => ({
        targetId: id,
        targetTitle: title,
        targetData: {
          numAchievements: achievements.length,
          points: achievements.reduce((sum, { points }) => sum + points, 0),
        },
      })),
    )
  }),

  endpoint('POST /account/games/{gameId}/retroachievements/confirm-link', (call) => {
    const { store } = call
    const game = gameGet(call, call.params.gameId)
    const raGame = store.get('raGame', call.body.textRequired('raDbId'))
    if (!raGame) throw notFound('RetroAchievements game')
    // Refused before anything changes, so a failed call leaves the earlier link in place.
    if (raGame.gameId && raGame.gameId !== game.id) throw new Refusal(400, 'This record belongs to another game.')
    // As in gameLink, the old records are released first; the other order would clear the new link
    // too.
    for (const earlier of store.find('raGame', { gameId: game.id })) store.change('raGame', earlier, { gameId: null })
    store.change('raGame', raGame, { gameId: game.id })
    // Two ids are in play: the call names the record by its store id, but the game keeps raGameId.
    store.change('game', game, { idRa: raGame.raGameId })
    return { message: `Linked to ${raGame.title}.` }
  }),
]
