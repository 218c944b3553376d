import { ChartNoAxesColumn, Gift, LayoutGrid, type LucideIcon, Music, Star, Timer, Trophy } from 'lucide-react'

export interface DiscoverLink {
  label: string
  href: string
  icon: LucideIcon
  /** The link is marked while the path begins with one of these. */
  paths: string[]
}

const link = (label: string, icon: LucideIcon, href: string, ...otherPaths: string[]): DiscoverLink => ({
  label,
  icon,
  href,
  paths: [href.slice(0, -1), ...otherPaths],
})

const achievements = link('Achievements', Trophy, '/library/playjam/')
const rewards = link('Rewards', Gift, '/library/rewards/', '/fullscreen/rewards')

/** The places of the library that belong to no system, in the order of the wide menu. */
export const discoverLinks: readonly DiscoverLink[] = [
  link('Challenges', Timer, '/library/challenges/'),
  achievements,
  rewards,
  link('Music', Music, '/library/music/', '/library/quizes'),
  link('Favorites', Star, '/library/favorites/'),
  link('Collections', LayoutGrid, '/library/discover-collections/', '/library/collections'),
  // Never marked: it leads to a settings page, where another menu stands.
  { label: 'Leaderboards', icon: ChartNoAxesColumn, href: '/settings/achievements/?tab=leaderboards', paths: [] },
]

/** The narrow menu has rewards before achievements. */
const narrowPlaces = new Map([
  [achievements, rewards],
  [rewards, achievements],
])
export const discoverLinksNarrow = discoverLinks.map((entry) => narrowPlaces.get(entry) ?? entry)
