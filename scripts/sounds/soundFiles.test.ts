import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'

const folder = join(import.meta.dirname, '../../ui/public/sounds/challenges')
const KBITS = [0, 32, 40, 48, 56, 64, 80, 96, 112, 128, 160, 192, 224, 256, 320]
const RATES = [44_100, 48_000, 32_000]

/** The seconds of each frame of a stereo MP3 file, and how many bits of sound it holds. */
function framesRead(file: Buffer) {
  const frames: { seconds: number; bits: number }[] = []
  let at = 0
  while (at < file.length) {
    const header = file.readUInt32BE(at)
    expect((header >>> 17).toString(2), `no frame of MPEG 1, layer 3, at byte ${at}`).toBe('111111111111101')
    const rate = RATES[(header >>> 10) & 3]!
    // A header of 4 bytes, and in most files no checksum of 2 behind it.
    const sideInfo = at + ((header >>> 16) & 1 ? 4 : 6)
    const bitsGet = (from: number) => (file.readUIntBE(sideInfo + (from >> 3), 3) >> (12 - (from & 7))) & 0xfff
    // Two halves for each of two channels, 59 bits each, that begin with the length of their sound.
    const bits = [0, 1, 2, 3].reduce((sum, part) => sum + bitsGet(20 + part * 59), 0)
    frames.push({ seconds: 1152 / rate, bits })
    at += Math.floor((144_000 * KBITS[(header >>> 12) & 15]!) / rate) + ((header >>> 9) & 1)
  }
  expect(at).toBe(file.length)
  return frames
}

test.each([
  ['victory-song', 203],
  ['stage-start', 1.1],
  ['stage-success', 2],
  ['stage-fail', 1.1],
  ['gameover', 3.5],
  ['stage-results', 4.2],
])('%s.mp3 holds sound from its beginning to its end', (name, seconds) => {
  const frames = framesRead(readFileSync(join(folder, `${name}.mp3`)))
  const length = frames.reduce((sum, frame) => sum + frame.seconds, 0)
  expect(Math.abs(length - seconds)).toBeLessThan(0.15)
  // The encoder begins with a note of its own and a moment of silence, and the sound fades out at its end.
  expect(frames.slice(2, -4).filter(({ bits }) => bits < 300)).toEqual([])
})

test('every sound of the challenges is tested', () => expect(readdirSync(folder)).toHaveLength(6))
