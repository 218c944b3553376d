import { type Random, randomCreate } from '../pictures/random'

// Small tunes in the manner of old sound chips: a lead, an accompaniment, a bass and a beat. The same seed gives the
// same tune, so no sound is ever stored.

const RATE = 22050
const HEADER_BYTES = 44
const FADE_SEC = 2

const SCALES = [
  [0, 2, 4, 5, 7, 9, 11],
  [0, 2, 3, 5, 7, 8, 10],
  [0, 2, 3, 5, 7, 9, 10],
]
/** Steps of the scale on which the four bars of a phrase stand. */
const PROGRESSIONS = [
  [0, 5, 3, 4],
  [0, 3, 4, 0],
  [5, 3, 0, 4],
  [0, 4, 5, 3],
  [0, 2, 3, 4],
]
const STEPS_PER_BAR = 8

/** One period of a wave as a table: looking it up is faster than computing millions of samples. */
const WAVE_LENGTH = 256
type Wave = Float32Array
const waveCreate = (valueAt: (phase: number) => number): Wave =>
  Float32Array.from({ length: WAVE_LENGTH }, (_, index) => valueAt(index / WAVE_LENGTH))
const pulse = (width: number) => waveCreate((phase) => (phase < width ? 1 : -1))
const triangle = waveCreate((phase) => 1 - 4 * Math.abs(phase - 0.5))

interface Note {
  startSec: number
  lengthSec: number
  frequency: number
  volume: number
  wave: Wave
}

function noteAdd(samples: Float32Array, { startSec, lengthSec, frequency, volume, wave }: Note) {
  const start = Math.round(startSec * RATE)
  const length = Math.min(Math.round(lengthSec * RATE), samples.length - start)
  const step = (WAVE_LENGTH * frequency) / RATE
  let phase = 0
  for (let index = 0; index < length; index++) {
    // A soft beginning and end keep the notes from clicking.
    const left = length - index
    const edge = index < 60 ? index / 60 : left < 200 ? left / 200 : 1
    samples[start + index]! += wave[phase | 0]! * volume * edge * (1 - (0.55 * index) / length)
    phase += step
    if (phase >= WAVE_LENGTH) phase -= WAVE_LENGTH
  }
}

function beatAdd(samples: Float32Array, startSec: number, isLow: boolean, random: Random) {
  const start = Math.round(startSec * RATE)
  const length = Math.min(RATE * (isLow ? 0.12 : 0.04), samples.length - start)
  for (let index = 0; index < length; index++) {
    const fall = (1 - index / length) ** 2
    const sound = isLow ? Math.sin(index * 0.02 * (0.4 + fall)) * 0.3 : (random.next() - 0.5) * 0.14
    samples[start + index]! += sound * fall
  }
}

/** Steps of the scale, null for a rest. Each bar begins on a note of its chord. */
function melodyCreate(random: Random, chords: number[]): (number | null)[] {
  let place = random.pick([0, 2, 4])
  return chords.flatMap((chord) =>
    Array.from({ length: STEPS_PER_BAR }, (_, step) => {
      if (step === 0) place = chord + random.pick([0, 2, 4])
      else if (random.next() < 0.34) return null
      else place += random.pick([-2, -1, -1, 1, 1, 2])
      place = Math.max(-2, Math.min(9, place))
      return place
    }),
  )
}

function tuneRender(seed: string, seconds: number): Float32Array {
  const random = randomCreate(seed)
  const samples = new Float32Array(seconds * RATE)
  const scale = random.pick(SCALES)
  const stepSec = 60 / random.between(92, 156) / 2
  const root = 220 * 2 ** (Math.floor(random.between(-5, 6)) / 12)
  const frequencyOf = (place: number) => {
    const octave = Math.floor(place / scale.length)
    return root * 2 ** (octave + scale[place - octave * scale.length]! / 12)
  }
  const phrases = [0, 1].map(() => {
    const chords = random.pick(PROGRESSIONS)
    return { chords, melody: melodyCreate(random, chords) }
  })
  const lead = pulse(random.pick([0.25, 0.5, 0.125]))
  const chime = pulse(0.5)
  const stepsPerPhrase = STEPS_PER_BAR * 4
  for (let step = 0; step * stepSec < seconds; step++) {
    const startSec = step * stepSec
    const phraseNumber = Math.floor(step / stepsPerPhrase)
    // A A B A, and the first time without the lead.
    const { chords, melody } = phrases[phraseNumber % 4 === 2 ? 1 : 0]!
    const inPhrase = step % stepsPerPhrase
    const inBar = step % STEPS_PER_BAR
    const chord = chords[Math.floor(inPhrase / STEPS_PER_BAR)]!
    const note = melody[inPhrase]
    const add = (place: number, octave: number, length: number, volume: number, wave: Wave) =>
      noteAdd(samples, {
        startSec,
        lengthSec: stepSec * length,
        frequency: frequencyOf(place) * octave,
        volume,
        wave,
      })
    if (note !== null && note !== undefined && phraseNumber > 0)
      add(note, 2, melody[inPhrase + 1] === null ? 1.9 : 0.95, 0.16, lead)
    add(chord + [0, 2, 4, 2][inBar % 4]!, 1, 0.8, 0.07, chime)
    if (inBar % 2 === 0) add(chord, 0.5, 1.8, 0.26, triangle)
    beatAdd(samples, startSec, inBar % 4 === 0, random)
  }
  return samples
}

/** A whole WAV file. */
export function tuneCreate(seed: string, seconds: number): Buffer {
  const samples = tuneRender(seed, seconds)
  const file = Buffer.alloc(HEADER_BYTES + samples.length * 2)
  file.write('RIFF', 0)
  file.writeUInt32LE(file.length - 8, 4)
  file.write('WAVEfmt ', 8)
  file.writeUInt32LE(16, 16)
  file.writeUInt16LE(1, 20)
  file.writeUInt16LE(1, 22)
  file.writeUInt32LE(RATE, 24)
  file.writeUInt32LE(RATE * 2, 28)
  file.writeUInt16LE(2, 32)
  file.writeUInt16LE(16, 34)
  file.write('data', 36)
  file.writeUInt32LE(samples.length * 2, 40)
  const sound = new Int16Array(file.buffer, file.byteOffset + HEADER_BYTES, samples.length)
  let smooth = 0
  for (let index = 0; index < samples.length; index++) {
    const fade = Math.min(1, (samples.length - index) / (FADE_SEC * RATE))
    smooth += (samples[index]! - smooth) * 0.6
    sound[index] = Math.max(-1, Math.min(1, smooth * fade)) * 32767
  }
  return file
}
