/*
 * Types the calls for game albums, radio stations, track ratings and the music quiz. Except for
 * albumsRadioGet, they resolve to a ServiceAnswer. A quiz runs through an attempt: one of the
 * start calls creates it, and its id then goes into the calls for answers, choices, finishing and
 * results. Daily, weekly and personal editions have start calls of their own but yield the same
 * kind of attempt.
 */
import type { TrackRatingType } from '../../enumerations'
import type {
  Album,
  Id,
  MusicQuizSummary,
  NowPlaying,
  Playlist,
  QuizAnswer,
  QuizAttempt,
  QuizEdition,
  QuizResult,
  RadioTracks,
  Track,
} from '../../records'
import type { ServiceAnswer } from '../../serviceAnswer'

export interface VantorMusicCalls {
  gameAlbumsGet(gameId: Id): Promise<ServiceAnswer<Album[]>>
  /**
   * Null stands for a game without a request, which is not a failure.
   */
  gameAlbumRequestGet(gameId: Id): Promise<ServiceAnswer<AlbumRequest | null>>
  gameAlbumRequestCreate(gameId: Id, body: { url: string }): Promise<ServiceAnswer<AlbumRequest>>
  playlistsRadioGet(scope?: RadioScope, includePromoted?: boolean): Promise<ServiceAnswer<Playlist[]>>
  /**
   * Use the same scope and includePromoted as for playlistsRadioGet, then join the two by
   * playlistId.
   */
  playlistsRadioBroadcastSnapshotGet(
    scope?: RadioScope,
    includePromoted?: boolean,
    // Null for a station that is off the air.
  ): Promise<ServiceAnswer<{ items: { playlistId: Id; nowPlaying: NowPlaying | null }[] }>>
  playlistTracksGet(playlistId: Id): Promise<ServiceAnswer<Track[]>>
  playlistRadioTracksGet(stationKey: string): Promise<ServiceAnswer<RadioTracks>>
  playlistRadioTracksByPlaylistIdGet(playlistId: Id): Promise<ServiceAnswer<RadioTracks>>
  // Undefined when the service refuses.
  albumsRadioGet(stationKey: string): Promise<Track[] | undefined>
  albumTrackRatingGet(trackId: Id): Promise<ServiceAnswer<{ rating: TrackRatingType | null }>>
  /**
   * Null is a valid rating to send, so the same call also takes a rating back.
   */
  albumTrackRatingPut(
    trackId: Id,
    rating: TrackRatingType | null,
  ): Promise<ServiceAnswer<{ rating: TrackRatingType | null }>>

  musicQuizzesGet(): Promise<ServiceAnswer<MusicQuizSummary[]>>
  musicQuizStart(quizCode: string, options?: MusicQuizOptions | null): Promise<ServiceAnswer<QuizAttempt>>
  musicQuizAnswer(attemptId: Id, answer: MusicQuizGuess): Promise<ServiceAnswer<QuizAnswer>>
  /**
   * The choices carry titles but no mark of the right one; that is learnt through musicQuizAnswer.
   */
  musicQuizMcChoices(
    attemptId: Id,
    questionId: string,
  ): Promise<ServiceAnswer<{ questionId: string; choices: { title: string }[] }>>
  musicQuizAutocomplete(attemptId: Id, query: MusicQuizTitleQuery): Promise<ServiceAnswer<MusicQuizSuggestions>>
  musicQuizFinish(attemptId: Id): Promise<ServiceAnswer<QuizResult>>
  musicQuizResultsGet(attemptId: Id): Promise<ServiceAnswer<QuizResult>>
  musicQuizRestart(attemptId: Id): Promise<ServiceAnswer<QuizAttempt>>
  musicQuizEditionDailyCurrentGet(): Promise<ServiceAnswer<QuizEdition>>
  musicQuizEditionWeeklyCurrentGet(): Promise<ServiceAnswer<QuizEdition>>
  musicQuizEditionPersonalWeeklyCurrentGet(): Promise<ServiceAnswer<QuizEdition>>
  /**
   * Unlike musicQuizStart, the edition starts take neither a code nor options.
   */
  musicQuizEditionDailyStart(): Promise<ServiceAnswer<QuizAttempt>>
  musicQuizEditionWeeklyStart(): Promise<ServiceAnswer<QuizAttempt>>
  musicQuizEditionPersonalWeeklyStart(): Promise<ServiceAnswer<QuizAttempt>>
  /**
   * Goes by the edition id, where musicQuizAutocomplete needs an attempt.
   */
  musicQuizEditionAutocomplete(editionId: Id, query: MusicQuizTitleQuery): Promise<ServiceAnswer<MusicQuizSuggestions>>
}

export type RadioScope = 'system' | 'all'

export interface AlbumRequest {
  url: string
  status: 'PENDING' | 'FULFILLED' | 'REJECTED'
}

export interface MusicQuizOptions {
  questionCount?: number
  /**
   * In milliseconds, like elapsedMs in a guess: half a minute is 30000.
   */
  timeLimitMs?: number
}

export interface MusicQuizGuess {
  questionId: string
  guess: string
  elapsedMs: number
  // Asks whether the guess is right without recording it.
  checkOnly?: boolean
}

export interface MusicQuizTitleQuery {
  q: string
  limit?: number
}

export interface MusicQuizSuggestions {
  /**
   * meta is untyped, so narrow it before use.
   */
  suggestions: { id: Id; title: string; meta?: unknown }[]
}
