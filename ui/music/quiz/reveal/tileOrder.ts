// In which order the tiles over a question's picture go. It depends on the question's id alone, so everybody sees the
// same picture after the same time.
export const TILE_COLUMNS = 42
export const TILE_ROWS = Math.max(14, Math.round((9 * TILE_COLUMNS) / 16))
export const TILES = TILE_COLUMNS * TILE_ROWS

/** 32-bit FNV-1a over the UTF-16 code units. */
function hashOf(text: string): number {
  let hash = 0x811c9dc5
  for (let at = 0; at < text.length; at++) hash = Math.imul(hash ^ text.charCodeAt(at), 0x01000193)
  return hash >>> 0
}

/** The tiles, counted row by row from the top left, the first to go first. */
export function tileOrderOf(questionId: string): number[] {
  let hash = hashOf(questionId)
  const order = Array.from({ length: TILES }, (_, tile) => tile)
  for (let last = TILES - 1; last > 0; last--) {
    hash = Math.imul(hash ^ (hash >>> 13), 0x4bf19f61)
    const other = Math.abs((hash | 0) + 9743 * last) % (last + 1)
    ;[order[last], order[other]] = [order[other]!, order[last]!]
  }
  return order
}

export function tilesRevealed(elapsedMs: number, timeLimitMs: number): number {
  const share = timeLimitMs > 0 ? Math.max(0, Math.min(elapsedMs, timeLimitMs)) / timeLimitMs : 0
  return Math.floor(share * TILES)
}
