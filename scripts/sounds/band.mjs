// Instruments that are struck, plucked or held: guitar, bass, strings, bells and drums.
import { bellAt, filterCreate, midiHz, RATE, sawCreate, soundAdd, tau } from './synth.mjs'

/** A string that is plucked and rings until `seconds` are over: a short noise goes round and loses its heights. */
export function stringPluck(track, { startSec, seconds, note, gain, pan, random, bright = 0.5, ringSec = 2.4 }) {
  const hz = midiHz(note)
  const dull = 0.32
  const period = RATE / hz - dull
  const size = Math.floor(period - 0.2)
  const rest = period - size
  const allpass = (1 - rest) / (1 + rest)
  const line = new Float64Array(size)
  let smooth = 0
  for (let at = 0; at < size; at++) {
    smooth += (random() * 2 - 1 - smooth) * bright
    line[at] = smooth
  }
  // Plucked at a sixth of the string: overtones that stand still there are missing.
  const place = Math.floor(size / 6)
  const plucked = line.map((sample, at) => sample - 0.8 * line[(at + place) % size])
  const middle = plucked.reduce((sum, sample) => sum + sample, 0) / size
  for (let at = 0; at < size; at++) line[at] = plucked[at] - middle
  const loss = 10 ** (-3 / (ringSec * hz))
  let index = 0
  let heardBefore = 0
  let inBefore = 0
  let outBefore = 0
  soundAdd(track, { startSec, seconds, gain, pan, attackSec: 0.001, releaseSec: 0.03 }, () => {
    const heard = line[index]
    const lowered = loss * ((1 - dull) * heard + dull * heardBefore)
    heardBefore = heard
    outBefore = allpass * (lowered - outBefore) + inBefore
    inBefore = lowered
    line[index] = outBefore
    index = index + 1 === size ? 0 : index + 1
    return heard
  })
}

/** Its attack is bright, and what rings on is dark. */
export function bassPlay(track, { startSec, seconds, note, gain }) {
  const hz = midiHz(note)
  const dark = sawCreate(hz, 240)
  const bright = sawCreate(hz, 1100)
  let fall = 1
  const step = Math.exp(-1 / (0.11 * RATE))
  let slow = 1
  const slowStep = Math.exp(-1 / (1.6 * RATE))
  soundAdd(track, { startSec, seconds, gain, attackSec: 0.006, releaseSec: 0.05 }, (at) => {
    fall *= step
    slow *= slowStep
    const body = Math.sin((tau * hz * at) / RATE)
    return Math.tanh(1.3 * slow * (0.5 * body + dark() * (1 - fall * 0.6) + bright() * (0.12 + 0.6 * fall)))
  })
}

/** Three players for each note, who are never quite in tune, spread over the stage. */
export function stringsHold(track, { startSec, seconds, notes, gain, bright, random, attackSec = 0.35 }) {
  for (const note of notes)
    for (const player of [-1, 0, 1]) {
      const hz = midiHz(note + player * 0.07 + (random() - 0.5) * 0.03)
      soundAdd(
        track,
        {
          startSec,
          seconds: seconds + 0.5,
          gain: gain * 0.3,
          pan: player * 0.75,
          attackSec,
          releaseSec: 0.55,
        },
        sawCreate(hz, bright, random()),
      )
    }
}

export function bellStrike(track, { startSec, note, gain, pan = 0, seconds = 3 }) {
  const hz = midiHz(note)
  soundAdd(track, { startSec, seconds, gain, pan, attackSec: 0.001, releaseSec: 0.4 }, (at) => bellAt(hz, at / RATE))
}

/** A drum is a tone that falls from `fromHz` to `hz`, and a noise around `noiseHz`. */
const DRUMS = {
  kick: { hz: 48, fromHz: 170, dropSec: 0.028, toneSec: 0.16, tone: 1, noiseHz: 3200, noiseSec: 0.006, noise: 0.5 },
  stomp: { hz: 62, fromHz: 120, dropSec: 0.03, toneSec: 0.11, tone: 0.8, noiseHz: 420, noiseSec: 0.05, noise: 1 },
  snare: { hz: 185, fromHz: 300, dropSec: 0.012, toneSec: 0.07, tone: 0.45, noiseHz: 2600, noiseSec: 0.1, noise: 1.1 },
  tomHigh: { hz: 150, fromHz: 230, dropSec: 0.05, toneSec: 0.2, tone: 0.8, noiseHz: 900, noiseSec: 0.02, noise: 0.4 },
  tomLow: { hz: 88, fromHz: 140, dropSec: 0.05, toneSec: 0.28, tone: 0.9, noiseHz: 600, noiseSec: 0.02, noise: 0.4 },
  timpani: { hz: 58.27, fromHz: 62, dropSec: 0.1, toneSec: 0.7, tone: 0.8, noiseHz: 300, noiseSec: 0.03, noise: 0.5 },
  clap: { noiseHz: 1500, noiseSec: 0.07, noise: 1.4, bursts: 4 },
  shaker: { noiseHz: 7800, noiseSec: 0.035, noise: 0.7, attackSec: 0.012 },
  tambourine: { noiseHz: 9200, noiseSec: 0.09, noise: 0.6 },
  cymbal: { noiseHz: 7200, noiseSec: 1.1, noise: 0.9, q: 0.35 },
  /** A cymbal that grows until it breaks off. */
  swell: { noiseHz: 6400, noiseSec: 1.1, noise: 0.9, q: 0.35, isReversed: true },
}

export function drumHit(track, kind, { startSec, gain, pan = 0, random }) {
  const { hz = 0, fromHz = 0, dropSec = 1, toneSec = 0.01, tone = 0, ...drum } = DRUMS[kind]
  const { noiseHz, noiseSec, noise, bursts = 1, attackSec = 0.0008, q = 0.8, isReversed = false } = drum
  const filter = filterCreate('band', noiseHz, { q })
  const seconds = Math.max(toneSec, noiseSec) * 5
  let phase = 0
  const noiseGainAt = (t) => {
    if (isReversed) return Math.exp((t - seconds) / (noiseSec * 0.7))
    // Several hands never clap at once.
    const burst = Math.min(bursts - 1, Math.floor(t / 0.011))
    return Math.exp(-(t - burst * 0.011) / (burst === bursts - 1 ? noiseSec : 0.005))
  }
  soundAdd(track, { startSec: isReversed ? startSec - seconds : startSec, seconds, gain, pan, attackSec }, (at) => {
    const t = at / RATE
    phase += (tau * (hz + (fromHz - hz) * Math.exp(-t / dropSec))) / RATE
    return tone * Math.sin(phase) * Math.exp(-t / toneSec) + noise * noiseGainAt(t) * filter(random() * 2 - 1)
  })
}
