// What can be found on the overworld, and in which level an item lies.
import type { Shades } from '../kit/letterSprite'
import { cellKey, type MapCellPlace } from '../kit/map/dynamicMap'
import { DUNGEON_ENTRANCES } from './zeldaMap'
import { isLevelCleared, roomOf, type ZeldaState } from './zeldaState'
import { shades, type ZeldaItemId } from './zeldaTables'

/**
 * `MARKER_KINDS` is a record over this type, so a kind without an entry there does not compile.
 */
type Kind = 'shop' | 'heart' | 'sword' | 'secret' | 'shortcut' | 'fairy' | 'potion' | 'oldman' | 'armos'

interface MarkerKind {
  sprite: string
  shades: Shades
  label: string
  /** Nothing is taken there, so whoever has seen the place has found it. */
  isAlwaysFound?: true
}

/**
 * The order here is the order of the legend, which lists these entries with their labels.
 */
export const MARKER_KINDS: Readonly<Record<Kind, MarkerKind>> = {
  shop: { sprite: 'rupee', shades: shades('#3cbcfc', '#2038ec'), label: 'Shop', isAlwaysFound: true },
  heart: { sprite: 'heart', shades: shades('#d82800'), label: 'Heart' },
  sword: { sprite: 'sword', shades: shades('#fcfcfc', '#80d010', '#a0522d'), label: 'Sword' },
  secret: { sprite: 'bomb', shades: shades('#2038ec', '#7c7c7c'), label: 'Bomb' },
  shortcut: { sprite: 'stairs', shades: shades('#a0522d', '#fc9838'), label: 'Shortcut' },
  fairy: { sprite: 'fairy', shades: shades(), label: 'Fairy', isAlwaysFound: true },
  potion: { sprite: 'potion', shades: shades('#d82800'), label: 'Potion', isAlwaysFound: true },
  oldman: { sprite: 'oldman', shades: shades(), label: 'Old man', isAlwaysFound: true },
  armos: { sprite: 'bracelet', shades: shades('#5c2c00', '#d82800', '#fc9838'), label: 'Bracelet' },
}

interface Place extends MapCellPlace {
  kind: Kind
  title: string
  /** A player who owns one of these items has been at the place. */
  ids: readonly ZeldaItemId[]
}

/**
 * Ids may be left out. Such a place is found only through its kind or through the rooms that the
 * game has marked as taken.
 */
const place = (kind: Kind, col: number, row: number, title: string, ...ids: ZeldaItemId[]): Place => ({
  kind,
  col,
  row,
  title,
  ids,
})

/**
 * Several places may share a screen: 7-4 has a heart container and an old man, and both markers
 * land in one cell in the order of this list. Kind and title together form the key of a marker, so
 * they must differ within a screen. The lesser swords name the better ones too, because a better
 * sword replaces the lesser one in the inventory; with only 'woodenSword' listed, its place would
 * look unfound again after an upgrade.
 */
const PLACES: readonly Place[] = [
  place('shop', 2, 1, 'Shop (bomb right wall)'),
  place('shop', 4, 3, 'Blue Ring shop (under Armos)'),
  place('shop', 4, 4, 'Shop'),
  place('shop', 5, 2, 'Shop'),
  place('shop', 6, 6, 'Blue Candle shop'),
  place('shop', 6, 4, 'Magical Shield shop (burn bush)'),
  place('shop', 6, 2, 'Shop (bomb left wall)'),
  place('shop', 10, 4, 'Shop'),
  place('shop', 12, 0, 'Blue Candle shop'),
  place('shop', 13, 4, 'Shop (burn bush)'),
  place('shop', 14, 5, 'Shop'),
  place('shop', 15, 6, 'Arrows & bombs shop'),
  place('heart', 7, 4, 'Heart container (burn 5th bush)'),
  place('heart', 11, 7, 'Heart container (bomb wall)'),
  place('heart', 12, 2, 'Heart container (bomb rock)'),
  place('heart', 15, 2, 'Heart container (Raft from P4)'),
  place('heart', 15, 5, 'Heart container (Stepladder)'),
  place('sword', 7, 7, 'Wooden Sword', 'woodenSword', 'whiteSword', 'magicalSword'),
  place('sword', 10, 0, 'White Sword (5 hearts)', 'whiteSword', 'magicalSword'),
  place('sword', 1, 2, 'Magical Sword (12 hearts)', 'magicalSword'),
  place('secret', 8, 4, 'Burn tree: 30 rupees'),
  place('secret', 11, 6, 'Burn tree: 100 rupees'),
  place('secret', 15, 0, 'Hidden passage: 100 rupees'),
  place('shortcut', 3, 2, 'Bracelet shortcut (push west rock)', 'powerBracelet'),
  place('shortcut', 9, 4, 'Bracelet shortcut (push green rock)', 'powerBracelet'),
  place('shortcut', 9, 7, 'Bracelet shortcut (push west rock)', 'powerBracelet'),
  place('shortcut', 13, 1, 'Bracelet shortcut (push rock)', 'powerBracelet'),
  place('fairy', 3, 4, 'Fairy'),
  place('fairy', 9, 3, 'Fairy'),
  place('potion', 3, 3, 'Medicine shop'),
  place('potion', 4, 0, 'Medicine shop'),
  place('potion', 13, 0, 'Medicine shop (bomb wall)'),
  place('potion', 4, 6, 'Medicine shop'),
  place('potion', 14, 0, 'Letter cave'),
  place('oldman', 10, 1, 'Old man: waterfall hint'),
  place('oldman', 0, 7, 'Old woman: Lost Woods route'),
  place('oldman', 7, 4, 'Take any one: heart or potion'),
  place('oldman', 11, 7, 'Take any one'),
  place('oldman', 12, 2, 'Take any one'),
  place('oldman', 15, 2, 'Take any one'),
  place('armos', 4, 2, 'Power Bracelet (rightmost Armos, top row)', 'powerBracelet'),
]

/** From the first level on. */
const DUNGEON_ITEMS: readonly { id: ZeldaItemId; sprite: string; title: string; shades: Shades }[] = [
  { id: 'bow', sprite: 'bow', title: 'Bow', shades: shades('#a0522d', '#fcfcfc') },
  { id: 'magicalBoomerang', sprite: 'boom', title: 'Magic Boomerang', shades: shades('#2038ec', '#fcfcfc') },
  { id: 'raft', sprite: 'raft', title: 'Raft', shades: shades('#a0522d', '#5c2c00', '#5c2c00', '#fc9838') },
  { id: 'stepLadder', sprite: 'ladder', title: 'Ladder', shades: shades('#a0522d', '#fc9838') },
  { id: 'recorder', sprite: 'recorder', title: 'Recorder', shades: shades('#fcbc3c', '#a0522d') },
  { id: 'magicalRod', sprite: 'rod', title: 'Rod', shades: shades('#2038ec', '#3cbcfc', '#2038ec') },
  { id: 'redCandle', sprite: 'candle', title: 'Red Candle', shades: shades('#d82800') },
  { id: 'book', sprite: 'book', title: 'Book', shades: shades('#d82800', '#fcbc3c') },
  { id: 'silverArrow', sprite: 'arrow', title: 'Silver Arrows', shades: shades('#bcbcbc') },
]

export interface HyruleMarker {
  /**
   * Needs to be unique within its cell only: "triforce" comes back in up to eight of them.
   */
  key: string
  /** Null is a piece of the Triforce. */
  sprite: string | null
  /**
   * Left out for a piece of the Triforce, which is not drawn from a sprite.
   */
  shades?: Shades
  title: string
  isFound: boolean
}

/**
 * The dungeon is set only where a level has its entrance; other cells have markers alone.
 */
export interface HyruleCell {
  dungeon?: { level: number; isCleared: boolean }
  markers: HyruleMarker[]
}

/**
 * Takes the title out of the rest to mark what is missing: "Raft" stays as it is when found and
 * becomes "Raft (not found)" otherwise.
 */
const marker = (found: boolean, { title, ...rest }: Omit<HyruleMarker, 'isFound'>): HyruleMarker => ({
  ...rest,
  isFound: found,
  title: found ? title : `${title} (not found)`,
})

/** What the map of Hyrule shows where, by the key of the cell. Places that the player has not seen stay hidden. */
export function hyruleCells(state: ZeldaState, seen: ReadonlySet<number>): Map<string, HyruleCell> {
  // Dungeons go in before places, so a place on the screen of an entrance would add to that cell
  // and not replace it. A cell exists only if there is something to show in it.
  const cells = new Map<string, HyruleCell>()
  const has = (id: ZeldaItemId) => state.inventory.includes(id)
  // Entrances and items are matched by their index, with index 0 for level 1. Both lists must keep
  // the same order and length, or levels would get the wrong item.
  for (const [at, entrance] of DUNGEON_ENTRANCES.entries()) {
    const [level, item] = [at + 1, DUNGEON_ITEMS[at]!]
    const isCleared = isLevelCleared(state, level)
    // One sign is enough to show a level: its screen was seen, it is cleared, its item is owned,
    // or the player is inside. With the Raft in the inventory, level 3 appears at 4-7 even if that
    // screen was never seen.
    if (!seen.has(roomOf(entrance)) && !isCleared && !has(item.id) && state.level !== level) continue
    // Level 9 has no piece of the Triforce, so its cell gets the marker of its item alone.
    const piece = level <= 8 ? [marker(isCleared, { key: 'triforce', sprite: null, title: 'Triforce' })] : []
    const { id: key, sprite, title, shades } = item
    cells.set(cellKey(entrance), {
      dungeon: { level, isCleared },
      markers: [...piece, marker(has(item.id), { key, sprite, title, shades })],
    })
  }
  for (const { kind, title, ids, ...at } of PLACES) {
    const room = roomOf(at)
    // Stricter than for dungeons: owning an item does not reveal its place. A player with the
    // White Sword sees the marker at 10-0 only once that screen is among the seen ones.
    if (!seen.has(room)) continue
    const { isAlwaysFound, sprite, shades } = MARKER_KINDS[kind]
    // Stairs and taken items are kept in separate lists. Both hold rooms and not single places, so
    // all places of a screen that use the same list are marked together.
    const taken = kind === 'shortcut' ? state.overworldStairsFound : state.overworldItemTaken
    const cell = cells.get(cellKey(at)) ?? { markers: [] }
    // Any one sign makes it found: the kind, an owned item or the room's mark. The Power Bracelet
    // alone therefore marks each seen shortcut as found.
    cell.markers.push(
      marker(isAlwaysFound || ids.some(has) || taken.includes(room), {
        key: `${kind} ${title}`,
        sprite,
        shades,
        title,
      }),
    )
    // Needed for a cell that was just made. For one that was there already it sets the same object
    // again, which changes neither its content nor its position.
    cells.set(cellKey(at), cell)
  }
  return cells
}
