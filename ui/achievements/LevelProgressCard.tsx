/*
 * Shows the player's level, the progress to the next one and three figures in a card. Level and
 * figures come from the achievements store, while the rank is asked for separately by the user's
 * id. The card therefore appears as soon as the progression is there, and the rank fills in later.
 * The small LevelStat lays out each figure with its note.
 */
import './achievements.css'
import { Trophy } from 'lucide-react'
import { AlertBox } from '../kit/AlertBox'
import { FallbackPicture } from '../kit/covers/FallbackPicture'
import { formatNumber } from '../kit/format/formatters'
import { ProgressBar } from '../kit/ProgressBar'
import { Spinner } from '../kit/Spinner'
import { useAuth } from '../state/account/AuthenticationProvider'
import { type LeaderboardPeriod, useAchievements, useGlobalRank } from '../state/achievements/AchievementsStore'
import { Belt } from './Belt'
import { levelProgressPercent } from './progressionDisplay'

/**
 * Names the board that a rank was found on. The Record type makes the compiler demand a name for
 * each period.
 */
const boardNames: Record<LeaderboardPeriod, string> = {
  ALL_TIME: 'All-time leaderboard',
  '30D': '30-day leaderboard',
  '7D': '7-day leaderboard',
}

/** The player's level, how far the next one is, and how he compares with others. */
export function LevelProgressCard() {
  // The error is looked at only while there is no progression, so a failed reload leaves the last
  // known level on the screen.
  const { value, isLoading, error } = useAchievements()
  // Undefined until the leaderboards have answered, null when none lists the player.
  const { value: place } = useGlobalRank(useAuth().userId)
  const progression = value?.progression
  // Without a progression an error goes before the spinner, and with neither the card takes no
  // room.
  if (!progression) {
    if (error !== undefined) return <AlertBox type="error" message={error} />
    return isLoading ? <Spinner isLate className="kit-card level-card justify-center" /> : null
  }
  // xpToNextLevel is null at the highest level, which reads as "Max rank". The tests below compare
  // with null because 0 is a number like any other and would read "0 XP to next".
  const { levelName, levelTier, levelIconUrl, xpToNextLevel } = progression
  return (
    <section className="kit-card level-card" aria-label="Your level">
      <span className="level-picture">
        <FallbackPicture url={levelIconUrl}>
          <Trophy size={48} aria-hidden />
        </FallbackPicture>
      </span>
      <div className="min-w-0 flex-1">
        <div className="flex flex-wrap items-baseline gap-x-4">
          <h2 className="font-semibold text-bright text-xl">{levelName}</h2>
          <Belt levelTier={levelTier} />
        </div>
        <ProgressBar
          value={levelProgressPercent(progression)}
          size="sm"
          className="mt-2"
          labelRow={{
            left: 'Level progress',
            right: xpToNextLevel === null ? 'Max rank' : `${formatNumber(xpToNextLevel)} XP to next`,
            rightClassName: xpToNextLevel === null ? 'text-emerald-400' : 'text-amber-400',
          }}
        />
        <dl className="mt-4 grid grid-cols-3 gap-6">
          <LevelStat
            label="Global rank"
            value={place ? `#${formatNumber(place.rank)}` : '—'}
            note={place ? boardNames[place.period] : place === null ? 'Outside top 100' : undefined}
          />
          <LevelStat
            label="Vantor unlocks"
            value={formatNumber(progression.achievementsCountVantor)}
            note={`${formatNumber(progression.achievementsCount)} total with RA`}
          />
          <LevelStat
            label="Recent XP"
            value={formatNumber(progression.xpTotal7d)}
            note={`${formatNumber(progression.xpTotal30d)} in 30d`}
          />
        </dl>
      </div>
    </section>
  )
}

/**
 * The note defaults to a no-break space. An ordinary space would collapse and leave the note's
 * line without height, so a figure without a note would stand lower than its neighbours' rows
 * suggest.
 */
const LevelStat = ({ label, value, note = '\u00a0' }: { label: string; value: string; note?: string }) => (
  <div className="min-w-0">
    <dt className="text-2xs text-hint">{label}</dt>
    <dd className="truncate font-semibold text-bright text-lg tabular-nums">
      {value}
      <span className="block truncate font-normal text-2xs text-steel">{note}</span>
    </dd>
  </div>
)
