// Who sings in the victory song, and who whistles and fiddles.
import { phraseSing } from './singer.mjs'
import { randomCreate } from './synth.mjs'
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
  notesRead,
  SOLO,
  SONG_SEC,
  SUNG_LINES,
  TONIC,
  timeOf,
} from './victoryScore.mjs'

const random = randomCreate(49)

const phraseOf = (notes, { raise = 0, gain = 1, spreadSec = 0.008 } = {}) =>
  notes.map(({ syllable, step, bar, sixteenth, length }) => {
    const startSec = timeHuman(random, bar, sixteenth, spreadSec)
    const seconds = timeOf(bar, sixteenth + length) - startSec - 0.02
    return { startSec, seconds, syllable, note: noteOf(step) + raise, gain: gain * (sixteenth % 8 === 0 ? 1 : 0.88) }
  })

/** The nearest note of the chord that lies at least a third away, so that a second voice never clashes. */
function harmonyOf(notes, direction) {
  return notes.map((note) => {
    const { tones } = chordAt(note.bar, note.sixteenth)
    const choices = [2, 3, 4, 5].map((away) => note.step + direction * away)
    const step = choices.find((choice) => tones.includes((noteOf(choice) - TONIC + 120) % 12))
    return { ...note, step: step ?? choices[0] }
  })
}

const isChorus = (bar) => CHORUSES.some((from) => bar >= from && bar < from + 8)

export function leadSing(track) {
  for (const [at, line] of SUNG_LINES.entries()) {
    const { bar } = line[0]
    const gain = 0.6 + 0.4 * partAt(bar).force
    // In the last chorus the lead rises above the melody, which the others go on singing.
    const notes = bar >= LAST_CHORUS && bar < END ? harmonyOf(line, 1) : line
    phraseSing(track, phraseOf(notes, { gain }), { timbre: 'voice', seed: 100 + at, breath: 0.03 })
    const doubled = phraseOf(notes, { gain: gain * 0.4, spreadSec: 0.016 })
    if (isChorus(bar) || bar >= END)
      phraseSing(track, doubled, { timbre: 'voice', seed: 300 + at, pan: 0.3, detune: 0.07, size: 1.04 })
  }
}

export function othersSing(track) {
  for (const [at, line] of SUNG_LINES.entries()) {
    const { bar } = line[0]
    // During the first line the show lights two cards at once, so two more voices sing it.
    if (!partAt(bar).isSungByAll && at > 0) continue
    const below = harmonyOf(line, -1)
    const singers = [
      [below, -0.65, 0, 1.05],
      [below, 0.65, -0.06, 0.97],
    ]
    if (isChorus(bar) && bar >= CHORUSES[1]) singers.push([line, -0.35, 0.05, 0.94], [line, 0.4, -0.04, 1.07])
    if (bar >= LAST_CHORUS)
      singers.push([line, 0.1, 0.03, 0.86], [line.map((note) => ({ ...note, step: note.step - 7 })), -0.15, 0, 0.84])
    for (const [singer, [notes, pan, detune, size]] of singers.entries())
      phraseSing(track, phraseOf(notes, { spreadSec: 0.018 }), {
        timbre: 'voice',
        seed: 500 + at * 8 + singer,
        gain: 0.6,
        pan,
        detune,
        size,
      })
  }
}

/** A choir on one vowel: where nobody sings words, and behind the choruses. */
export function choirSing(track) {
  for (const change of CHORD_CHANGES) {
    const { bar, from, length } = change
    const isHeard = bar < 1 || isChorus(bar) || (bar >= 42 && bar < 62) || bar >= END
    if (!isHeard) continue
    const isDark = bar >= 50 && bar < 60
    for (const [singer, note] of voicings.get(change).entries()) {
      const startSec = timeOf(bar, from) - 0.05
      const seconds = (bar === LAST_BAR ? SONG_SEC - 0.4 : timeOf(bar, from + length)) - startSec
      const gain = partAt(bar).strings * (isDark ? 0.8 : 0.6)
      phraseSing(track, [{ startSec, seconds, note, gain, syllable: isDark ? 'u' : 'a' }], {
        timbre: 'voice',
        seed: 2000 + bar * 8 + from + singer,
        pan: [-0.7, 0.5, -0.3, 0.75][singer],
        detune: (random() - 0.5) * 0.12,
        size: 0.9 + 0.06 * singer,
      })
    }
  }
}

export function whistlePlay(track) {
  const melodies = [...hookAt(4), ...hookAt(24, 2), ...hookAt(75)]
  for (const [at, notes] of melodies.entries())
    phraseSing(track, phraseOf(notes, { raise: 24 }), { timbre: 'whistle', seed: 4000 + at, breath: 0.05, pan: 0.1 })
}

export function fiddlePlay(track) {
  for (const [at, notes] of SOLO.entries()) {
    phraseSing(track, phraseOf(notes), { timbre: 'fiddle', seed: 5000 + at, pan: -0.2, breath: 0.06 })
    const second = phraseOf(harmonyOf(notes, -1), { spreadSec: 0.014 })
    if (at >= 4) phraseSing(track, second, { timbre: 'fiddle', seed: 5100 + at, gain: 0.6, pan: 0.35, breath: 0.06 })
  }
  // Long notes that answer the last chorus.
  for (const [at, text] of [
    '- 12 16',
    '- 11 16',
    '- 10 16',
    '- 11 8, - 9 8',
    '- 12 16',
    '- 13 16',
    '- 11 8, - 9 8',
    '- 10 8, - 11 4, - 12 4',
  ].entries())
    phraseSing(track, phraseOf(notesRead(LAST_CHORUS + at, 0, text)), {
      timbre: 'fiddle',
      seed: 5200 + at,
      gain: 0.5,
      pan: -0.45,
      breath: 0.05,
    })
}
