// After the tracker has chosen an item, the game's own status bar would go on showing the old one. These two write the new
// icon the way the game does it: through its list of picture updates, and in its table of sprites.
import type { MemoryEmulator } from '../../webEmulator/memory/coreMemory'
import { ramReadU8, ramView, ramWrite, ramWriteU8 } from '../../webEmulator/memory/memoryAccess'
import { nesTilesOf } from '../kit/nesTiles'
import { olympusSprites } from './olympusSprites'
import { OLYMPUS_SACRED_ITEMS, OLYMPUS_WEAPONS } from './olympusTables'

const UPDATE_LIST = 0x0730
const UPDATE_FLAGS = 0x22
const UPDATE_WANTED = 0x80
const LIST_END = 0x80
const PICTURE_PAGE = 0x06
const TILE_BYTES = 0x10
const SPRITES = 0x0200
const SPRITES_LENGTH = 0x100
const SPRITE_BYTES = 4

/** Where an icon lies in the picture memory, and the tiles that it takes. */
const WEAPON_ICON = { low: 0x80, firstTile: 0x68 }
const SACRED_ICON = { low: 0xc0, firstTile: 0x6c }

/** The colours that the game gives the icon, by the item's id. */
const ICON_PALETTES = [3, 3, 3, 2, 2, 3, 2, 2, 3]

type Icon = typeof WEAPON_ICON

function iconUpload(emulator: MemoryEmulator, { low }: Icon, sprite: string) {
  const tiles = nesTilesOf(olympusSprites.small[sprite]!)
  const entry = (quarter: number) => [
    PICTURE_PAGE,
    quarter * TILE_BYTES + low,
    TILE_BYTES,
    ...tiles.subarray(quarter * TILE_BYTES, (quarter + 1) * TILE_BYTES),
  ]
  ramWrite(emulator, UPDATE_LIST, [...[3, 2, 1, 0].flatMap(entry), LIST_END])
  ramWriteU8(emulator, UPDATE_FLAGS, (ramReadU8(emulator, UPDATE_FLAGS) ?? 0) | UPDATE_WANTED)
}

function iconColour(sprites: Uint8Array, { firstTile }: Icon, palette: number) {
  for (let at = 0; at < sprites.length; at += SPRITE_BYTES) {
    const tile = sprites[at + 1]! - firstTile
    if (tile >= 0 && tile < 4) sprites[at + 2] = palette
  }
}

export function weaponIconRefresh(emulator: MemoryEmulator, weaponId: number): void {
  const weapon = OLYMPUS_WEAPONS.find(({ id }) => id === weaponId)
  if (!weapon) return
  iconUpload(emulator, WEAPON_ICON, weapon.sprite)
  const sprites = ramView(emulator, SPRITES, SPRITES_LENGTH)
  if (sprites) iconColour(sprites, WEAPON_ICON, ICON_PALETTES[weaponId]!)
}

export function sacredIconRefresh(emulator: MemoryEmulator, itemId: number): void {
  const sacred = OLYMPUS_SACRED_ITEMS.find(({ id }) => id === itemId)
  if (!sacred) return
  iconUpload(emulator, SACRED_ICON, sacred.sprite)
  const sprites = ramView(emulator, SPRITES, SPRITES_LENGTH)
  if (!sprites) return
  const palette = ICON_PALETTES[itemId]!
  // With the first sacred item, the game has no sprites for it yet.
  const quarters = [
    [0x13, 0xe5],
    [0x13, 0xed],
    [0x1b, 0xe5],
    [0x1b, 0xed],
  ] as const
  for (const [quarter, [y, x]] of quarters.entries())
    sprites.set([y, SACRED_ICON.firstTile + quarter, palette, x], (8 + quarter) * SPRITE_BYTES)
  iconColour(sprites, SACRED_ICON, palette)
}
