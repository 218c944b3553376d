// What there is to buy, to talk to and to fight on the overworld, and its marks on the map.
import { cellKey, type MapCellPlace } from '../kit/map/dynamicMap'
import type { GolvelliusPaletteName } from './golvelliusSprites'
import type { GolvelliusState } from './golvelliusState'
import { GOLVELLIUS_EQUIPMENT } from './golvelliusTables'

/**
 * A new kind needs a look in KIND_LOOKS or a branch of its own in golvelliusMarkersForLocation, as
 * dungeon, mea and item have.
 */
type LocationKind = 'bible' | 'potion' | 'crystal' | 'password' | 'friend' | 'wiseWoman' | 'dungeon' | 'mea' | 'item'

interface GolvelliusLocation extends MapCellPlace {
  kind: LocationKind
  label: string
  title: string
}

/**
 * Without a position, one object such as crystal can stand in many cells of the table.
 */
type Place = Omit<GolvelliusLocation, 'col' | 'row'>

/**
 * These three labels are compared further down to pick out special places, so the table and the
 * checks have to share them.
 */
const EMERALD_RING = 'Emerald Ring'
const LAST_DUNGEON = 'Golvellius'
const RING_DUNGEON = 'Dungeon / Ring'

/** Many prices are not known. */
const wareTitle = (name: string, price?: string, condition?: string) =>
  `${name}${price ? ` — ${price} gold` : ''}${condition ? ` (${condition})` : ''}`

const bible = (price?: string): Place => ({ kind: 'bible', label: 'Bible', title: wareTitle('Bible', price) })
/**
 * With '500' and 'Aqua Boots' the title reads "Life Potion — 500 gold (Aqua Boots)".
 */
const potion = (price?: string, condition?: string): Place => ({
  kind: 'potion',
  label: 'Potion',
  title: wareTitle('Life Potion', price, condition),
})
const crystal: Place = { kind: 'crystal', label: 'Crystal', title: 'Crystal' }
const password: Place = { kind: 'password', label: 'Password', title: 'Winkle — password' }
const wiseWoman: Place = { kind: 'wiseWoman', label: 'Wise Woman', title: `Wise Woman — ${EMERALD_RING}` }
const emeraldRing: Place = { kind: 'item', label: EMERALD_RING, title: `${EMERALD_RING} — free` }
const friend = (name: string): Place => ({ kind: 'friend', label: name, title: name })
/**
 * A name that ends in s takes the apostrophe alone: "Golvellius' Dungeon", but "Despa's Dungeon".
 */
const dungeon = (boss: string, label = 'Dungeon'): Place => ({
  kind: 'dungeon',
  label,
  title: `${boss}${boss.endsWith('s') ? "'" : "'s"} Dungeon`,
})
const mea = (colour: 'Green' | 'Purple', price?: string, condition?: string): Place => ({
  kind: 'mea',
  label: `${colour} Mea`,
  title: wareTitle(`${colour} Mea`, price, condition),
})
/**
 * The label must match an entry of the equipment table, or loading the module throws. A price
 * label that does not begin with a digit is left out, since the title would add "gold" to it. The
 * helpers it calls are constants defined below, so the table of regions has to stay beneath them.
 */
const item = (label: string): Place => {
  const { name, priceLabel } = findGolvelliusEquipment(label)!
  return { kind: 'item', label, title: wareTitle(name, /^\d/.test(priceLabel) ? priceLabel : undefined) }
}

/** "Invincible Ring" and "Arusazu Shield" are names, too. */
const plainName = (name: string) =>
  name
    .replace(/['’]s\b/gi, '')
    .replace(/invincible/gi, 'invincibility')
    .replace(/\s+/g, ' ')
    .trim()
    .toLowerCase()

/**
 * Either name of an item will do, and the first match wins. Both sides go through plainName, so
 * "Invincible Ring" is also found under "Invincibility Ring".
 */
const findGolvelliusEquipment = (label: string) =>
  GOLVELLIUS_EQUIPMENT.find(({ name, shortName }) =>
    [name, shortName].some((each) => plainName(each) === plainName(label)),
  )

/**
 * The position is that of cell A1 on the overworld.
 */
interface Region extends MapCellPlace {
  /** By column letter and row number, counted from the region's upper left cell. */
  places: Readonly<Record<string, Place>>
}

// biome-ignore format: a table
const regions: readonly Region[] = [
  // Desba Valley
  {
    col: 10, row: 11,
    places: { A1: bible('500'), C1: potion(), A2: dungeon('Despa'), B2: crystal, A3: friend('Randar') },
  },
  // Rolick Desert
  {
    col: 9, row: 3,
    places: {
      D1: crystal, D2: potion(), C3: mea('Green'), D4: friend('Randar'), B5: friend('Enny'), C5: bible(),
      C6: password, D6: item('Arusazu Shield'), A7: dungeon('Rolick'), B7: bible(), C7: potion(),
      B8: mea('Purple', '5,000', 'Aqua Boots'), D8: potion('500', 'Aqua Boots'),
    },
  },
  // Graveyard
  {
    col: 8, row: 0,
    places: {
      B1: bible(), C1: dungeon('Bachular'), D1: bible(), B2: friend('Dina'), D2: item('Ramurasu Pendant'),
      E2: password, A3: item('Valley Sword'), C3: mea('Green'), E3: potion(), A4: bible(), B4: crystal,
      C4: bible(), D4: friend('Enny'), B5: friend('Randar'), A2: potion(), A6: potion(),
    },
  },
  // Fosbos Swamp, and the meadow above it
  {
    col: 5, row: 6,
    places: {
      D1: item('Aresta Pendant'), D3: potion(), E3: password, C4: bible(), D4: friend('Randar'),
      C5: friend('Rio'), B6: friend('Enny'), C6: potion(), D6: crystal, E6: potion(), A7: mea('Green'),
      B7: bible(), D7: dungeon('Fosbus'), A8: item('Invincible Ring'), E8: bible(),
    },
  },
  // Warlic Lake, and the beach
  {
    col: 0, row: 7,
    places: {
      A1: friend('Dina'), C1: item('Aqua Boots'), B2: bible(), D2: friend('Randar'), E2: potion(),
      A3: mea('Purple'), E3: bible(), F3: password, B4: dungeon('Warlic'), C4: potion(), F4: mea('Green'),
      A5: bible(), D5: mea('Green', '1,000', 'after Warlic'), C6: emeraldRing, E6: friend('Enny'),
      B6: crystal, A7: wiseWoman, D7: bible(), E5: potion(),
    },
  },
  // Crawky Forest
  {
    col: 0, row: 0,
    places: {
      A1: crystal,
        C1: item('Legendary Sword'),
        E1: bible(),
        B2: potion(),
        D2: dungeon('Golvellius', LAST_DUNGEON),
      A3: mea('Purple'), C3: friend('Dina'), E3: friend('Randar'), A4: bible(),
      B4: { kind: 'dungeon', label: RING_DUNGEON, title: `Crawky's Dungeon / ${EMERALD_RING}` },
      D4: potion(), A5: wiseWoman, B5: friend('Enny'), C5: bible(), B6: potion(), C6: mea('Green'),
      A7: password, C7: item('Remedia Shield'),
    },
  },
  // Heidi Forest
  {
    col: 3, row: 0,
    places: {
      C1: item('Ascent Boots'), D1: friend('Dina'), E1: crystal, C3: wiseWoman, D3: friend('Randar'),
      B4: password, E4: mea('Purple'), C5: item('Magic Mirror'), A6: bible(), B6: mea('Purple'), C6: potion(),
      E6: bible(), D7: dungeon('Haidee'), C8: bible(), E8: potion(), D9: emeraldRing,
    },
  },
]

/**
 * C1 of the region at column 0, row 7 lands on 2-7: the letter counts from zero, while the row
 * number starts at one and loses it again. A single digit is read, so a region can have nine rows
 * at most.
 */
export const GOLVELLIUS_LOCATIONS: readonly GolvelliusLocation[] = regions.flatMap(({ col, row, places }) =>
  Object.entries(places).map(([cell, place]) => ({
    ...place,
    col: col + cell.charCodeAt(0) - 'A'.charCodeAt(0),
    row: row + Number(cell[1]) - 1,
  })),
)

interface MarkerLook {
  sprite: string
  palette: GolvelliusPaletteName
  /**
   * Handed on to the page as data-frame, where it sets these markers apart from the plain ones.
   */
  frame?: 'dungeon' | 'last dungeon' | 'item'
  /** Below the picture. */
  caption?: string
  title: string
  /** It is found with this item, and not by walking there. */
  equipName?: string
  /**
   * Set on the one marker that can become done.
   */
  isLastBoss?: true
}

interface GolvelliusMarker extends MarkerLook, MapCellPlace {
  /**
   * Made of the cell, the place's position in the list and the marker's position within the place.
   * The last part tells apart the two markers of the ring dungeon, and the map uses the whole as
   * its key.
   */
  id: string
}

/**
 * Shared by the markers and the legend, so the two cannot drift apart.
 */
const KIND_LOOKS = {
  bible: { sprite: 'bible', palette: 'gold' },
  potion: { sprite: 'potion', palette: 'rose' },
  crystal: { sprite: 'crystal', palette: 'azure' },
  password: { sprite: 'scroll', palette: 'ash' },
  friend: { sprite: 'talk', palette: 'teal' },
  wiseWoman: { sprite: 'talk', palette: 'blush' },
} as const
const DUNGEON_LOOK = { sprite: 'demon', palette: 'plum' } as const
const RING_LOOK = { sprite: 'ring', palette: 'jade', frame: 'item', caption: 'Ring' } as const

/**
 * Gives one marker for a place, or two for the dungeon that also holds a ring. The special labels
 * are checked before the equipment is searched.
 */
function golvelliusMarkersForLocation({ kind, label, title }: Place): MarkerLook[] {
  if (kind === 'dungeon') {
    if (label === LAST_DUNGEON) return [{ ...DUNGEON_LOOK, frame: 'last dungeon', title, isLastBoss: true }]
    const marker = { ...DUNGEON_LOOK, frame: 'dungeon', title } as const
    return label === RING_DUNGEON ? [marker, { ...RING_LOOK, title: EMERALD_RING }] : [marker]
  }
  // Past this line just mea and item remain, which are the kinds without an entry in KIND_LOOKS.
  if (kind !== 'mea' && kind !== 'item') return [{ ...KIND_LOOKS[kind], title }]
  // Carries no equipName, so seeing the cell is enough to find the ring.
  if (label === EMERALD_RING) return [{ ...RING_LOOK, title }]
  const equipment = findGolvelliusEquipment(label)
  // An unknown label still gets a marker, which then counts as found by walking there.
  if (!equipment) return [{ sprite: 'crystal', palette: 'ash', title }]
  const { name, shortName, sprite, palette } = equipment
  // A mea shows neither frame nor caption; the other equipment has both.
  if (kind === 'mea') return [{ sprite, palette, title, equipName: name }]
  // Only the large drawings have a second pendant.
  const smallSprite = sprite === 'pendant2' ? 'pendant' : sprite
  return [{ sprite: smallSprite, palette, frame: 'item', caption: shortName, title, equipName: name }]
}

/**
 * Built once on loading, as the places do not change. What depends on the player is added on each
 * call below.
 */
const GOLVELLIUS_MARKERS: readonly GolvelliusMarker[] = GOLVELLIUS_LOCATIONS.flatMap((location, at) =>
  golvelliusMarkersForLocation(location).map((look, index) => ({
    ...look,
    col: location.col,
    row: location.row,
    id: `${cellKey(location)}-${at}-${index}`,
  })),
)

/**
 * off covers both a cell not yet seen and equipment not yet owned.
 */
type MarkerState = 'found' | 'done' | 'off'

/** The marks of each cell. `found` are the cells that the player has seen. */
export function golvelliusMarkersByCell(
  found: ReadonlySet<string>,
  { equipment, demons }: Pick<GolvelliusState, 'equipment' | 'demons'>,
) {
  // Equipment flags are matched to names by their position in the table.
  const owned = GOLVELLIUS_EQUIPMENT.filter((_, at) => equipment[at]).map(({ name }) => name)
  const markers = new Map<string, (GolvelliusMarker & { state: MarkerState })[]>()
  for (const marker of GOLVELLIUS_MARKERS) {
    const key = cellKey(marker)
    // Equipment needs both: the cell has been seen and the item is owned. Boots that are owned
    // stay off while their shop is unseen.
    const isFound = found.has(key) && (!marker.equipName || owned.includes(marker.equipName))
    // The last flag is that of the final boss. His dungeon is off until seen, then found, and done
    // once he is beaten.
    const state = !isFound ? 'off' : marker.isLastBoss && demons.at(-1) ? 'done' : 'found'
    // Markers of one cell keep the order of the list. Each is copied, so the shared markers never
    // take on a state.
    markers.set(key, [...(markers.get(key) ?? []), { ...marker, state }])
  }
  return markers
}

const count = (isCounted: (location: GolvelliusLocation) => boolean) => GOLVELLIUS_LOCATIONS.filter(isCounted).length
const kindCount = (kind: LocationKind) => count((location) => location.kind === kind)
/**
 * True for the two places that give a ring outright and for the dungeon that holds one, three in
 * all.
 */
const hasEmeraldRing = ({ label }: Place) => label === EMERALD_RING || label === RING_DUNGEON

interface LegendRow {
  text: string
  sprite: string
  palette: GolvelliusPaletteName
}

/**
 * The counts come from the table of places, so an added place changes them by itself. Rings are
 * kept out of the gear, and the ring dungeon counts twice, once as a ring and once as a dungeon.
 */
export const GOLVELLIUS_MAP_LEGEND: readonly LegendRow[] = [
  {
    text: `Gear · ${count((location) => location.kind === 'item' && !hasEmeraldRing(location))}`,
    sprite: 'sword',
    palette: 'flame',
  },
  { text: `Mea · ${kindCount('mea')}`, sprite: 'potion', palette: 'meadow' },
  { text: `Emerald Ring · ${count(hasEmeraldRing)}`, sprite: 'ring', palette: 'jade' },
  { text: `Bible · ${kindCount('bible')}`, ...KIND_LOOKS.bible },
  { text: `Potion · ${kindCount('potion')}`, ...KIND_LOOKS.potion },
  { text: `Crystal · ${kindCount('crystal')}`, ...KIND_LOOKS.crystal },
  { text: `Dungeon · ${kindCount('dungeon')}`, ...DUNGEON_LOOK },
  { text: `Wise Woman · ${kindCount('wiseWoman')}`, ...KIND_LOOKS.wiseWoman },
  { text: 'Dina, Enny, Randar, Rio', ...KIND_LOOKS.friend },
  { text: `Password · ${kindCount('password')}`, ...KIND_LOOKS.password },
]
