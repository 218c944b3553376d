// What the instruments are made of: random numbers, waves, filters, and a stereo track to put sounds on.

export const RATE = 44_100
export const tau = 2 * Math.PI
export const midiHz = (note) => 440 * 2 ** ((note - 69) / 12)
export const decibels = (db) => 10 ** (db / 20)

/** The same numbers for the same seed, so that the files come out the same each time. From 0 to 1. */
export function randomCreate(seed) {
  let state = seed
  return () => {
    state = (state + 0x6d2b79f5) | 0
    let value = Math.imul(state ^ (state >>> 15), 1 | state)
    value = (value + Math.imul(value ^ (value >>> 7), 61 | value)) ^ value
    return ((value ^ (value >>> 14)) >>> 0) / 4294967296
  }
}

/** A bell that is struck at 0 seconds: the higher an overtone, the sooner it fades. */
export const bellAt = (hz, t) =>
  [1, 2.01, 3.02, 5.4].reduce(
    (sum, part, order) =>
      sum + (0.13 / (order + 1) ** 1.4) * Math.sin(tau * hz * part * t) * Math.exp(-t * (1.9 + order * 2.4)),
    0,
  ) * Math.min(1, t / 0.004)

export const trackCreate = (seconds) => {
  const length = Math.round(seconds * RATE)
  return [new Float32Array(length), new Float32Array(length)]
}

/**
 * Puts a sound on a track. `sampleGet` is asked for each sample in turn. Every sound begins and ends softly, so none
 * clicks. `pan` goes from -1 (left) to 1.
 */
export function soundAdd(
  track,
  { startSec, seconds, gain = 1, pan = 0, attackSec = 0.002, releaseSec = 0.02 },
  sampleGet,
) {
  const start = Math.max(0, Math.round(startSec * RATE))
  const length = Math.min(Math.round(seconds * RATE), track[0].length - start)
  const attack = Math.max(1, attackSec * RATE)
  const release = Math.max(1, releaseSec * RATE)
  const leftGain = gain * Math.cos(((pan + 1) * Math.PI) / 4)
  const rightGain = gain * Math.sin(((pan + 1) * Math.PI) / 4)
  for (let at = 0; at < length; at++) {
    const edge = Math.min(1, at / attack, (length - at) / release)
    const sample = sampleGet(at) * edge * edge * (3 - 2 * edge)
    track[0][start + at] += sample * leftGain
    track[1][start + at] += sample * rightGain
  }
}

const WAVE_LENGTH = 2048
const waves = new Map()

/**
 * One period of a sawtooth as the sum of its overtones. They fade above `brightHz`, and there are none that the sample
 * rate could not hold.
 */
function sawWaveGet(hz, brightHz) {
  const key = `${Math.round(hz * 4)} ${Math.round(brightHz)}`
  if (waves.has(key)) return waves.get(key)
  const wave = new Float32Array(WAVE_LENGTH + 1)
  const count = Math.min(200, Math.floor(Math.min(16_000, brightHz * 6) / hz))
  for (let order = 1; order <= Math.max(1, count); order++) {
    const gain = 0.6 / order / (1 + ((order * hz) / brightHz) ** 4) ** 0.5
    for (let at = 0; at <= WAVE_LENGTH; at++) wave[at] += gain * Math.sin((tau * order * at) / WAVE_LENGTH)
  }
  waves.set(key, wave)
  return wave
}

/** Answers the next sample with each call. */
export function sawCreate(hz, brightHz, phase = 0) {
  const wave = sawWaveGet(hz, brightHz)
  const step = (hz / RATE) * WAVE_LENGTH
  let at = phase * WAVE_LENGTH
  return () => {
    const index = at | 0
    const sample = wave[index] + (wave[index + 1] - wave[index]) * (at - index)
    at += step
    if (at >= WAVE_LENGTH) at -= WAVE_LENGTH
    return sample
  }
}

/** A filter of second order, as a function from each sample to the filtered one. */
export function filterCreate(kind, hz, { q = Math.SQRT1_2, db = 0 } = {}) {
  const angle = (tau * hz) / RATE
  const cos = Math.cos(angle)
  const alpha = Math.sin(angle) / (2 * q)
  const a = 10 ** (db / 40)
  const root = 2 * Math.sqrt(a) * alpha
  const [b0, b1, b2, a0, a1, a2] = {
    low: () => [(1 - cos) / 2, 1 - cos, (1 - cos) / 2, 1 + alpha, -2 * cos, 1 - alpha],
    high: () => [(1 + cos) / 2, -1 - cos, (1 + cos) / 2, 1 + alpha, -2 * cos, 1 - alpha],
    band: () => [alpha, 0, -alpha, 1 + alpha, -2 * cos, 1 - alpha],
    peak: () => [1 + alpha * a, -2 * cos, 1 - alpha * a, 1 + alpha / a, -2 * cos, 1 - alpha / a],
    highShelf: () => [
      a * (a + 1 + (a - 1) * cos + root),
      -2 * a * (a - 1 + (a + 1) * cos),
      a * (a + 1 + (a - 1) * cos - root),
      a + 1 - (a - 1) * cos + root,
      2 * (a - 1 - (a + 1) * cos),
      a + 1 - (a - 1) * cos - root,
    ],
  }[kind]()
  let [x1, x2, y1, y2] = [0, 0, 0, 0]
  return (x) => {
    const y = (b0 * x + b1 * x1 + b2 * x2 - a1 * y1 - a2 * y2) / a0
    x2 = x1
    x1 = x
    y2 = y1
    y1 = y
    return y
  }
}
