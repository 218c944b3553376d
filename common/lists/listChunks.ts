const PIECE_LENGTH = 250

/** Packed or copied whole, the lists of a large library would hold the event loop for long. */
export function* listChunks<Element>(list: readonly Element[]): Generator<Element[]> {
  for (let at = 0; at < list.length; at += PIECE_LENGTH) yield list.slice(at, at + PIECE_LENGTH)
}
