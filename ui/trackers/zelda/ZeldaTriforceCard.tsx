import { useId } from 'react'
import { TrackerCard } from '../kit/TrackerPanel'
import { isLevelCleared, type ZeldaState } from './zeldaState'

const SIDE = 40
const HEIGHT = 34.64

/** From the left: pieces 1 to 3 in the middle row, 4 to 8 below, and the last level's on top. */
const PIECES = [
  ...[1, 2, 3].map((level, at) => ({ level, row: 1, at })),
  ...[4, 5, 6, 7, 8].map((level, at) => ({ level, row: 2, at })),
  { level: 9, row: 0, at: 0 },
]

/** Every second triangle of a row stands on its point. */
function trianglePoints(row: number, at: number): string {
  const left = ((2 - row) * SIDE) / 2 + (at * SIDE) / 2
  const [top, bottom] = [row * HEIGHT, (row + 1) * HEIGHT]
  const [base, point] = at % 2 ? [top, bottom] : [bottom, top]
  return `${left},${base} ${left + SIDE},${base} ${left + SIDE / 2},${point}`
}

export function ZeldaTriforceCard({ state }: { state: ZeldaState }) {
  // The debug tools show the tracker a second time, and a gradient of the hidden one would paint nothing.
  const goldId = useId()
  return (
    <TrackerCard title="Triforce" className="zelda-triforce">
      <svg viewBox="-1 -1 122 106" role="img" aria-label="Pieces of the Triforce">
        <linearGradient id={goldId} x2="0" y2="1">
          <stop stopColor="#fde68a" />
          <stop offset="1" stopColor="#e0a32e" />
        </linearGradient>
        {PIECES.map(({ level, row, at }) => (
          <polygon
            key={level}
            points={trianglePoints(row, at)}
            fill={isLevelCleared(state, level) ? `url(#${goldId})` : '#27323a'}
            stroke="#0b1210"
            strokeWidth="1.5"
          >
            <title>{`Level ${level}`}</title>
          </polygon>
        ))}
      </svg>
    </TrackerCard>
  )
}
