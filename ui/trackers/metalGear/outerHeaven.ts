// A plan of Outer Heaven that fills as the player gets further.

/** Five rows of eight cells: "_" is no room, "o" one with nothing in it, and a digit a door for that key card. */
const FLOORS = [
  { building: 'Jungle', floor: 'Perimeter', from: 0, rows: 'So_oTo__ _ooo_oo_ __oH__o_ __oooIoV ____o___' },
  { building: 'Building 1', floor: '1F', from: 14, rows: 'Voo1oHo_ o__o__o_ oIoo_2oo o__D__oH oooo_ooV' },
  { building: 'Building 1', floor: 'B1', from: 25, rows: 'V_oooo__ o_o__G_I oHo_3oo_ o___o__o ooLooHoo' },
  { building: 'Building 2', floor: '1F', from: 36, rows: 'Vooo4oo_ _o__o_H_ _oIoo_oo _D__o__V _ooEooo_' },
  { building: 'Building 2', floor: '2F', from: 46, rows: 'Vo5oo_o_ _o__oHo_ _ooLo_I_ ____o_oo _Hoooo_V' },
  { building: 'Building 2', floor: 'B1', from: 56, rows: 'V_ooGoo_ o_o___o_ ooo6_HoI __o__o__ __ooooo_' },
  { building: 'Building 3', floor: '1F', from: 64, rows: 'Voo7ooo_ _E__o_H_ _ooooIo_ _o__o__o _ooDoooV' },
  { building: 'Building 3', floor: 'B2', from: 80, rows: 'V_oo8ooo o_o___Lo oooHoo_o __o__o_o __oooo_B' },
]

/**
 * Only letters with a meaning of their own are listed. Plain rooms, gaps and door digits give
 * undefined, which the type admits and the plan below relies on for its titles.
 */
export const OUTER_HEAVEN_MARKERS: Readonly<Record<string, { sprite: string; label: string } | undefined>> = {
  S: { sprite: 'flag', label: 'Insertion' },
  H: { sprite: 'hostage', label: 'Hostage' },
  I: { sprite: 'crate', label: 'Item' },
  G: { sprite: 'gasmask', label: 'Gas' },
  L: { sprite: 'goggles', label: 'Laser' },
  E: { sprite: 'blastsuit', label: 'Electric floor' },
  D: { sprite: 'flashlight', label: 'Dark room' },
  V: { sprite: 'elev', label: 'Stairs / elevator' },
  T: { sprite: 'truck', label: 'Truck' },
  B: { sprite: 'mgear', label: 'Metal Gear' },
}

/** Who answers on the radio, and from when on. */
export const METAL_GEAR_CONTACTS = [
  { name: 'Big Boss', frequency: '120.85', from: 0 },
  { name: 'Schneider', frequency: '120.79', from: 12 },
  { name: 'Diane', frequency: '120.33', from: 40 },
  { name: 'Jennifer', frequency: '120.48', from: 60 },
]

const NO_ROOM = '_'
const HOSTAGE = 'H'
/**
 * One past the highest progress, so the last floor spans 80 to 101 and its share stays just under
 * 1 even at 100.
 */
const END = 101

export interface PlanCell {
  token: string
  isRoom: boolean
  isVisited: boolean
  isPlayer: boolean
  isLocked: boolean
  title?: string
}

/**
 * Progress 41 lies halfway between 36 and 46, so the first floor of Building 2 is current with a
 * share of 0.5. Of its 25 rooms 0.15 + 0.4 = 0.55 are visited, which rounds to 14. Floors before
 * it are full and later ones empty.
 */
export function outerHeavenPlan(progress: number, cards: readonly number[]) {
  // Relies on `from` rising through the list and on progress being at least 0; below that no floor
  // would be found and the next line would throw.
  const current = FLOORS.findLastIndex(({ from }) => from <= progress)
  const { from } = FLOORS[current]!
  const share = Math.min(1, (progress - from) / Math.max(1, (FLOORS[current + 1]?.from ?? END) - from))
  const floors = FLOORS.map(({ building, floor, rows }, at) => {
    const tokens = [...rows.replaceAll(' ', '')]
    const roomCount = tokens.filter((token) => token !== NO_ROOM).length
    // At least one room, so that the current floor has a place for the player.
    const onCurrent = Math.max(1, Math.round(roomCount * (0.15 + 0.8 * share)))
    const visitedCount = at < current ? roomCount : at === current ? onCurrent : 0
    // Counts rooms in reading order, gaps left out. The player stands in the last visited one, so
    // at most one cell of the whole plan is theirs.
    let room = 0
    const cells = tokens.map((token): PlanCell => {
      const isRoom = token !== NO_ROOM
      if (isRoom) room++
      // For letters and gaps this is NaN, which fails `> 0`, so only digits become doors.
      const card = Number(token)
      const isLocked = card > 0 && !cards.includes(card)
      const door = card > 0 ? `Card ${card} door${isLocked ? ' (no card)' : ''}` : undefined
      return {
        token,
        isRoom,
        isLocked,
        title: door ?? OUTER_HEAVEN_MARKERS[token]?.label,
        isVisited: isRoom && room <= visitedCount,
        isPlayer: isRoom && at === current && room === visitedCount,
      }
    })
    return { building, floor, cells, roomCount, visitedCount, isCurrent: at === current, isFuture: at > current }
  })
  // Counted from the plan's own H cells, not from the number of hostages the game keeps.
  const hostages = floors.flatMap(({ cells }) => cells.filter(({ token }) => token === HOSTAGE))
  const sum = (counts: number[]) => counts.reduce((total, count) => total + count, 0)
  return {
    floors,
    where: `${FLOORS[current]!.building} · ${FLOORS[current]!.floor}`,
    roomsVisited: sum(floors.map(({ visitedCount }) => visitedCount)),
    roomsTotal: sum(floors.map(({ roomCount }) => roomCount)),
    hostagesVisited: hostages.filter(({ isVisited }) => isVisited).length,
    hostagesTotal: hostages.length,
  }
}
