// The short sounds of a challenge, in the key and with the instruments of the victory song.
import { bassPlay, bellStrike, drumHit, stringPluck, stringsHold } from './band.mjs'
import { masterFinish, roomCreate, trackMix } from './mixing.mjs'
import { phraseSing } from './singer.mjs'
import { randomCreate, trackCreate } from './synth.mjs'
import { noteOf, TONIC } from './victoryScore.mjs'

const random = randomCreate(5)
const drum = (track, kind, startSec, gain = 1) => drumHit(track, kind, { startSec, gain, random })
const bells = (track, notes) => {
  for (const [startSec, step, gain = 1] of notes)
    bellStrike(track, { startSec, note: noteOf(step) + 12, gain: gain * 2, pan: (random() - 0.5) * 0.8 })
}
const strum = (track, startSec, steps, seconds, gain = 0.5) => {
  for (const pan of [-0.5, 0.5])
    for (const [order, step] of steps.entries())
      stringPluck(track, { startSec: startSec + order * 0.012, seconds, note: noteOf(step), gain, pan, random })
}
const choir = (track, startSec, seconds, steps, syllable) => {
  for (const [at, step] of steps.entries())
    phraseSing(track, [{ startSec, seconds, note: noteOf(step), gain: 0.5, syllable }], {
      timbre: 'voice',
      seed: 60 + at,
      pan: at * 0.4 - 0.6,
      detune: 0.04 * (at % 2),
    })
}
const phrase = (track, timbre, notes, { raise = 0, gain = 1 } = {}) =>
  phraseSing(
    track,
    notes.map(([startSec, seconds, step]) => ({ startSec, seconds, note: noteOf(step) + raise, gain, syllable: 'a' })),
    { timbre, seed: 40 },
  )

/** By the names of their files. */
const CUES = {
  /** Ready: two stamps of the foot and a whistle that asks. */
  'stage-start': {
    seconds: 1.1,
    play(track) {
      drum(track, 'stomp', 0.01)
      drum(track, 'stomp', 0.16, 0.8)
      drum(track, 'clap', 0.32, 0.6)
      strum(track, 0.32, [1, 5, 8, 10], 0.7, 0.45)
      phrase(
        track,
        'whistle',
        [
          [0.02, 0.13, 5],
          [0.16, 0.13, 5],
          [0.31, 0.4, 8],
        ],
        { raise: 12, gain: 0.5 },
      )
    },
  },
  /** Cleared: the first three notes of the chorus, struck on bells. */
  'stage-success': {
    seconds: 2,
    play(track) {
      bells(track, [
        [0.01, 3],
        [0.15, 5],
        [0.29, 8, 1.2],
        [0.36, 10, 0.8],
        [0.43, 12, 0.8],
      ])
      strum(track, 0.29, [1, 5, 8, 10, 12], 1.5, 0.5)
      choir(track, 0.29, 0.9, [3, 5, 8], 'a')
      drum(track, 'kick', 0.29)
      drum(track, 'clap', 0.29, 0.5)
      drum(track, 'tambourine', 0.6, 0.4)
    },
  },
  /** Missed: a fiddle that slips off its note, and a thud. */
  'stage-fail': {
    seconds: 1.1,
    play(track) {
      phrase(
        track,
        'fiddle',
        [
          [0.01, 0.16, 4],
          [0.17, 0.16, 2],
          [0.34, 0.6, -1],
        ],
        { gain: 0.7 },
      )
      stringPluck(track, { startSec: 0.34, seconds: 0.75, note: noteOf(-1) - 12, gain: 0.9, pan: 0, random })
      drum(track, 'tomHigh', 0.17, 0.5)
      drum(track, 'tomLow', 0.34, 1)
    },
  },
  /** Game over: bells that go down step by step into the minor chord, and a choir that hums it. */
  gameover: {
    seconds: 3.5,
    play(track) {
      bells(track, [
        [0.02, 10, 0.8],
        [0.42, 8, 0.8],
        [0.82, 6, 0.8],
        [1.3, 3, 1],
      ])
      choir(track, 0.02, 1.2, [4, 6, 8], 'o')
      choir(track, 1.3, 1.5, [-1, 1, 3], 'u')
      stringsHold(track, {
        startSec: 1.25,
        seconds: 1.6,
        notes: [-1, 3, 6].map(noteOf),
        gain: 0.3,
        bright: 700,
        random,
      })
      drum(track, 'timpani', 0.02, 0.6)
      drum(track, 'timpani', 1.3, 0.9)
    },
  },
  /** Results: the whole band in three chords, and the bells run up. */
  'stage-results': {
    seconds: 4.2,
    play(track) {
      const chords = [
        [0.01, [4, 8, 11, 13], 0.42, 5],
        [0.42, [5, 9, 12, 14], 0.42, 7],
        [0.83, [1, 5, 8, 10, 12], 2.9, 0],
      ]
      for (const [startSec, steps, seconds, bass] of chords) {
        strum(track, startSec, steps, seconds, 0.5)
        bassPlay(track, { startSec, seconds: Math.min(1.8, seconds), note: TONIC - 24 + bass, gain: 0.6 })
        choir(track, startSec, Math.min(2, seconds), steps.slice(0, 3), 'a')
        drum(track, 'kick', startSec)
        drum(track, 'clap', startSec, 0.6)
      }
      drum(track, 'snare', 0.62, 0.5)
      drum(track, 'snare', 0.73, 0.7)
      drum(track, 'cymbal', 0.83, 0.35)
      bells(
        track,
        Array.from({ length: 7 }, (_, at) => [0.83 + at * 0.1, [8, 10, 12][at % 3] + 7 * Math.floor(at / 3), 0.8]),
      )
    },
  },
}

/** Each with its name. All are equally loud. */
export const challengeCuesCreate = () =>
  Object.entries(CUES).map(([name, { seconds, play }]) => {
    const cue = trackCreate(seconds)
    play(cue)
    trackMix(cue, roomCreate(cue, { seconds: 1.1 }), 0.22)
    masterFinish(cue, { lufs: -18, fadeSec: seconds / 4 })
    return [name, cue]
  })
