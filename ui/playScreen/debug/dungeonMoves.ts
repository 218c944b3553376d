// The move dumps of Phantasy Star: the four steps, and the memory addresses that tell where the party stands.
export interface DungeonProbe {
  /**
   * The field names are the keys that `DUNGEON_VALUES` selects by. The compiler refuses a row
   * whose field is missing here, but it doesn't report a field that has no row.
   */
  dungeonDirection: number | null
  dungeonPosition: number | null
  dungeonIndex: number | null
  idx000cEngineGuess: number | null
  idx0075FacingGuess: number | null
  idx125aMapCellGuess: number | null
  idx125b: number | null
  idx125c: number | null
}

/**
 * `as const` keeps each `move` as a literal type, so that a union of the four moves can be derived
 * from this list instead of being written twice.
 */
export const DUNGEON_MOVES = [
  { move: 'forward', label: 'Forward', arrow: '↑', key: 'ArrowUp', stepNote: 'forward' },
  { move: 'back', label: 'Back', arrow: '↓', key: 'ArrowDown', stepNote: 'back' },
  { move: 'turn-left', label: 'Turn left', arrow: '←', key: 'ArrowLeft', stepNote: 'turn left' },
  { move: 'turn-right', label: 'Turn right', arrow: '→', key: 'ArrowRight', stepNote: 'turn right' },
] as const

interface DungeonValue {
  /**
   * The offset from $C000, while `cpuHex` gives the same byte as the console's CPU addresses it:
   * 0x30A + 0xC000 = $C30A, and 0x125A + 0xC000 = $D25A. Both are plain texts and neither is
   * computed from the other, so they have to be changed together.
   */
  indexHex: string
  cpuHex: string
  value: keyof DungeonProbe
  hint: string
}

/**
 * The first group takes its meanings from a disassembly's labels, the second from what was
 * observed in traces, so its hints are findings and not definitions.
 */
export const DUNGEON_VALUES: { title: string; values: DungeonValue[] }[] = [
  {
    title: 'Disassembly labels (ps1.constants.asm)',
    values: [
      {
        indexHex: '0x30A',
        cpuHex: '$C30A',
        value: 'dungeonDirection',
        hint: 'Dungeon_direction — facing in dungeon mode.',
      },
      {
        indexHex: '0x30C',
        cpuHex: '$C30C',
        value: 'dungeonPosition',
        hint: 'Dungeon_position — tile index into layout at $CB00.',
      },
      { indexHex: '0x30D', cpuHex: '$C30D', value: 'dungeonIndex', hint: 'Dungeon_index — dungeon / floor id.' },
    ],
  },
  {
    title: 'Legacy WRAM probes (trace calibration)',
    values: [
      {
        indexHex: '0x0C',
        cpuHex: '$C00C',
        value: 'idx000cEngineGuess',
        hint: 'Volatile / every-frame; not map position (see dungeon-0007…0033).',
      },
      {
        indexHex: '0x75',
        cpuHex: '$C075',
        value: 'idx0075FacingGuess',
        hint: 'Facing: only 5 or 10 in traces; flips on 90° turns, stable across forward steps.',
      },
      {
        indexHex: '0x125A',
        cpuHex: '$D25A',
        value: 'idx125aMapCellGuess',
        hint: 'Map / cell id — changes when moving to a new dungeon tile.',
      },
      {
        indexHex: '0x125B',
        cpuHex: '$D25B',
        value: 'idx125b',
        hint: 'Often 0 in long runs; flag or spare — watch if non-zero.',
      },
      {
        indexHex: '0x125C',
        cpuHex: '$D25C',
        value: 'idx125c',
        hint: 'Pairs with $D25A (often +1 or same); can split briefly at corner turns.',
      },
    ],
  },
]
