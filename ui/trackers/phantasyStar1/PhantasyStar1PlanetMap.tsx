/*
 * Draws a sun with its planets on tilted orbits, and a list of the planets below. The grid and the
 * planets' places are worked out once, when the module loads; a render only marks the planet whose
 * id equals planetId. The orbits are tilted by an SVG rotation, while the planets' points are
 * tilted by calculation in placeOf. Both use TILT and CENTRE, and so the planets sit on their
 * lines.
 */
import { useId } from 'react'
import { TrackerCard } from '../kit/TrackerPanel'
import { PhantasyStar1MapHeading } from './PhantasyStar1MapHeading'
import { ALGOL_PLANETS, type MapHeading, phantasyStar1PlanetHeading } from './phantasyStar1Planets'

const SIDE = 160
const CENTRE = 80
/**
 * Degrees. As y grows downwards in SVG, the negative angle lifts the right end of the orbits.
 */
const TILT = -14
/** The paper goes on left and right of the drawing. */
const PAPER_LEFT = -SIDE
/**
 * The grid thus runs from -160 to 320, while the viewBox shows only 0 to 160.
 */
const PAPER_RIGHT = 2 * SIDE
const SQUARE = 10
/**
 * Leaves out both ends: from 0 to 160 it gives the 15 values 10, 20 and so on up to 150. The span
 * has to be a multiple of SQUARE.
 */
const lines = (from: number, to: number) =>
  Array.from({ length: (to - from) / SQUARE - 1 }, (_, line) => from + SQUARE * (line + 1))
/**
 * All the lines go into one path, as separate moves.
 */
const GRID = [
  ...lines(PAPER_LEFT, PAPER_RIGHT).map((x) => `M${x} 0V${SIDE}`),
  ...lines(0, SIDE).map((y) => `M${PAPER_LEFT} ${y}H${PAPER_RIGHT}`),
].join('')
const radians = (degrees: number) => (degrees * Math.PI) / 180

/** A point on the planet's orbit, which is a tilted oval. */
function placeOf({ orbit: [radiusX, radiusY], angle }: (typeof ALGOL_PLANETS)[number]) {
  // First the point on the level oval, around 0. The angle is the oval's parameter, and equals the
  // direction seen from the centre only at the ends of the axes or on a circle.
  const [x, y] = [radiusX * Math.cos(radians(angle)), radiusY * Math.sin(radians(angle))]
  // Then the same turn that rotate(TILT) makes. With radiusX 50 and angle 0, the point (50, 0)
  // lands at about x 128.5, y 67.9. Change the tilt in one place only, and the planets leave their
  // orbits.
  const [cosine, sine] = [Math.cos(radians(TILT)), Math.sin(radians(TILT))]
  return { x: CENTRE + x * cosine - y * sine, y: CENTRE + x * sine + y * cosine }
}
/**
 * Finished points allow planets and names to be drawn outside the rotated group, so the text stays
 * level.
 */
const planets = ALGOL_PLANETS.map((planet) => ({ ...planet, ...placeOf(planet) }))

interface PhantasyStar1PlanetMapProps {
  /**
   * With null, no planet gets a ring and the list shows no description.
   */
  planetId: number | null
  mapGroup: number
  /** Of a preview. */
  heading?: MapHeading
}

/** The sun Algol and its planets, with a ring around the one that the party is on. */
export function PhantasyStar1PlanetMap({ planetId, mapGroup, heading }: PhantasyStar1PlanetMapProps) {
  // The debug tools show the tracker a second time.
  const sunId = useId()
  return (
    <TrackerCard className="phantasy-planets">
      <PhantasyStar1MapHeading heading={heading ?? phantasyStar1PlanetHeading(planetId, mapGroup)} />
      <svg viewBox={`0 0 ${SIDE} ${SIDE}`} role="img" aria-label="Algol solar system">
        <defs>
          <radialGradient id={sunId} cx="0.4" cy="0.35">
            <stop offset="0" stopColor="#fff6cf" />
            <stop offset="0.5" stopColor="#f7bb3d" />
            <stop offset="1" stopColor="#d9701c" />
          </radialGradient>
        </defs>
        <path className="algol-lines" d={GRID} />
        <path className="algol-cross" d={`M${CENTRE} 0V${SIDE}M${PAPER_LEFT} ${CENTRE}H${PAPER_RIGHT}`} />
        <text x={CENTRE} y="10" className="algol-title">
          THE ALGOL SOLAR SYSTEM
        </text>
        <g transform={`rotate(${TILT} ${CENTRE} ${CENTRE})`}>
          {planets.map(({ id, orbit: [rx, ry] }) => (
            <ellipse key={id} cx={CENTRE} cy={CENTRE} rx={rx} ry={ry} className="algol-orbit" />
          ))}
        </g>
        <circle cx={CENTRE} cy={CENTRE} r="18" className="algol-corona" />
        <circle cx={CENTRE} cy={CENTRE} r="14" fill={`url(#${sunId})`} />
        {planets.map(({ id, name, colour, x, y }) => {
          const isCurrent = id === planetId
          // The highlight and the name are placed by this radius, so they move along with it: the
          // name is 18.5 below the centre of the current planet and 14 below that of the others.
          const radius = isCurrent ? 7.5 : 5.5
          // The current planet gets two equal rings, one on the other; the second bears
          // data-pulsing, so that it can be styled apart from the still one.
          return (
            <g key={id} className="algol-planet" data-current={isCurrent || undefined}>
              {isCurrent &&
                [false, true].map((isPulsing) => (
                  <circle key={String(isPulsing)} cx={x} cy={y} r="10.5" data-pulsing={isPulsing || undefined} />
                ))}
              <circle cx={x} cy={y} r={radius} fill={colour} />
              <circle cx={x - radius / 3} cy={y - radius / 3} r={radius / 4} fill="#fff" opacity="0.75" />
              <text x={x} y={y + radius + (isCurrent ? 11 : 8.5)}>
                {name.toUpperCase()}
              </text>
            </g>
          )
        })}
      </svg>
      <ul>
        {ALGOL_PLANETS.map(({ id, name, description, colour }) => (
          <li key={id} aria-current={id === planetId ? 'location' : undefined}>
            <i style={{ background: colour }} />
            {id === planetId ? (
              <span>
                <b>{name}</b> · {description}
              </span>
            ) : (
              name
            )}
          </li>
        ))}
      </ul>
    </TrackerCard>
  )
}
