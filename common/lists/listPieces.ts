const PIECE_LENGTH = 1000

/** A library's lists hold the event loop for long when they are packed or copied whole. */
export function* listPieces<Element>(list: readonly Element[]): Generator<Element[]> {
  for (let at = 0; at < list.length; at += PIECE_LENGTH) yield list.slice(at, at + PIECE_LENGTH)
}
