/*
 * Builds the ordered cards for "Discover Music" and picks the drawer's live stations. The house
 * station and the events come first, then what belongs to users, then the system stations by
 * priority. The page gets the whole list; the section caps the last two groups and reports through
 * hasMore whether it cut any of them. The store's arrays are not reordered, since sorting works on
 * copies.
 */
import type { SystemCodeType } from '../../../common/enumerations'
import type { Playlist } from '../../../common/records'
import type { RadioLists } from './RadioStationsStore'
import {
  eventRadios,
  isEventRadio,
  isHouseRadio,
  promotedEventRadios,
  radioStationKey,
  radioStationSystemCode,
} from './radioStations'

/** The dashboard's selection always has these. */
const PINNED_SYSTEMS: SystemCodeType[] = ['NES', 'SNES', 'GENESIS']
const SECTION_LIMIT = 6

/**
 * A null or undefined order counts as the missing value, by default behind all others. Equal
 * orders give 0, so the name decides; byName relies on that by giving 0 for both.
 */
const byOrder =
  (orderOf: (playlist: Playlist) => number | null | undefined, missing = Number.MAX_SAFE_INTEGER) =>
  (a: Playlist, b: Playlist) =>
    (orderOf(a) ?? missing) - (orderOf(b) ?? missing) || a.name.localeCompare(b.name)

export const byName = byOrder(() => 0)
export const byPriority = byOrder(({ priority }) => priority)

/**
 * The stations of "Discover Music" in their order: a short selection for the dashboard's section, all of them for the
 * page. Each stands there once.
 */
export function discoverMusicStations(lists: RadioLists, variant: 'section' | 'page') {
  const { systemRadios } = lists
  const personal = lists.personalizedRadios.toSorted(byName)
  const promoted = lists.promotedUserPlaylists.toSorted(byOrder(({ promotedOrder }) => promotedOrder))
  // Taken out of whichever list has it first. Its id is then filtered from the other groups, so it
  // is not shown twice.
  const house = [...lists.personalizedRadios, ...lists.promotedUserPlaylists, ...systemRadios].find(isHouseRadio)
  const events = variant === 'page' ? eventRadios(systemRadios) : promotedEventRadios(systemRadios)
  const isOther = (playlist: Playlist) => playlist.id !== house?.id
  const ofUsers = [...personal, ...promoted].filter(isOther)
  const stations = systemRadios
    .filter((playlist) => isOther(playlist) && !isEventRadio(playlist) && radioStationSystemCode(playlist))
    .sort(byPriority)
  const featured = [...(house ? [house] : []), ...events]
  const total = featured.length + ofUsers.length + stations.length
  if (variant === 'page') return { cards: [...featured, ...ofUsers, ...stations], hasMore: false, total }

  // Stations are sorted already, so find gives a system's first by priority. A system without a
  // station adds nothing.
  const pinned = PINNED_SYSTEMS.flatMap(
    (code) => stations.find((playlist) => radioStationSystemCode(playlist) === code) ?? [],
  )
  const ofUsersShown = ofUsers.slice(0, SECTION_LIMIT)
  // Users' cards use up the limit first, but pinned stations are not cut: with 2 users' cards 4
  // stations follow, with 6 still the pinned 3.
  const stationsShown = [...pinned, ...stations.filter((playlist) => !pinned.includes(playlist))].slice(
    0,
    Math.max(pinned.length, SECTION_LIMIT - ofUsersShown.length),
  )
  return {
    cards: [...featured, ...ofUsersShown, ...stationsShown],
    hasMore: ofUsers.length + stations.length > ofUsersShown.length + stationsShown.length,
    total,
  }
}

/** The live stations of the service, for the drawer. */
export const liveStations = ({ systemRadios }: Pick<RadioLists, 'systemRadios'>): Playlist[] =>
  systemRadios.filter((playlist) => radioStationKey(playlist)).sort(byOrder(({ priority }) => priority, 0))
