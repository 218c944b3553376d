// Changes bytes of a ROM before the launch.
import { unzipSync, zipSync } from 'fflate'
import type { SystemCodeType } from '../../../common/enumerations'

export interface BytePatch {
  offset: number
  value: number
}

export interface SignaturePatch {
  search: number[]
  replace: number[]
  applyTo?: 'first' | 'all'
  /** With another number of matches the ROM is another version of the game, and the patch is skipped. */
  expectedMatches?: number
}

export interface RomPatches {
  bytePatches?: BytePatch[]
  signaturePatches?: SignaturePatch[]
}

/** Patches that a tracker makes for the ROM of its game. */
export interface RomPatchProfile {
  /** Of the game's console. The files of all others start without a look-up. */
  systemCode: SystemCodeType
  /** Gets the ROM before any patch. */
  resolvePatches(rom: Uint8Array): RomPatches | undefined
}

/** Always the same, so that each launch gives the core the same file: some know their save states by it. */
const ZIP_TIME = new Date(1980, 0, 1)
const ROM_NAME = /\.(sms|gg|sg|gen|md|nes|gba?|gbc|bin|rom)$/i

/** Patches a ROM file, or the ROM in a ZIP archive: `entryName`, or else the first file that looks like a ROM. */
export function romFilePatch(
  file: Uint8Array<ArrayBuffer>,
  fileName: string,
  entryName: string,
  patches: RomPatches,
  profile: RomPatchProfile | null,
): Uint8Array<ArrayBuffer> {
  const patch = (rom: Uint8Array<ArrayBuffer>) => {
    const own = profile?.resolvePatches(rom)
    return romPatch(rom, fileName, {
      bytePatches: [...(patches.bytePatches ?? []), ...(own?.bytePatches ?? [])],
      signaturePatches: [...(patches.signaturePatches ?? []), ...(own?.signaturePatches ?? [])],
    })
  }
  if (!/\.zip$/i.test(fileName)) return patch(file)
  const entries = archiveRead(file, fileName)
  const name = Object.hasOwn(entries, entryName) ? entryName : Object.keys(entries).find((key) => ROM_NAME.test(key))
  if (!name) return file
  const patched = { ...entries, [name]: patch(entries[name] as Uint8Array<ArrayBuffer>) }
  return zipSync(patched, { level: 0, mtime: ZIP_TIME }) as typeof file
}

/** Empty for an archive that cannot be read here. The core may know its format, or else tells the player what is wrong. */
function archiveRead(file: Uint8Array, fileName: string) {
  try {
    return unzipSync(file)
  } catch (error) {
    console.warn(`[RomPatching] ${fileName} stays as it is, since it cannot be opened:`, error)
    return {}
  }
}

const isByte = (value: unknown): value is number =>
  Number.isInteger(value) && (value as number) >= 0 && (value as number) < 256
const areBytes = (list: unknown): list is number[] => Array.isArray(list) && list.length > 0 && list.every(isByte)

/** Throws when a byte patch lies outside of the ROM. */
function romPatch(rom: Uint8Array<ArrayBuffer>, fileName: string, patches: RomPatches): Uint8Array<ArrayBuffer> {
  const { bytePatches = [], signaturePatches = [] } = patches
  if (!bytePatches.length && !signaturePatches.length) return rom
  const bytes = rom.slice()
  for (const { search, replace, applyTo = 'all', expectedMatches } of signaturePatches) {
    if (!areBytes(search) || !areBytes(replace) || search.length !== replace.length) continue
    const places = placesOf(bytes, search)
    if (expectedMatches !== undefined && expectedMatches !== places.length) continue
    for (const place of applyTo === 'first' ? places.slice(0, 1) : places) bytes.set(replace, place)
  }
  for (const { offset, value } of bytePatches) {
    if (!Number.isInteger(offset) || offset < 0 || offset >= bytes.length)
      throw new Error(`ROM patch offset out of range for ${fileName}: ${offset}`)
    if (!isByte(value)) throw new Error(`ROM patch value must be byte for ${fileName}: ${value}`)
    bytes[offset] = value
  }
  return bytes
}

function placesOf(bytes: Uint8Array, search: number[]): number[] {
  const places: number[] = []
  for (let place = bytes.indexOf(search[0]!); place >= 0; place = bytes.indexOf(search[0]!, place + 1))
    if (search.every((byte, at) => bytes[place + at] === byte)) places.push(place)
  return places
}
