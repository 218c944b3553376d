/*
 * Merges the store's separate lists of radio stations into the one order that the television
 * shows, and works out the cell of each. The house station leads, then come events, players'
 * playlists and the stations of systems. The same function serves the full page and a shorter row.
 * The result of `bigPictureStations` has to be passed to `stationCells` in the same order, since
 * cells refer to stations by index.
 */
import type { Id, Playlist } from '../../../../common/records'
import { byName, byPriority } from '../../radio/discoverMusicStations'
import type { RadioLists } from '../../radio/RadioStationsStore'
import {
  eventRadios,
  isEventRadio,
  isFeaturedRadio,
  isHouseRadio,
  promotedEventRadios,
  radioStationSystemCode,
} from '../../radio/radioStations'
import { type RadioBentoCell, radioBentoPlace } from './radioBento'

export interface BentoStations {
  stations: Playlist[]
  vantorRadio: Playlist | null
  /**
   * Holds all players' playlists, including those that the row leaves out.
   */
  promotedPlaylistIds: ReadonlySet<Id>
}

/**
 * The row takes the first station by priority for each of these, in this order, and skips a system
 * that has none.
 */
const ROW_SYSTEMS = ['NES', 'SNES', 'GENESIS']
const ROW_USER_LISTS = 6

/** All stations for the music page, or a selection for the dashboard's row. Each stands there once. */
export function bigPictureStations(lists: RadioLists, variant: 'page' | 'row'): BentoStations {
  const { systemRadios } = lists
  const byUsers = [...lists.personalizedRadios, ...lists.promotedUserPlaylists]
  const vantorRadio = byUsers.find(isHouseRadio) ?? null
  // The house station is taken out by id because it already stands at the front. `filter` makes a
  // new array, so sorting leaves the store's lists untouched.
  const userLists = byUsers.filter(({ id }) => id !== vantorRadio?.id).sort(byName)
  // Events are left out since they are added on their own, and would otherwise appear twice. A
  // station with no system code is dropped.
  const ofSystems = systemRadios
    .filter((playlist) => radioStationSystemCode(playlist) && !isEventRadio(playlist))
    .sort(byPriority)
  const isRow = variant === 'row'
  return {
    stations: [
      ...(vantorRadio ? [vantorRadio] : []),
      ...(isRow ? promotedEventRadios : eventRadios)(systemRadios),
      ...(isRow ? userLists.slice(0, ROW_USER_LISTS) : userLists),
      ...(isRow
        ? ROW_SYSTEMS.flatMap((code) => ofSystems.find((playlist) => radioStationSystemCode(playlist) === code) ?? [])
        : ofSystems),
    ],
    vantorRadio,
    promotedPlaylistIds: new Set(userLists.map(({ id }) => id)),
  }
}

/** Where the stations' cards stand, with one more cell for the "View all" tile where there is one. */
export const stationCells = (stations: Playlist[], hasTile = false): RadioBentoCell[] =>
  radioBentoPlace(
    stations.length + (hasTile ? 1 : 0),
    new Set(stations.flatMap((playlist, index) => (isFeaturedRadio(playlist) ? [index] : []))),
  )
