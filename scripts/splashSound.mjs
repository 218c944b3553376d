// node scripts/splashSound.mjs: writes the sound of the TV mode's splash, a swell that opens into a chord of bells.
import { join } from 'node:path'
import { root } from './prepare.mjs'
import { wavWrite } from './sounds/soundFiles.mjs'
import { bellAt, midiHz, tau } from './sounds/synth.mjs'

const RATE = 32_000
const SECONDS = 3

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
  add(0.72 + at * 0.07, (t) => bellAt(midiHz(note), t))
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
for (const [at, sample] of samples.entries()) {
  const fade = Math.min(1, (samples.length - at) / (0.5 * RATE))
  samples[at] = (sample / peak) * fade * 0.85
}
wavWrite(join(root, 'ui/public/sounds/splash.wav'), [samples], RATE)
