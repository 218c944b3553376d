// From single tracks to a finished recording: loudness, room, echo and a ceiling.
import { decibels, filterCreate, RATE, trackCreate } from './synth.mjs'

/** In LUFS, as EBU R 128 measures it: pauses do not count. */
export function loudnessGet(track) {
  const step = Math.round(RATE / 10)
  const parts = new Float64Array(Math.ceil(track[0].length / step))
  for (const samples of track) {
    const shelf = filterCreate('highShelf', 1500, { db: 4 })
    const lowCut = filterCreate('high', 38, { q: 0.5 })
    for (let at = 0; at < samples.length; at++) parts[Math.floor(at / step)] += lowCut(shelf(samples[at])) ** 2 / step
  }
  const blocks = []
  for (let at = 0; at + 4 <= parts.length; at++)
    blocks.push((parts[at] + parts[at + 1] + parts[at + 2] + parts[at + 3]) / 4)
  const lufs = (power) => -0.691 + 10 * Math.log10(power)
  const mean = (values) => values.reduce((sum, value) => sum + value, 0) / Math.max(1, values.length)
  const heard = blocks.filter((power) => lufs(power) > -70)
  const gate = mean(heard) / 10
  return lufs(mean(heard.filter((power) => power > gate)))
}

export function trackScale(track, gain) {
  for (const samples of track) for (let at = 0; at < samples.length; at++) samples[at] *= gain
}

export function trackMix(into, track, gain) {
  for (const [channel, samples] of track.entries())
    for (let at = 0; at < samples.length; at++) into[channel][at] += gain * samples[at]
}

/** Eight echoes that feed each other, and lose their heights as in a hall of wood. */
export function roomCreate(track, { seconds = 2.2, dampingHz = 4200 } = {}) {
  const length = track[0].length
  const result = trackCreate(length / RATE)
  const sizes = [1433, 1601, 1867, 2053, 2251, 2399, 2617, 2797]
  const lines = sizes.map((size) => new Float32Array(size))
  const gains = sizes.map((size) => 10 ** ((-3 * size) / RATE / seconds))
  const damping = Math.exp((-2 * Math.PI * dampingHz) / RATE)
  const places = new Int32Array(8)
  const dull = new Float64Array(8)
  const lowCuts = [filterCreate('high', 180), filterCreate('high', 180)]
  const early = Math.round(0.018 * RATE)
  for (let at = early; at < length; at++) {
    let sum = 0
    for (let line = 0; line < 8; line++) {
      const heard = lines[line][places[line]] * gains[line]
      dull[line] = heard + (dull[line] - heard) * damping
      sum += dull[line]
    }
    const shared = sum / 4
    let left = 0
    let right = 0
    for (let line = 0; line < 8; line++) {
      const isLeft = line % 2 === 0
      const sign = line % 4 < 2 ? 1 : -1
      if (isLeft) left += sign * dull[line]
      else right += sign * dull[line]
      lines[line][places[line]] = dull[line] - shared + track[isLeft ? 0 : 1][at - early] * 0.5
      places[line] = places[line] + 1 === sizes[line] ? 0 : places[line] + 1
    }
    result[0][at] = lowCuts[0](left)
    result[1][at] = lowCuts[1](right)
  }
  return result
}

/** Answers that go from side to side, each duller than the one before. */
export function echoCreate(track, delaySec) {
  const result = trackCreate(track[0].length / RATE)
  const delay = Math.round(delaySec * RATE)
  const filters = [filterCreate('low', 2600), filterCreate('low', 2600)]
  for (let at = delay; at < track[0].length; at++) {
    const before = at - delay
    result[0][at] = filters[0]((track[0][before] + track[1][before]) * 0.5 + result[1][before] * 0.38)
    result[1][at] = filters[1](result[0][before] * 0.7)
  }
  return result
}

/**
 * Brings a recording to a loudness, fades its last moments, and keeps its peaks below a ceiling by turning it down
 * shortly before them.
 */
export function masterFinish(track, { lufs, fadeSec, ceilingDb = -2.5 }) {
  trackScale(track, decibels(lufs - loudnessGet(track)))
  const ceiling = decibels(ceilingDb)
  const length = track[0].length
  const ahead = Math.round(0.004 * RATE)
  const release = 1 - Math.exp(-1 / (0.12 * RATE))
  const gains = new Float32Array(length).fill(1)
  for (let at = 0; at < length; at++) {
    const peak = Math.max(Math.abs(track[0][at]), Math.abs(track[1][at]))
    if (peak <= ceiling) continue
    const gain = ceiling / peak
    for (let before = Math.max(0, at - ahead); before <= at; before++) gains[before] = Math.min(gains[before], gain)
  }
  // A mean over the time ahead turns the steps into slopes that are down when the peak comes.
  let held = 1
  const recent = new Float32Array(ahead).fill(1)
  let sum = ahead
  for (let at = 0; at < length; at++) {
    held = Math.min(gains[at], held + (1 - held) * release)
    sum += held - recent[at % ahead]
    recent[at % ahead] = held
    const gain = (sum / ahead) * Math.min(1, (length - at) / (fadeSec * RATE))
    for (const samples of track) samples[at] *= gain
  }
}
