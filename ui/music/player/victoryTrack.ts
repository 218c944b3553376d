import type { Track } from '../../../common/records'

/** The song of the show at the end of a campaign. It plays alone, and its file is part of the program. */
export const VICTORY_TRACK: Track = {
  id: 'summit-trials-victory-song',
  title: 'Summit Trials Victory',
  trackNumber: 1,
  duration: 0,
  file: '/sounds/challenges/victory-song.mp3',
  urlThumb: null,
  urlVideoPreview: null,
  // The song belongs to no game, so its album lacks the fields of one.
  album: { id: 'summit-trials-victory-album', title: 'Summit Trials' } as Track['album'],
}

export const isVictoryTrack = (track: Track | null): boolean => track?.id === VICTORY_TRACK.id
