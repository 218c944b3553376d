// What the map of a floor shows: where the party has been, and what it has seen from there.
import type { GlyphName } from './phantasyStar1Glyphs'
import {
  hexOf,
  isDoor,
  isExit,
  isFloor,
  isStairs,
  isWall,
  LAYOUT_LENGTH,
  phantasyStar1TileLabel,
  SIDE,
  type TileLook,
  tileKindOf,
  tileNeighbours,
} from './phantasyStar1Tiles'

interface DungeonFloor {
  /** Its tiles, row by row; of another length while they are not known. */
  layout: readonly number[]
  /** The party's tile, and where it looks: from the north, clockwise. */
  position: number | null
  direction: number | null
  walked: readonly number[]
  pits: readonly number[]
}

export interface DungeonCell {
  tile: number
  look?: TileLook
  glyph?: GlyphName
  isGlyphDark: boolean
  isCurrent: boolean
  /** Where an unexplored branch leads, in degrees from the right, clockwise. */
  branchAngle?: number
  title: string
  label?: string
}

const FACINGS: readonly { glyph: GlyphName; letter: string }[] = [
  { glyph: 'u', letter: 'N' },
  { glyph: 'r', letter: 'E' },
  { glyph: 'd', letter: 'S' },
  { glyph: 'l', letter: 'W' },
]

export function dungeonCellsGet({ layout, position, direction, ...known }: DungeonFloor): DungeonCell[] {
  const isLayoutKnown = layout.length === LAYOUT_LENGTH
  const kinds = isLayoutKnown ? layout : []
  const [walked, pits] = [new Set(known.walked), new Set(known.pits)]
  const current = position === null ? null : position & 0xff
  const facing = direction === null ? null : FACINGS[direction & 3]!
  const seen = new Set(current === null ? walked : [...walked, current])
  // From stairs the party sees nothing of the floor.
  const anchors = new Set([...seen].filter((tile) => !isStairs(kinds[tile])))

  return Array.from({ length: LAYOUT_LENGTH }, (_, tile) => {
    const raw = kinds[tile]
    const isCurrent = tile === current
    const [isSeen, isPit] = [seen.has(tile), pits.has(tile)]
    const isBeside = tileNeighbours(tile).some((neighbour) => anchors.has(neighbour))
    const isRevealed = isBeside && (isExit(raw) || isDoor(raw) || isStairs(raw))
    const isBranch = isBeside && !isSeen && !isPit && isFloor(raw)
    const isShown = isSeen || isPit || isRevealed
    const kind = raw === undefined || !isShown ? undefined : tileKindOf(raw)
    const look = () => {
      if (isBranch) return 'branch'
      if (isPit) return 'pit'
      if (isShown && isWall(raw)) return 'wall'
      return kind?.look ?? (isSeen ? 'walked' : undefined)
    }
    const compass = isCurrent && facing ? facing.letter : null
    const texts = [
      `#${tile} (${hexOf(tile)})`,
      raw !== undefined && `raw $${raw.toString(16).toUpperCase().padStart(2, '0')}`,
      isBranch ? 'Branch' : raw === undefined ? '—' : isShown ? phantasyStar1TileLabel(raw) : 'Unexplored',
      isPit && 'Pit (recorded)',
      compass && `facing ${compass}`,
    ]
    return {
      tile,
      look: look(),
      glyph: isCurrent && facing ? facing.glyph : isPit ? 'pit' : kind?.glyph,
      isGlyphDark: kind?.look === 'door' || kind?.look === 'exit',
      isCurrent,
      branchAngle: isBranch ? branchAngleOf(tile, seen) : undefined,
      title: texts.filter(Boolean).join(' · '),
      label: compass ? `Current tile, facing ${compass}` : isBranch ? 'Unexplored branch' : undefined,
    }
  })
}

/** Away from where the party has been. */
function branchAngleOf(tile: number, seen: ReadonlySet<number>): number {
  const column = tile % SIDE
  if (column < SIDE - 1 && seen.has(tile + 1)) return 180
  if (column > 0 && seen.has(tile - 1)) return 0
  return seen.has(tile + SIDE) ? -90 : 90
}
