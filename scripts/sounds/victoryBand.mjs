// What the band plays in the victory song: guitar, bass, strings, drums and bells.
import { bassPlay, bellStrike, drumHit, stringPluck, stringsHold } from './band.mjs'
import { filterCreate, RATE, randomCreate, soundAdd } from './synth.mjs'
import { partAt, timeHuman, voicings } from './victoryParts.mjs'
import {
  CHORD_CHANGES,
  CHORUSES,
  chordAt,
  END,
  hookAt,
  LAST_BAR,
  LAST_CHORUS,
  noteOf,
  SONG_SEC,
  TONIC,
  timeOf,
} from './victoryScore.mjs'

/**
 * One stream of numbers serves all players below. Each draw moves it on, so calling the players in
 * another order, or adding a single draw, changes the timing, force and noise of whatever is
 * played afterwards.
 */
const random = randomCreate(27)

/** A place for each sixteenth of a bar: "X" is hit hard, "x" less, "o" softly. */
// biome-ignore format: a table, a beat a row.
const BEATS = {
  stomps: { stomp: 'X.......x.......', clap: '............o...', shaker: 'o.o.x.o.o.o.x.o.' },
  verse: { kick: 'X.....x.x.......', clap: '....x.......x...', shaker: 'o.o.x.o.o.o.x.oo' },
  chorus: { kick: 'X...x..xX...x...', snare: '....X.......X...', clap: '....x.......x...', tambourine: 'x.o.X.o.x.o.X.o.' },
  lastChorus: { kick: 'X...X..xX...X.x.', snare: '....X.......X..o', clap: '....X.......X...', tambourine: 'xoooXoooxoooXooo', stomp: 'x.......x.......' },
  bridge: { kick: 'X...............', tambourine: '....o.......o...', timpani: 'o...............' },
  dark: { timpani: '......X.........', stomp: '......X.........' },
  heart: { stomp: 'x..o............' },
  rising: { kick: 'X...X...X...X...', snare: 'o.o.o.o.o.o.o.o.', shaker: 'x.x.x.x.x.x.x.x.' },
  breath: { snare: 'x.x.x.x.X.......', tomLow: '........X.......' },
  roll: { timpani: 'oooooooooxxxxxxx' },
  final: { kick: 'X...............', timpani: 'X...............', clap: 'X...............' },
}
/**
 * Factors on the gain of a drum. A sign that is not a key here, such as the dot, is a rest.
 */
const HITS = { X: 1, x: 0.72, o: 0.4 }
/** The second half of the bar before a new part. */
const FILL = { tomHigh: '........x.xx....', tomLow: '............x.xX', snare: '........o.o.x.x.' }
/**
 * Bars count from 0. In these, snare and clap keep just the first eight sixteenths of their
 * pattern, and FILL is played on top.
 */
const FILL_BARS = [7, 15, 33, 41, 49, 70, 74]
const CRASH_BARS = [4, 16, 34, 42, 50, 63, 67, 71, 75, 80]
/**
 * The bars that a swell leads into: it sounds before the bar and breaks off where the bar begins.
 */
const SWELL_BARS = [4, 16, 34, 50, 58, 63, 80]

const STRUM = [
  // The sixteenth, whether the hand goes down, and its force.
  [0, true, 1],
  [4, true, 0.75],
  [6, false, 0.55],
  [10, false, 0.7],
  [12, true, 0.8],
  [14, false, 0.6],
]
/** The order in which the strings are picked, an eighth each. */
const PICKED = [0, 2, 3, 4, 5, 4, 3, 2]

/**
 * Keeps the bass at MIDI note 43 or below: 43 stays, while 44 goes down an octave to 32.
 */
const bassNoteOf = ({ bass }) => {
  const note = TONIC - 24 + bass
  return note > 43 ? note - 12 : note
}

/**
 * Each chord becomes six strings, which are then picked in eighths, strummed, or struck once for
 * the final chord. Parts without a guitar are skipped.
 */
export function guitarPlay(track, pan) {
  for (const change of CHORD_CHANGES) {
    const { guitar, force } = partAt(change.bar)
    if (!guitar) continue
    // The strings are the bass an octave up, the voicing, and the voicing's first note an octave
    // up. The voicing has to hold four notes, because strokes and PICKED reach for strings 0 to 5.
    const strings = [bassNoteOf(change) + 12, ...voicings.get(change)]
    // Has to come before the sorting, while index 1 is still the first note of the voicing.
    strings.push(strings[1] + 12)
    strings.sort((one, other) => one - other)
    const end = change.from + change.length
    const pluck = (sixteenth, string, delaySec, gain, until) => {
      // The length is measured from the shifted start, so a late pluck still ends 0.04 seconds
      // after `until`, just overlapping what follows.
      const startSec = timeHuman(random, change.bar, sixteenth, 0.003) + delaySec
      const seconds = timeOf(change.bar, until) + 0.04 - startSec
      const bright = 0.25 + 0.35 * force
      stringPluck(track, { startSec, seconds, note: strings[string], gain, pan, random, bright })
    }
    if (guitar === 'picked') {
      for (let at = change.from; at < end; at += 2) {
        // A chord opens on its lowest string, then follows PICKED by its place in the bar: a chord
        // from sixteenth 8 plays string 0, then at 10 PICKED[5], string 4. An odd `from` would
        // give a broken index.
        const string = at === change.from ? 0 : PICKED[(at / 2) % 8]
        pluck(at, string, 0, force * (0.8 + 0.3 * random()), Math.min(end, at + 8))
      }
      continue
    }
    // Strokes belong to the bar, not to the chord: one that lasts from 8 to 16 gets those at 10,
    // 12 and 14, and none at 8.
    const strokes = guitar === 'final' ? [[0, true, 1.1]] : STRUM.filter(([at]) => at >= change.from && at < end)
    for (const [index, [at, isDown, strength]] of strokes.entries()) {
      // A stroke rings until the next one or the end of the chord. The final one rings 20
      // sixteenths, a beat beyond its bar.
      const until = guitar === 'final' ? 20 : (strokes[index + 1]?.[0] ?? end)
      for (let order = 0; order < 6; order++) {
        const string = isDown ? order : 5 - order
        // The hand misses the low strings on its way up.
        if (!isDown && order > 3) continue
        // The last of six strings sounds 0.055 seconds after the first, or 0.225 in the final
        // chord.
        const spreadSec = guitar === 'final' ? 0.045 : 0.011
        pluck(at, string, order * spreadSec, 0.55 * force * strength * (0.85 + 0.3 * random()), until)
      }
    }
  }
}

/**
 * A held part gets one note for each chord, other parts get eighths.
 */
export function bassLinePlay(track) {
  for (const [index, change] of CHORD_CHANGES.entries()) {
    const { bass, force } = partAt(change.bar)
    if (!bass) continue
    const note = bassNoteOf(change)
    const play = (from, length, gain, pitch = note) => {
      const startSec = timeHuman(random, change.bar, from, 0.004)
      const seconds = timeOf(change.bar, from + length) - startSec
      bassPlay(track, { startSec, seconds, note: pitch, gain: gain * (0.6 + 0.4 * force) })
    }
    if (bass === 'held') {
      play(change.from, change.length, 1)
      continue
    }
    const upcoming = CHORD_CHANGES[index + 1]
    for (let at = 0; at < change.length; at += 2) {
      // The last eighth of a whole bar leads to the next chord.
      const isLeading = change.length === 16 && at === 14 && upcoming
      const goal = isLeading ? bassNoteOf(upcoming) : note
      // The leading note lies two semitones from its goal, on the side it comes from: from 36 to
      // 41 it is 39, from 36 to 33 it is 35. Otherwise the fourth eighth of each half bar jumps up
      // an octave.
      const pitch = isLeading && goal !== note ? goal + (goal > note ? -2 : 2) : note + (at % 8 === 6 ? 12 : 0)
      // 1.8 of 2 sixteenths leaves a small gap between notes.
      play(change.from + at, 1.8, at % 4 === 0 ? 1 : 0.78, pitch)
    }
  }
}

export function stringsPlay(track) {
  for (const change of CHORD_CHANGES) {
    const { strings, bright } = partAt(change.bar)
    // Strings swell slowly, so they start before their chord to be heard in time.
    const startSec = timeOf(change.bar, change.from) - (change.bar === 0 ? 0.85 : 0.06)
    // stringsHold adds half a second for the release, so neighbouring chords blend. In the last
    // bar the track's end cuts that off, and the fade moves forward with it.
    const seconds =
      change.bar === LAST_BAR ? SONG_SEC - startSec : timeOf(change.bar, change.from + change.length) - startSec
    const notes = voicings.get(change)
    stringsHold(track, {
      startSec,
      seconds,
      notes,
      gain: strings,
      bright,
      random,
      attackSec: change.bar === LAST_BAR ? 0.02 : 0.3,
    })
  }
}

export function drumsPlay(track) {
  const pans = { shaker: 0.45, tambourine: -0.4, clap: 0.12, tomHigh: -0.35, tomLow: 0.35 }
  // Each kind in BEATS and FILL needs a gain here, or its samples become NaN. One without a pan is
  // played in the middle.
  const gains = {
    kick: 0.85,
    stomp: 0.9,
    snare: 0.6,
    clap: 0.5,
    shaker: 0.34,
    tambourine: 0.26,
    tomHigh: 0.6,
    tomLow: 0.75,
    timpani: 0.7,
  }
  const patternPlay = (bar, kind, pattern, force) => {
    for (const [sixteenth, sign] of [...pattern].entries()) {
      if (!(sign in HITS)) continue
      const startSec = timeHuman(random, bar, sixteenth, kind === 'kick' ? 0.002 : 0.006)
      const gain = gains[kind] * HITS[sign] * force * (0.9 + 0.2 * random())
      drumHit(track, kind, { startSec, gain, pan: pans[kind], random })
    }
  }
  for (let bar = 0; bar <= LAST_BAR; bar++) {
    const { beat, force, from } = partAt(bar)
    const isFilled = FILL_BARS.includes(bar)
    for (const [kind, pattern] of Object.entries(BEATS[beat] ?? {}))
      patternPlay(
        bar,
        kind,
        isFilled && /snare|clap/.test(kind) ? pattern.slice(0, 8) : pattern,
        force * (beat === 'rising' ? 0.7 + 0.2 * (bar - from) : 1),
      )
    if (isFilled) for (const [kind, pattern] of Object.entries(FILL)) patternPlay(bar, kind, pattern, force)
    if (CRASH_BARS.includes(bar))
      drumHit(track, 'cymbal', { startSec: timeOf(bar), gain: 0.34 * force, pan: -0.2, random })
    if (SWELL_BARS.includes(bar)) drumHit(track, 'swell', { startSec: timeOf(bar), gain: 0.3, pan: 0.2, random })
  }
}

export function bellsPlay(track) {
  const strike = (bar, sixteenth, note, gain) =>
    bellStrike(track, { startSec: timeHuman(random, bar, sixteenth), note, gain, pan: (random() - 0.5) * 1.2 })
  // The melody of the chorus stands at the beginning, at the end, and sounds along in the choruses.
  for (const [bar, gain] of [
    [4, 0.7],
    [24, 0.6],
    [75, 1],
  ])
    for (const { bar: at, sixteenth, step } of hookAt(bar, bar === 24 ? 2 : 4).flat())
      strike(at, sixteenth, noteOf(step) + 12, gain)
  for (const bar of [CHORUSES[1], LAST_CHORUS])
    for (const { bar: at, sixteenth, step } of hookAt(bar, 8).flat())
      if (sixteenth % 4 === 0) strike(at, sixteenth, noteOf(step) + 12, bar === LAST_CHORUS ? 0.9 : 0.55)
  // Petals: figures that fall, from the moment in which the first ones do, and grow denser.
  for (let place = 55 * 16 + 9; place < 62 * 16; place += place < 58 * 16 ? 2 : 1) {
    // `place` counts sixteenths from the start of the song: 889 is bar 55, sixteenth 9.
    const [bar, sixteenth] = [Math.floor(place / 16), place % 16]
    const notes = voicings.get(chordAt(bar, sixteenth))
    // Eight steps fall through the four notes twice, the second time an octave lower. While
    // `place` moves by two, just notes 3 and 1 are heard, and from bar 58 on all four.
    const fall = (place - 9) % 8
    strike(bar, sixteenth, notes[3 - (fall % 4)] + (fall < 4 ? 24 : 12), 0.35 + 0.35 * random())
  }
  // "So ring every bell in the valley below."
  for (let bar = END; bar < END + 4; bar++)
    for (let sixteenth = 0; sixteenth < 16; sixteenth += 4)
      strike(bar, sixteenth, voicings.get(chordAt(bar, sixteenth))[(sixteenth / 4) % 4] + 24, 0.8)
  // The last chord runs up through all octaves.
  for (let at = 0; at < 9; at++)
    strike(LAST_BAR, at * 0.45, TONIC + 12 + [0, 4, 7][at % 3] + 12 * Math.floor(at / 3), 1)
}

/** Wind on the summit, before the first note and while the window is black. */
export function windBlow(track) {
  for (const [startSec, seconds, gain] of [
    [0, 7, 0.8],
    [134, 15, 1],
  ])
    for (const pan of [-0.8, 0.8]) {
      // Each side has its own filter, since a filter remembers its last samples.
      const filter = filterCreate('band', pan < 0 ? 520 : 690, { q: 1.6 })
      soundAdd(track, { startSec, seconds, gain, pan, attackSec: 0.5, releaseSec: 4 }, (at) => {
        // Swings between 0.2 and 1 in about 5.7 seconds. The sides are 3.2 radians apart, almost
        // half a turn, so one is loud while the other is soft.
        const gust = 0.6 + 0.4 * Math.sin((at / RATE) * 1.1 + pan * 2)
        return gust * filter(random() * 2 - 1)
      })
    }
}
