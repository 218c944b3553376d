// Finds the address of a game's value: each capture keeps only the addresses whose bytes have changed as the player
// says.

type Comparison = (before: number, now: number, delta: number) => boolean

/**
 * The bytes are compared as plain numbers from 0 to 255, without wrapping: a byte that goes from
 * 250 to 4 counts as decreased by 246, not as increased by 10. `satisfies` checks the shape of
 * each entry and still keeps the exact keys, from which `ScanFilterKind` is made.
 */
export const SCAN_FILTERS = {
  changed: { label: 'Changed', isKept: (before, now) => now !== before },
  unchanged: { label: 'Unchanged', isKept: (before, now) => now === before },
  increased: { label: 'Increased', isKept: (before, now) => now > before },
  decreased: { label: 'Decreased', isKept: (before, now) => now < before },
  increased_by: { label: 'Increased by…', hasDelta: true, isKept: (before, now, delta) => now - before === delta },
  decreased_by: { label: 'Decreased by…', hasDelta: true, isKept: (before, now, delta) => before - now === delta },
} as const satisfies Record<string, { label: string; hasDelta?: true; isKept: Comparison }>

export type ScanFilterKind = keyof typeof SCAN_FILTERS

/**
 * Tests whether the key is present, since the filters that need no number leave it out altogether.
 */
export const hasDelta = (kind: ScanFilterKind): boolean => 'hasDelta' in SCAN_FILTERS[kind]

interface ScanStep {
  at: string
  filter: ScanFilterKind
  /**
   * Undefined for filters that take no number, so that a delta which was passed but not used
   * doesn't enter the history.
   */
  exactDelta: number | undefined
  candidatesBefore: number
  candidatesAfter: number
}

export interface Scan {
  /** The last capture, with which the next one is compared. */
  bytes: Uint8Array
  /** Offsets in the region, in ascending order. */
  candidates: Uint32Array
  /**
   * Oldest step first; the starting capture adds no step.
   */
  history: ScanStep[]
}

/**
 * Nothing is ruled out yet, so each offset is a candidate: four bytes give 0, 1, 2, 3.
 */
export const scanStart = (bytes: Uint8Array): Scan => ({
  bytes,
  candidates: offsetsFind(bytes.length, (at) => at),
  history: [],
})

/**
 * Compares with the previous capture, not with the first one, and returns a new scan without
 * changing the old. Both captures must cover the same region, because one offset is read from
 * both. With candidates 2, 5, 9 whose bytes go from 3, 7, 7 to 4, 7, 9, `increased` keeps 2 and 9.
 */
export function scanFilter(scan: Scan, bytes: Uint8Array, filter: ScanFilterKind, delta: number): Scan {
  const isKept: Comparison = SCAN_FILTERS[filter].isKept
  const candidates = offsetsFind(scan.candidates.length, (at) => {
    const offset = scan.candidates[at]!
    return isKept(scan.bytes[offset]!, bytes[offset]!, delta) ? offset : null
  })
  const step: ScanStep = {
    at: new Date().toISOString(),
    filter,
    exactDelta: hasDelta(filter) ? delta : undefined,
    candidatesBefore: scan.candidates.length,
    candidatesAfter: candidates.length,
  }
  return { bytes, candidates, history: [...scan.history, step] }
}

/** A plain loop: a console can have millions of addresses, and array methods would stop the game for too long. */
function offsetsFind(count: number, offsetAt: (at: number) => number | null): Uint32Array {
  // Sized for the case that nothing is dropped; the `slice` at the end copies just the part that
  // was filled.
  const offsets = new Uint32Array(count)
  let length = 0
  for (let at = 0; at < count; at++) {
    const offset = offsetAt(at)
    // Compared with null and not tested for truth, because offset 0 is a valid result.
    if (offset !== null) offsets[length++] = offset
  }
  return offsets.slice(0, length)
}

export const cpuLabel = (address: number): string => `$${address.toString(16).toUpperCase()}`

/**
 * `candidates` is a generator and can be run through just once, so each export needs a new
 * document.
 */
export const scanDocument = ({ bytes, candidates, history }: Scan, address: number) => ({
  format: 'vantor-memory-scan',
  version: 1,
  exportedAt: new Date().toISOString(),
  region: { address, length: bytes.length },
  note: 'Cheat Engine–style scan: baseline → repeated “capture & filter” narrows candidates. Values are from the last capture.',
  history,
  candidateCount: candidates.length,
  candidates: candidatesList(bytes, candidates, address),
})

function* candidatesList(bytes: Uint8Array, candidates: Uint32Array, address: number) {
  for (const offset of candidates) yield { offset, value: bytes[offset], cpu: cpuLabel(address + offset) }
}
