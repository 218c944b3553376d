// Soundtracks, radios and music quizzes.
import type { MusicQuizTitleQuery, RadioScope, VantorMusicCalls } from '../../../common/channel/vantor/music'
import type { Id } from '../../../common/records'
import { serviceTable } from './ServiceRow'

/**
 * Shared by the list of radios and the broadcast snapshot, so that equal arguments give equal
 * queries in both. Both fields are filled in each case: no arguments or a null scope give `{
 * scope: 'system', includePromoted: '0' }`, and ('system', true) gives '1' for the second. Unlike
 * `skipStaleEval` in `achievementsTable`, a false flag is sent as '0', not left out.
 */
const radiosQuery = (scope?: RadioScope | null, includePromoted?: boolean) => ({
  scope: scope ?? 'system',
  includePromoted: includePromoted ? '1' : '0',
})

/**
 * The id, of an attempt or of an edition, is only for the path. Picking `q` and `limit` by name
 * keeps other fields of the caller's object out of the query. The object itself is required, since
 * destructuring undefined throws.
 */
const titleQuery = (_id: Id, { q, limit }: MusicQuizTitleQuery) => ({ q, limit })

/**
 * Starting an edition takes no id, as the path names the period. Only autocomplete has an edition
 * variant; answering, finishing and results go by `attemptId`.
 */
export const musicTable = serviceTable<VantorMusicCalls>()({
  gameAlbumsGet: { call: 'GET /account/games/{gameId}/albums' },
  gameAlbumRequestGet: { call: 'GET /account/games/{gameId}/album-requests' },
  gameAlbumRequestCreate: { call: 'POST /account/games/{gameId}/album-requests', sends: 'record' },
  playlistsRadioGet: { call: 'GET /account/playlists/radios', sends: radiosQuery },
  playlistsRadioBroadcastSnapshotGet: { call: 'GET /account/playlists/radios/broadcast', sends: radiosQuery },
  playlistTracksGet: { call: 'GET /account/playlists/{playlistId}/tracks' },
  playlistRadioTracksGet: { call: 'GET /account/playlists/radios/{stationKey}/tracks' },
  playlistRadioTracksByPlaylistIdGet: { call: 'GET /account/playlists/{playlistId}/radio-tracks' },
  albumTrackRatingGet: { call: 'GET /account/albums/tracks/{trackId}/rating' },
  albumTrackRatingPut: { call: 'PUT /account/albums/tracks/{trackId}/rating', sends: ['rating'] },

  musicQuizzesGet: { call: 'GET /quizzes/music/systems' },
  musicQuizStart: { call: 'POST /quizzes/music/{quizCode}/start', sends: 'record' },
  musicQuizAnswer: { call: 'POST /quizzes/music/{attemptId}/answer', sends: 'record' },
  musicQuizMcChoices: { call: 'GET /quizzes/music/{attemptId}/mc/{questionId}' },
  musicQuizAutocomplete: { call: 'GET /quizzes/music/{attemptId}/autocomplete', sends: titleQuery },
  musicQuizFinish: { call: 'POST /quizzes/music/{attemptId}/finish' },
  musicQuizResultsGet: { call: 'GET /quizzes/music/{attemptId}/results' },
  musicQuizRestart: { call: 'POST /quizzes/music/{attemptId}/restart' },
  musicQuizEditionDailyCurrentGet: { call: 'GET /quizzes/music/editions/daily/current' },
  musicQuizEditionWeeklyCurrentGet: { call: 'GET /quizzes/music/editions/weekly/current' },
  musicQuizEditionPersonalWeeklyCurrentGet: { call: 'GET /quizzes/music/editions/weekly/personal/current' },
  musicQuizEditionDailyStart: { call: 'POST /quizzes/music/editions/daily/start' },
  musicQuizEditionWeeklyStart: { call: 'POST /quizzes/music/editions/weekly/start' },
  musicQuizEditionPersonalWeeklyStart: { call: 'POST /quizzes/music/editions/weekly/personal/start' },
  musicQuizEditionAutocomplete: { call: 'GET /quizzes/music/editions/{editionId}/autocomplete', sends: titleQuery },
})
