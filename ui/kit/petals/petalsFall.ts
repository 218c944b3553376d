/** One petal on its way down. Lengths are in pixels, times in seconds. */
interface Fall {
  startedAt: number
  seconds: number
  x: number
  sway: number
  top: number
  bottom: number
  angle: number
  turn: number
  scale: number
  opacities: [number, number]
  flickerSeconds: number
}

export interface Petal {
  colorIndex: number
  size: number
  /** When it falls for the first time; null once it has begun, or never will. */
  startsAt: number | null
  fall: Fall | null
}

interface PetalPose {
  x: number
  y: number
  /** In radians. */
  angle: number
  scale: number
  opacity: number
}

const between = (from: number, to: number) => from + Math.random() * (to - from)
const radians = (degrees: number) => (degrees * Math.PI) / 180

/** The petals begin one after the other, so that the shower grows. */
export const petalsCreate = (count: number, colorCount: number): Petal[] =>
  Array.from({ length: count }, (_, at) => ({
    colorIndex: Math.floor(Math.random() * colorCount),
    size: between(12, 26),
    startsAt: 0.05 * at + between(0, 1.2),
    fall: null,
  }))

/**
 * Starts the falls that are due at `now`, each through the whole area. While `isGoingOn` is false none starts: what is in
 * the air comes down, and a petal that has not begun never will.
 */
export function petalsMove(petals: Petal[], now: number, isGoingOn: boolean, area: { width: number; height: number }) {
  for (const petal of petals) {
    if (petal.startsAt !== null && !isGoingOn) petal.startsAt = null
    const isDue = petal.fall ? now >= fallEndGet(petal.fall) : petal.startsAt !== null && now >= petal.startsAt
    if (!isDue) continue
    petal.startsAt = null
    petal.fall = isGoingOn ? fallCreate(now, area) : null
  }
}

export const petalIsAwaited = ({ startsAt, fall }: Petal) => startsAt !== null || fall !== null

function fallCreate(startedAt: number, { width, height }: { width: number; height: number }): Fall {
  return {
    startedAt,
    seconds: between(6.5, 10.5),
    x: between(0, width),
    sway: between(-90, 90),
    top: between(-100, -24),
    bottom: height + 50,
    angle: radians(between(-50, 50)),
    turn: radians(between(320, 780)),
    scale: between(0.65, 1.15),
    opacities: [between(0.45, 0.9), between(0.25, 0.55)],
    flickerSeconds: between(0.9, 1.8),
  }
}

/** A petal that has landed rests until its last flicker, so that no two falls follow each other at the same pace. */
const fallEndGet = ({ startedAt, seconds, flickerSeconds }: Fall) =>
  startedAt + Math.max(seconds, (Math.ceil(seconds / 1.5) + 1) * flickerSeconds)

/** To and fro between 0 and 1, beginning at 0. */
const swing = (legs: number) => (1 - Math.cos(Math.PI * legs)) / 2

export function petalPoseGet(fall: Fall, now: number): PetalPose | null {
  const seconds = now - fall.startedAt
  const share = seconds / fall.seconds
  if (share >= 1) return null
  const [bright, faint] = fall.opacities
  return {
    // The petal is back above its place shortly before it lands.
    x: fall.x + fall.sway * swing(Math.min(2, share / 0.45)),
    y: fall.top + (fall.bottom - fall.top) * share,
    angle: fall.angle + fall.turn * share,
    scale: fall.scale,
    opacity: bright + (faint - bright) * swing(seconds / fall.flickerSeconds),
  }
}
