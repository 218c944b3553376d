// Changes bytes of a ROM before the launch.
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

const isByte = (value: unknown): value is number =>
  Number.isInteger(value) && (value as number) >= 0 && (value as number) < 256
const areBytes = (list: unknown): list is number[] => Array.isArray(list) && list.length > 0 && list.every(isByte)

/** Throws when a byte patch lies outside of the ROM. */
export function romPatch(rom: Uint8Array<ArrayBuffer>, fileName: string, patches: RomPatches): Uint8Array<ArrayBuffer> {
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
