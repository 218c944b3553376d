import { expect, test } from 'vitest'
import { isBlankMemory } from './isBlankMemory'

const memoryCreate = (length: number, fill: number, parts: [at: number, bytes: number[]][] = []) => {
  const bytes = new Uint8Array(length).fill(fill)
  for (const [at, part] of parts) bytes.set(part, at)
  return bytes
}
const blocks = Array.from({ length: 15 }, (_, at): [number, number[]] => [(at + 1) * 0x80, [at % 2 ? 0xa1 : 0xa0]])
const packs = [0x800, 0x8800, 0x10800, 0x18800].flatMap((pack): [number, number[]][] => [
  [pack + 0x20, [7, 8, 9]],
  [pack + 0x100, [0, 0x71, ...new Uint8Array(8), ...Array.from({ length: 123 }, () => [0, 3]).flat()]],
])

test.each([
  { name: 'a cartridge', blank: memoryCreate(0x2000, 0xff), written: 0x1fff },
  { name: 'a cartridge in Snes9x', blank: memoryCreate(0x800, 0x60), written: 0 },
  { name: 'a PC Engine', blank: memoryCreate(0x800, 0, [[0, [72, 85, 66, 77, 0, 0x88, 16, 0x80]]]), written: 8 },
  { name: 'a PlayStation card', blank: memoryCreate(0x20000, 0, [[0, [77, 67]], ...blocks]), written: 15 * 0x80 },
  { name: 'an N64 controller pack', blank: memoryCreate(0x48800, 0, packs), written: 0x18800 + 0x1ff },
  { name: 'an N64 cartridge', blank: memoryCreate(0x48800, 0, packs), written: 0x28800 },
])('the memory of $name is blank until a game writes to it', ({ blank, written }) => {
  expect(isBlankMemory(blank)).toBe(true)
  blank[written] = 0x51
  expect(isBlankMemory(blank)).toBe(false)
})
