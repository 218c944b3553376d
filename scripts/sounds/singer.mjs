// Instruments that glide from note to note in one breath: voices, a whistle and a fiddle.
import { filterCreate, midiHz, RATE, randomCreate, soundAdd, tau } from './synth.mjs'

/** Where a mouth resonates, in Hz, and how loud each of these places is, in decibels. */
const VOWELS = {
  a: { hz: [780, 1250, 2800, 3700], db: [0, -8, -20, -27] },
  e: { hz: [520, 1900, 2700, 3500], db: [0, -13, -18, -28] },
  i: { hz: [350, 2200, 2900, 3700], db: [0, -15, -18, -27] },
  o: { hz: [500, 850, 2800, 3600], db: [0, -7, -22, -30] },
  u: { hz: [360, 750, 2600, 3600], db: [0, -11, -25, -33] },
}
const FORMANT_WIDTHS = [130, 170, 260, 320]

/** The hiss with which a syllable begins: its place in Hz, its length and its gain. */
const HISSES = {
  s: [7200, 0.09, 0.5],
  z: [6800, 0.06, 0.25],
  f: [6000, 0.07, 0.25],
  h: [1800, 0.06, 0.25],
  t: [5200, 0.03, 0.5],
  k: [2400, 0.035, 0.45],
  p: [1300, 0.025, 0.4],
}

/** How loud an overtone is, from its frequency, its order and the mouth at that moment. */
const TIMBRES = {
  voice: {
    overtones: 40,
    vibrato: 0.28,
    gainGet: (hz, _order, mouth) => {
      let sum = 0
      for (let place = 0; place < 4; place++) {
        const distance = (hz - mouth[place]) / FORMANT_WIDTHS[place]
        sum += mouth[place + 4] / (1 + distance * distance)
      }
      return sum + 0.012 / (1 + hz / 2500)
    },
  },
  whistle: { overtones: 2, vibrato: 0.2, gainGet: (_hz, order) => (order === 1 ? 0.8 : 0.03) },
  fiddle: {
    overtones: 30,
    vibrato: 0.22,
    // The body of the instrument favours some places and takes the edge off the heights.
    gainGet: (hz, order) =>
      ((0.55 / order) *
        (1 + 0.8 * Math.exp(-(((hz - 480) / 160) ** 2)) + 1.2 * Math.exp(-(((hz - 2400) / 700) ** 2)))) /
      (1 + (hz / 4800) ** 4),
  },
}

const BLOCK = 64
const smoothing = (seconds) => 1 - Math.exp(-BLOCK / RATE / seconds)

/**
 * Sings a phrase. Each note has `startSec`, `seconds`, `note` (of MIDI), `gain`, and for a voice its `syllable`, in which
 * the first vowel is sung. `size` is that of the singer's head.
 */
export function phraseSing(track, notes, { timbre, seed, gain = 1, pan = 0, detune = 0, size = 1, breath = 0.02 }) {
  const random = randomCreate(seed)
  const { overtones, vibrato, gainGet } = TIMBRES[timbre]
  const startSec = notes[0].startSec - 0.03
  const last = notes.at(-1)
  const seconds = last.startSec + last.seconds + 0.25 - startSec
  const gains = new Float64Array(overtones + 1)
  const gainSteps = new Float64Array(overtones + 1)
  const mouth = new Float64Array(8)
  const hiss = filterCreate('band', timbre === 'voice' ? 3200 : midiHz(notes[0].note), { q: 1.2 })
  const vibratoHz = 5.2 + random() * 0.7
  let pitch = notes[0].note - 0.8
  let loudness = 0
  let drift = 0
  let phase = random()
  let vibratoPhase = random()
  let phaseStep = 0
  let next = 0

  const blockStart = (t) => {
    while (next < notes.length && notes[next].startSec <= t) next++
    const note = notes[Math.max(0, next - 1)]
    const since = t - note.startSec
    const isHeld = since >= 0 && since < note.seconds
    // A closed mouth before each syllable keeps repeated notes apart.
    const closing = next < notes.length ? Math.min(1, Math.max(0, (notes[next].startSec - t) / 0.035)) : 1
    const opening = Math.min(1, Math.max(0, since / 0.05))
    const target = isHeld ? note.gain * (0.45 + 0.55 * Math.min(closing, opening)) * (1 - 0.12 * Math.min(1, since)) : 0
    loudness += (target - loudness) * smoothing(isHeld ? 0.014 : 0.045)
    pitch += (note.note - pitch) * smoothing(0.022)
    drift += (random() - 0.5) * 0.012 - drift * 0.01
    vibratoPhase += (vibratoHz * BLOCK) / RATE
    const swing = vibrato * Math.min(1, Math.max(0, since - 0.18) / 0.35) * Math.sin(tau * vibratoPhase)
    const hz = midiHz(pitch + detune + drift + swing)
    phaseStep = hz / RATE
    if (timbre === 'voice') {
      const vowel = VOWELS[/[aeiou]/.exec(note.syllable)[0]]
      const speed = mouth[0] ? smoothing(0.028) : 1
      for (let place = 0; place < 4; place++) {
        // On high notes singers open the mouth until it resonates with the note itself.
        const placeHz = Math.max(vowel.hz[place] * size, place === 0 ? hz * 1.02 : 0)
        mouth[place] += (placeHz - mouth[place]) * speed
        mouth[place + 4] += (10 ** (vowel.db[place] / 20) - mouth[place + 4]) * speed
      }
    }
    const count = Math.floor(11_000 / hz)
    // A low note has more overtones that can be heard, and would be louder than a high one.
    const level = loudness * (hz / 400) ** 0.6
    for (let order = 1; order <= overtones; order++) {
      const wanted = order <= count ? level * gainGet(order * hz, order, mouth) : 0
      gainSteps[order] = (wanted - gains[order]) / BLOCK
    }
  }

  soundAdd(track, { startSec, seconds, gain, pan, attackSec: 0.005 }, (at) => {
    if (at % BLOCK === 0) blockStart(startSec + at / RATE)
    phase += phaseStep
    if (phase >= 1) phase -= 1
    // All overtones from one sine and one cosine: sin(n+1) = 2 cos(1) sin(n) - sin(n-1).
    const doubled = 2 * Math.cos(tau * phase)
    let before = 0
    let sine = Math.sin(tau * phase)
    let sum = 0
    for (let order = 1; order <= overtones; order++) {
      gains[order] += gainSteps[order]
      sum += gains[order] * sine
      const after = doubled * sine - before
      before = sine
      sine = after
    }
    return sum + breath * loudness * hiss(random() * 2 - 1)
  })
  if (timbre === 'voice') for (const note of notes) hissAdd(track, note, { random, gain, pan })
}

function hissAdd(track, { startSec, syllable, gain: noteGain }, { random, gain, pan }) {
  const [hz, seconds, hissGain] = HISSES[syllable[0]] ?? []
  if (!hz) return
  const filter = filterCreate('band', hz, { q: 1.1 })
  soundAdd(
    track,
    {
      startSec: startSec - seconds * 0.8,
      seconds,
      gain: gain * noteGain * hissGain * 0.16,
      pan,
      attackSec: seconds * 0.3,
      releaseSec: seconds * 0.5,
    },
    () => filter(random() * 2 - 1),
  )
}
