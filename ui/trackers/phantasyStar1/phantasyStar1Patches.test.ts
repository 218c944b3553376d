/*
 * Checks the changes to the game's file on small made-up files that hold just the byte patterns
 * the patches search for. The expected offsets follow from where each test puts those patterns.
 */
import { expect, test } from 'vitest'
import { romFilePatch } from '../../webEmulator/runtime/romPatching'
import { difficultyProfiles } from './phantasyStar1Difficulty'
import { difficultyPatches, encounterRatePatches, phantasyStar1RomPatchProfile } from './phantasyStar1Patches'

/** A file with these bytes, written in hexadecimal, by their place. */
function fileCreate(parts: Record<number, string>, length = 0x10000) {
  const file = new Uint8Array(length)
  for (const [place, text] of Object.entries(parts))
    for (const [at, byte] of text.split(' ').entries()) file[Number(place) + at] = Number.parseInt(byte, 16)
  return file
}

const TABLE_READ = 'ED B0 3A 0D C3 87 87 6F 26 00 11'
const RATES = 0xc400

test('each floor has fewer fights, and never none', () => {
  // The address 0x8400 lies 0x400 into the bank, which begins at 0xC000 in the file, hence
  // `RATES`. Only the first byte of each four-byte record is a rate: 7 becomes 1 and 12 becomes 2.
  const rates = { 256: `${TABLE_READ} 00 84`, [RATES]: '07 63 63 63 0C 0 0 0 01' }
  const patches = encounterRatePatches(fileCreate(rates), 0.2)
  // Of 61 floors only the third needs no patch, as its rate is 1 already. The zeros after it are
  // raised to 1.
  expect(patches).toHaveLength(60)
  expect(patches.slice(0, 3)).toEqual([
    { offset: RATES, value: 1 },
    { offset: RATES + 4, value: 2 },
    { offset: RATES + 12, value: 1 },
  ])
  // A file that ends in the middle of the table.
  expect(encounterRatePatches(fileCreate(rates, RATES + 5), 0.2)).toEqual(patches.slice(0, 2))
  // 0xC400 is above the bank's end at 0xBFFF. The file after it ends with one byte of the address
  // missing.
  expect(encounterRatePatches(fileCreate({ 256: `${TABLE_READ} 00 C4` }), 0.2)).toEqual([])
  expect(encounterRatePatches(fileCreate({ 256: TABLE_READ }, 0x10c), 0.2)).toEqual([])
})

const TEXT = 'D1 13 13 C1 FB 3E 0A CD'
const WALK = '79 B7 CC 43 71 3A 65 C2 B7 CA FC 5A FE 0F C2 30 5B 79 B7'

test('texts appear at once, and the party walks faster', () => {
  // The text pattern at 16 ends in C1 instead of C0 and is passed over, so the one at 48 is
  // patched, at its seventh byte. Of the two equal walk patterns only the first changes.
  const file = fileCreate({ 16: `${TEXT} 1 2 05 C1`, 48: `${TEXT} 1 2 05 C0`, 80: WALK, 112: WALK }, 0x100)
  const before = file.slice()
  const patched = romFilePatch(file, 'a.sms', 'a.sms', {}, phantasyStar1RomPatchProfile)
  const changes = [...patched].flatMap((byte, at) => (byte === before[at] ? [] : [[at, byte]]))
  expect(changes).toEqual([
    [0x36, 0],
    [0x5d, 7],
  ])
  expect(file).toEqual(before)
})

test('the normal difficulty changes nothing', () => {
  // The file holds the patterns, so the empty lists come from the profile and not from a failed
  // search.
  const file = fileCreate({ 256: `${TABLE_READ} 00 84`, 48: `${TEXT} 1 2 05 C0`, 80: WALK })
  expect(difficultyPatches(file, difficultyProfiles.normal)).toEqual({ bytePatches: [], signaturePatches: [] })
})
