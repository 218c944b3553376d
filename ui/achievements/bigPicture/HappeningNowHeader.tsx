/*
 * Counts the daily and weekly event achievements and the jam games, and hands both figures to the
 * page header with a noun that fits the number. The two sources are read separately, so one figure
 * can stand there while the other is still missing.
 */
import { nounOf } from '../../../common/countText'
import { BigPicturePageHeader } from '../../bigPictureKit/headings'
import { dailyEventAchievements, weeklyEventAchievements } from '../../state/achievements/eventGroups'
import { playJamLoader } from '../../state/achievements/raEvents'
import { useActiveEvents } from '../../state/achievements/useActiveEvents'
import { useLoaded } from '../../state/loader/useLoaded'

/** What can be earned today and this week, in figures, as far as they are known. */
export function HappeningNowHeader() {
  const { groups } = useActiveEvents().value ?? {}
  const { games } = useLoaded(playJamLoader).value ?? {}
  // Undefined until the groups are there, and the flatMap below drops such a figure. A loaded
  // count of 0 is kept and shown.
  const challengeCount = groups && dailyEventAchievements(groups).length + weeklyEventAchievements(groups).length
  return (
    <BigPicturePageHeader
      title="Happening"
      titleAccent="Now"
      stats={[
        { value: challengeCount, noun: 'active challenge' },
        { value: games?.length, noun: 'jam game' },
      ].flatMap(({ value, noun }) => (value === undefined ? [] : [{ value, label: nounOf(value, noun) }]))}
    />
  )
}
