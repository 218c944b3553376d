// What is changed in the game's file before it starts: fewer fights in dungeons, texts at once, and a faster walk.

import type { BytePatch, RomPatchProfile, SignaturePatch } from '../../webEmulator/runtime/romPatching'
import { clampRound } from '../kit/flagBits'
import { type DifficultyProfile, phantasyStar1Difficulty } from './phantasyStar1Difficulty'

const bytesOf = (text: string) => text.split(' ').map((byte) => Number.parseInt(byte, 16))

/** Takes a floor's record from the table of encounters, whose address follows. */
const ENCOUNTER_TABLE_SIGNATURE = bytesOf('ED B0 3A 0D C3 87 87 6F 26 00 11')
const RECORD_LENGTH = 4
const FLOOR_COUNT = 61
/** The processor sees a part of the file at these addresses. The table lies in the part that begins at `fileStart`. */
const BANK = { start: 0x8000, end: 0xbfff, fileStart: 0xc000 }

/** Waits 10 pictures between two letters. Two bytes that differ between versions follow, and then these. */
const INSTANT_TEXT_SIGNATURE = bytesOf('D1 13 13 C1 FB 3E 0A CD')
const INSTANT_TEXT_END = bytesOf('05 C0')
const TEXT_END_AT = 10
const TEXT_DELAY_AT = 6

const MAP_SPEED_SIGNATURE_PATCHES: readonly SignaturePatch[] = [
  // On foot the party waits as briefly, and goes as far, as in a vehicle.
  speedPatch('36 00 3A 04 C2 E6 0F F6 80 4F 3A 0E C3 B7 3E 0F 28 02 3E 07 32 65 C2 11 01 00 3A 0E C3 B7 28 01 1C', {
    15: 0x07,
    30: 0x00,
    31: 0x00,
  }),
  speedPatch('79 B7 CC 43 71 3A 65 C2 B7 CA FC 5A FE 0F C2 30 5B 79 B7', { 13: 0x07 }),
]

function speedPatch(text: string, changes: Readonly<Record<number, number>>): SignaturePatch {
  const search = bytesOf(text)
  return { search, replace: search.map((byte, at) => changes[at] ?? byte), applyTo: 'first' }
}

const holdsAt = (file: Uint8Array, start: number, bytes: readonly number[]) =>
  bytes.every((byte, at) => file[start + at] === byte)

/** Where the bytes first stand, and `isRight` agrees; -1 for nowhere. */
function placeFind(file: Uint8Array, bytes: readonly number[], isRight: (place: number) => boolean = () => true) {
  let place = file.indexOf(bytes[0]!)
  while (place >= 0 && !(holdsAt(file, place, bytes) && isRight(place))) place = file.indexOf(bytes[0]!, place + 1)
  return place
}

export function encounterRatePatches(file: Uint8Array, multiplier: number): BytePatch[] {
  const signature = placeFind(file, ENCOUNTER_TABLE_SIGNATURE)
  if (multiplier === 1 || signature < 0) return []
  const [low, high] = file.subarray(signature + ENCOUNTER_TABLE_SIGNATURE.length)
  if (low === undefined || high === undefined) return []
  const address = low + 256 * high
  if (address < BANK.start || address > BANK.end) return []
  const patches: BytePatch[] = []
  for (let floor = 0; floor < FLOOR_COUNT; floor++) {
    const offset = BANK.fileStart + address - BANK.start + RECORD_LENGTH * floor
    const rate = file[offset]
    if (rate === undefined) break
    const value = clampRound(rate * multiplier, 1, 255)
    if (value !== rate) patches.push({ offset, value })
  }
  return patches
}

function instantTextPatches(file: Uint8Array): BytePatch[] {
  const place = placeFind(file, INSTANT_TEXT_SIGNATURE, (at) => holdsAt(file, at + TEXT_END_AT, INSTANT_TEXT_END))
  return place < 0 ? [] : [{ offset: place + TEXT_DELAY_AT, value: 0 }]
}

export function difficultyPatches(file: Uint8Array, difficulty: DifficultyProfile) {
  const { dungeonEncounterRateMultiplier, instantDialogueText, overheadMapSpeedMultiplier } = difficulty
  return {
    bytePatches: [
      ...encounterRatePatches(file, dungeonEncounterRateMultiplier),
      ...(instantDialogueText ? instantTextPatches(file) : []),
    ],
    signaturePatches: overheadMapSpeedMultiplier >= 2 ? [...MAP_SPEED_SIGNATURE_PATCHES] : [],
  }
}

export const phantasyStar1RomPatchProfile: RomPatchProfile = {
  systemCode: 'SMS',
  resolvePatches: (rom) => difficultyPatches(rom, phantasyStar1Difficulty()),
}
