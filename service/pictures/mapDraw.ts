/*
 * Draws a tracker map as an SVG in the size of its source image, with one room for each cell.
 * Regions get their ground by their position in the list, and one generator seeded with the map's
 * id places the blocks of all rooms. A cell added in the middle therefore changes the blocks of
 * those after it.
 */
import type { StoredTrackerMap } from '../store/curationKinds'
import { svg } from './gamePictures'
import { type Random, randomCreate } from './random'

const GROUNDS = ['#3f7d4e', '#8a5a34', '#3d6a9e', '#7a4a8c', '#a3483f', '#8a8140', '#3b8580', '#6b6f7d', '#6a8f2f']

/** One room: ground, a few blocks, and openings where it has doors. */
function roomDraw(random: Random, x: number, y: number, width: number, height: number, ground: string): string {
  const unit = Math.max(1, Math.floor(width / 16))
  // In a room 64 by 64 the unit is 4: blocks are 4 to 20 wide and 8 high, and keep 4 from each
  // wall.
  const blocks = Array.from({ length: 5 }, () => {
    const blockWidth = unit * Math.ceil(random.between(1, 5))
    const left = x + unit + random.between(0, width - blockWidth - 2 * unit)
    const top = y + unit + random.between(0, height - 4 * unit)
    return `M${left.toFixed(0)} ${top.toFixed(0)}h${blockWidth}v${2 * unit}h${-blockWidth}z`
  })
  return `<rect x="${x}" y="${y}" width="${width}" height="${height}" fill="${ground}"/><path fill="#0b0f14" opacity=".45" d="${blocks.join('')}"/>`
}

/** A made-up picture of the whole map, cell by cell. */
export function mapDraw(map: StoredTrackerMap): string {
  const random = randomCreate(map.id)
  const { cellWidth, cellHeight, offsetX, offsetY, sourceImageWidth, sourceImageHeight } = map
  // The tenth region has the colour of the first again.
  const grounds = new Map(map.regions.map(({ id }, index) => [id, GROUNDS[index % GROUNDS.length]!]))
  const rooms = map.cells.map(({ col, row, regionId }) => {
    // A cell without a known region gets one of the first three colours by chance.
    const ground = grounds.get(regionId ?? '') ?? GROUNDS[Math.floor(random.next() * 3)]!
    return roomDraw(random, offsetX + col * cellWidth, offsetY + row * cellHeight, cellWidth, cellHeight, ground)
  })
  return svg(
    sourceImageWidth,
    sourceImageHeight,
    `<rect width="100%" height="100%" fill="#0b0f14"/><g shape-rendering="crispEdges">${rooms.join('')}</g>`,
  )
}
