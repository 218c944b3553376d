// node scripts/splashSound.mjs: writes the sound of the TV mode's splash, a swell that opens into a chord of bells.
import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { root } from './prepare.mjs'

const RATE = 32_000
const SECONDS = 3
const tau = 2 * Math.PI
const midiHz = (note) => 440 * 2 ** ((note - 69) / 12)

const samples = new Float64Array(RATE * SECONDS)
const add = (startsAt, toneGet) => {
  for (let at = Math.round(startsAt * RATE); at < samples.length; at++) samples[at] += toneGet(at / RATE - startsAt)
}

// The swell: low strings, slightly out of tune with each other, that grow until the logo stands.
for (const note of [33, 40, 45, 52]) {
  for (const detune of [0.997, 1, 1.004]) {
    const hz = midiHz(note) * detune
    add(0, (t) => {
      const loudness = Math.min(1, (t / 0.8) ** 2) * Math.exp(-Math.max(0, t - 0.8) * 1.3)
      const brightness = 0.25 + 0.35 * Math.min(1, t / 0.8)
      return 0.045 * loudness * (Math.sin(tau * hz * t) + brightness * Math.sin(tau * 2 * hz * t))
    })
  }
}
// The bells, one after the other, each with its overtones fading sooner.
for (const [at, note] of [69, 76, 81, 85, 88].entries()) {
  const hz = midiHz(note)
  add(
    0.72 + at * 0.07,
    (t) =>
      [1, 2.01, 3.02, 5.4].reduce(
        (sum, part, order) =>
          sum + (0.13 / (order + 1) ** 1.4) * Math.sin(tau * hz * part * t) * Math.exp(-t * (1.9 + order * 2.4)),
        0,
      ) * Math.min(1, t / 0.004),
  )
}
// A room around it.
for (const [delay, gain] of [
  [0.091, 0.28],
  [0.137, 0.22],
  [0.211, 0.16],
]) {
  const step = Math.round(delay * RATE)
  for (let at = step; at < samples.length; at++) samples[at] += gain * samples[at - step]
}

const peak = samples.reduce((highest, sample) => Math.max(highest, Math.abs(sample)), 0)
const data = Buffer.alloc(samples.length * 2)
for (const [at, sample] of samples.entries()) {
  const fade = Math.min(1, (samples.length - at) / (0.5 * RATE))
  data.writeInt16LE(Math.round((sample / peak) * fade * 0.85 * 32767), at * 2)
}
const header = Buffer.alloc(44)
header.write('RIFF', 0)
header.writeUInt32LE(36 + data.length, 4)
header.write('WAVEfmt ', 8)
header.writeUInt32LE(16, 16)
header.writeUInt16LE(1, 20)
header.writeUInt16LE(1, 22)
header.writeUInt32LE(RATE, 24)
header.writeUInt32LE(RATE * 2, 28)
header.writeUInt16LE(2, 32)
header.writeUInt16LE(16, 34)
header.write('data', 36)
header.writeUInt32LE(data.length, 40)
writeFileSync(join(root, 'ui/public/sounds/splash.wav'), Buffer.concat([header, data]))
