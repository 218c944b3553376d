import { shuffled } from '../../../common/lists/shuffled'
import type { Id, Track } from '../../../common/records'

export type LoopMode = 'none' | 'one' | 'all'

/** What the music player plays, in order. The functions below answer a new queue and leave the old one as it was. */
export interface PlayQueue {
  tracks: Track[]
  /** Of the current track. 0 also when the queue is empty. */
  index: number
  loopMode: LoopMode
  /** The order from before shuffling, or null while the queue is not shuffled. */
  unshuffled: Track[] | null
}

export const QUEUE_EMPTY: PlayQueue = { tracks: [], index: 0, loopMode: 'none', unshuffled: null }

export const queueTracksAdd = (queue: PlayQueue, added: Track[]): PlayQueue => ({
  ...queue,
  tracks: [...queue.tracks, ...added],
  // Tracks added to a shuffled queue also go into its old order, or switching shuffle off would lose them.
  unshuffled: queue.unshuffled && [...queue.unshuffled, ...added],
})

/** A radio can play a track twice, so all entries with this id go. */
export function queueTrackRemove(queue: PlayQueue, trackId: Id): PlayQueue {
  const tracks = queue.tracks.filter(({ id }) => id !== trackId)
  const removedBefore = queue.tracks.slice(0, queue.index).filter(({ id }) => id === trackId).length
  return { ...queue, tracks, index: Math.max(0, Math.min(queue.index - removedBefore, tracks.length - 1)) }
}

/** Forwards or backwards, round and round. */
export const queueStep = (queue: PlayQueue, step: 1 | -1): PlayQueue => ({
  ...queue,
  index: (queue.index + step + queue.tracks.length) % Math.max(1, queue.tracks.length),
})

/** Shuffles the queue, or puts it back in order. */
export const queueShuffleToggle = (queue: PlayQueue): PlayQueue => ({
  ...queue,
  tracks: queue.unshuffled ?? shuffled(queue.tracks),
  index: 0,
  unshuffled: queue.unshuffled ? null : queue.tracks,
})
