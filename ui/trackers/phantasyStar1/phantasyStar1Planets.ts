// The solar system of Algol, and on which of its planets the party is.

export const ALGOL_PLANETS = [
  { id: 0, name: 'Palma', description: 'Green planet', colour: '#3f9a52', orbit: [32, 24], angle: 215 },
  { id: 1, name: 'Motavia', description: 'Desert planet', colour: '#d9a441', orbit: [50, 38], angle: 345 },
  { id: 2, name: 'Dezoris', description: 'Ice planet', colour: '#a9dcef', orbit: [66, 52], angle: 110 },
] as const

const SPACE = 3
const PLANET_LAST = 2
/** By the game's number of a place. */
const PHANTASY_STAR1_LOCATION_PLANETS = [
  ...[0, 1, 2, null, 0, 0, 0, 1, 1, 1, 1, 1],
  ...[0, 0, 0, 1, 0, 2, 1, 2, 2, 1, 1, 2],
]

/**
 * Answers on which planet the party is, each time that the game is looked at; null when it cannot be told. In towns the
 * game does not say, so that it needs to be followed.
 */
export function planetResolverCreate() {
  let [lastGroup, lastLocation, lastPlanet]: (number | null)[] = [null, null, null]

  return function phantasyStar1ResolvePlanet(mapGroup: number, locationId: number): number | null {
    const [groupBefore, locationBefore] = [lastGroup!, lastLocation!]
    lastGroup = mapGroup
    lastLocation = locationId
    if (mapGroup <= PLANET_LAST) {
      lastPlanet = mapGroup
      return mapGroup
    }
    if (mapGroup === SPACE) return lastPlanet!
    const planet = PHANTASY_STAR1_LOCATION_PLANETS[locationId] ?? null
    const hasLanded = groupBefore === SPACE
    const isOtherTown = groupBefore > SPACE && locationBefore > SPACE && locationId !== locationBefore
    if ((hasLanded || isOtherTown) && planet !== null) lastPlanet = planet
    return lastPlanet ?? planet
  }
}

export interface MapHeading {
  title: string
  /** Beside it: a floor, or the kind of place. */
  floor: string | null
}

export function phantasyStar1PlanetHeading(planetId: number | null, mapGroup: number): MapHeading {
  if (mapGroup === SPACE) return { title: 'Algol', floor: 'Space' }
  const planet = ALGOL_PLANETS.find(({ id }) => id === planetId)
  if (!planet) return { title: 'Algol', floor: null }
  return { title: planet.name, floor: mapGroup > SPACE ? 'Town' : 'Overworld' }
}
