import type { StoreApi } from 'zustand'
import type { TrackRatingType } from '../../../common/enumerations'
import type { Id, Track } from '../../../common/records'
import { serviceAnswerOrThrow } from '../../../common/serviceAnswer'
import { achievementsEvaluationSchedule } from '../../state/achievements/usageEvents'
import { uiLogAdd } from '../../state/log/uiLog'

export interface TrackRatingState {
  playlistCurrentTrack: Track | null
  playlistCurrentTrackUserRating: TrackRatingType | null
  playlistCurrentTrackRatingIsUpdating: boolean
}

/** Keeps the rating of the current track in the store up to date as the tracks change. */
export function trackRatingFollow({ getState, setState, subscribe }: StoreApi<TrackRatingState>): void {
  subscribe(async ({ playlistCurrentTrack: track }, { playlistCurrentTrack: trackBefore }) => {
    if (track?.id === trackBefore?.id) return
    setState({ playlistCurrentTrackUserRating: null })
    if (!track?.id) return
    const isCurrent = () => getState().playlistCurrentTrack?.id === track.id
    try {
      const answer = serviceAnswerOrThrow(await ipc.apiVantor.albumTrackRatingGet(track.id))
      if (isCurrent()) setState({ playlistCurrentTrackUserRating: answer?.rating ?? null })
    } catch (error) {
      if (isCurrent()) ratingFailureLog('load', track.id, error)
    }
  })
}

/** Rates the current track. The rating that it has already is taken back. */
export async function trackRatingUpdate(
  { getState, setState }: Pick<StoreApi<TrackRatingState>, 'getState' | 'setState'>,
  pressed: TrackRatingType,
): Promise<void> {
  const { playlistCurrentTrack: track, playlistCurrentTrackUserRating: ratingBefore } = getState()
  if (!track?.id) return
  const isCurrent = () => getState().playlistCurrentTrack?.id === track.id
  const rating = pressed === ratingBefore ? null : pressed
  setState({ playlistCurrentTrackUserRating: rating, playlistCurrentTrackRatingIsUpdating: true })
  try {
    const answer = serviceAnswerOrThrow(await ipc.apiVantor.albumTrackRatingPut(track.id, rating))
    if (isCurrent()) setState({ playlistCurrentTrackUserRating: answer?.rating ?? null })
    if (answer?.rating) achievementsEvaluationSchedule()
  } catch (error) {
    if (isCurrent()) setState({ playlistCurrentTrackUserRating: ratingBefore })
    ratingFailureLog('update', track.id, error)
  } finally {
    setState({ playlistCurrentTrackRatingIsUpdating: false })
  }
}

const ratingFailureLog = (what: 'load' | 'update', trackId: Id, error: unknown) =>
  uiLogAdd('error', `[AudioPlayer] track rating ${what} ${trackId}\n${error instanceof Error ? error.message : error}`)
