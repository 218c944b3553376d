/*
 * Shows the leaderboard of a chosen period as a table, with the player's own row marked. The
 * period is the component's state and the key for the loader, so choosing another tab loads or
 * reuses that period's entries. Skeleton rows stand in until entries arrive. An error with entries
 * at hand appears above the table, and an error without them takes the table's place. A line below
 * tells a signed-in player when the list does not contain him.
 */
import './achievements.css'
import { useState } from 'react'
import type { Id, XpLeaderboardEntry } from '../../common/records'
import { FallbackPicture } from '../kit/covers/FallbackPicture'
import { formatNumber } from '../kit/format/formatters'
import { LoadFailure } from '../kit/LoadFailure'
import { ProgressBar } from '../kit/ProgressBar'
import { Skeleton } from '../kit/Skeleton'
import { Tabs } from '../kit/Tabs'
import { useAuth } from '../state/account/AuthenticationProvider'
import { type LeaderboardPeriod, leaderboardLoader } from '../state/achievements/AchievementsStore'
import { useLoaded } from '../state/loader/useLoaded'
import { useHistoryNavigate } from '../state/navigation/useHistoryNavigate'
import { Belt } from './Belt'
import { levelProgressPercent } from './progressionDisplay'

/**
 * The key goes to the loader, the label to the tab and the heading to the XP column. The type does
 * not enforce completeness, so a new period needs its own entry here.
 */
const LEADERBOARD_PERIODS: { key: LeaderboardPeriod; label: string; heading: string }[] = [
  { key: 'ALL_TIME', label: 'All time', heading: 'Total XP' },
  { key: '30D', label: '30 days', heading: 'XP (30d)' },
  { key: '7D', label: '7 days', heading: 'XP (7d)' },
]
/**
 * The numbers 0 to 11, which serve as keys for twelve skeleton rows.
 */
const PLACEHOLDER_ROWS = Array.from({ length: 12 }, (_, at) => at)
const USER_PAGE = '/library/users/'

/** The 100 players with the most experience points in a period. */
export function XpLeaderboard() {
  const [period, setPeriod] = useState<LeaderboardPeriod>('ALL_TIME')
  // Entries can be undefined, which means not loaded, or an empty list, which means that nobody is
  // on the board. The table shows these differently.
  const { value: entries, isLoading, error, retry } = useLoaded(leaderboardLoader, period)
  const { userId } = useAuth()
  // The lookup succeeds because the period starts as ALL_TIME and changes only through tabs made
  // from the same list.
  const { heading } = LEADERBOARD_PERIODS.find(({ key }) => key === period)!
  // Both ids are compared as text, so 7 and "7" are the same player. The null check comes first,
  // since a signed-out visitor owns no row.
  const isOwn = (entry: XpLeaderboardEntry) => userId !== null && String(entry.userId) === String(userId)
  // An empty board has its own message, and a board not yet loaded proves nothing, so neither
  // counts as being outside.
  const isOutside = userId !== null && entries !== undefined && entries.length > 0 && !entries.some(isOwn)

  return (
    <div className="flex h-full min-h-0 flex-col gap-3">
      <div className="achievement-tab-switch">
        <Tabs tabs={LEADERBOARD_PERIODS} activeTab={period} onTabChange={setPeriod} tabsStripOnly tabSize="compact" />
      </div>
      {error !== undefined && <LoadFailure title={error} onRetry={retry} className={entries ? 'py-4' : 'flex-1'} />}
      {(entries || error === undefined) && (
        <div className="kit-card min-h-0 flex-1 overflow-auto" aria-busy={isLoading}>
          <table className="leaderboard">
            <thead>
              <tr>
                <th className="w-16">Rank</th>
                <th>Player</th>
                <th className="max-xl:hidden">Rank badge</th>
                <th className="text-right!">{heading}</th>
                <th className="text-right! max-lg:hidden">Unlocks</th>
                <th className="w-1/4">Progress</th>
              </tr>
            </thead>
            <tbody>
              {!entries && PLACEHOLDER_ROWS.map((at) => <XpLeaderboardSkeletonRow key={at} />)}
              {entries?.length === 0 && (
                <tr>
                  <td colSpan={6} className="text-center text-steel">
                    No leaderboard entries yet for this period.
                  </td>
                </tr>
              )}
              {entries?.map((entry) => (
                <XpLeaderboardRow key={entry.userId} entry={entry} isOwn={isOwn(entry)} />
              ))}
            </tbody>
          </table>
        </div>
      )}
      {isOutside && <p className="text-steel text-xs">You are outside the top 100 for this period.</p>}
    </div>
  )
}

/**
 * Draws one entry. The parent decides whether the row is the player's own, because it knows who is
 * signed in. That flag sets data-own for the stylesheet and adds the "You" label.
 */
function XpLeaderboardRow({ entry, isOwn }: { entry: XpLeaderboardEntry; isOwn: boolean }) {
  const { rank, userId, userName, userThumb, level, levelName, levelTier, levelIconUrl, xpToNextLevel } = entry
  // Null means that no further level exists. With 1500 points left the label is the formatted
  // number followed by "to next", and with null it is "Max rank" in green.
  const isTop = xpToNextLevel === null
  return (
    <tr data-own={isOwn || undefined}>
      <td className="leaderboard-rank" data-rank={rank}>
        #{rank}
      </td>
      <td className="max-w-72">
        <PlayerCell userId={userId}>
          <LeaderboardAvatar userName={userName} userThumb={userThumb} />
          <span className="min-w-0">
            <span className="flex items-center gap-2">
              <span className="truncate font-semibold text-bright">{userName}</span>
              {isOwn && <span className="achievement-tier text-amber-400">You</span>}
            </span>
            <Belt levelTier={levelTier} />
          </span>
        </PlayerCell>
      </td>
      <td className="max-xl:hidden">
        <span className="flex items-center gap-3">
          <FallbackPicture url={levelIconUrl} className="size-9 rounded-md" loading="lazy">
            <span className="grid size-9 place-items-center rounded-md bg-elevated font-semibold">L{level}</span>
          </FallbackPicture>
          <span className="leading-tight">
            {levelName}
            <span className="block text-2xs text-hint">Level {level}</span>
          </span>
        </span>
      </td>
      <td className="text-right font-semibold text-bright tabular-nums">{formatNumber(entry.xp)}</td>
      <td className="text-right tabular-nums max-lg:hidden">{formatNumber(entry.achievementsCount)}</td>
      <td>
        <ProgressBar
          value={levelProgressPercent(entry)}
          size="xs"
          labelRowClassName="mb-0.5"
          labelRow={{
            left: 'Level progress',
            leftClassName: 'text-hint text-2xs',
            right: isTop ? 'Max rank' : `${formatNumber(xpToNextLevel)} to next`,
            rightClassName: `text-2xs ${isTop ? 'text-emerald-400' : 'text-amber-400'}`,
          }}
        />
      </td>
    </tr>
  )
}

/** Opens the player's profile. */
function PlayerCell({ userId, children }: { userId: Id; children: React.ReactNode }) {
  // The cell is a real button, so the keyboard reaches it too. The id is encoded because it goes
  // into a query, where a character such as & would otherwise end the value.
  const { navigate } = useHistoryNavigate()
  return (
    <button
      type="button"
      className="flex w-full min-w-0 items-center gap-3 text-left"
      onClick={() => navigate(`${USER_PAGE}?id=${encodeURIComponent(userId)}`)}
    >
      {children}
    </button>
  )
}

/**
 * The avatar is hidden from screen readers, since the name stands next to it as text.
 */
function LeaderboardAvatar({ userName, userThumb }: Pick<XpLeaderboardEntry, 'userName' | 'userThumb'>) {
  // Destructuring a string takes its first whole code point, so an emoji stays in one piece where
  // index 0 would give half of it. " anna" gives "a" and then "A". A blank name yields undefined
  // and so "?".
  const [initial = '?'] = userName.trim()
  return (
    <span className="leaderboard-avatar" aria-hidden>
      <FallbackPicture url={userThumb} loading="lazy">
        {initial.toUpperCase()}
      </FallbackPicture>
    </span>
  )
}

/**
 * One cell spans the six columns of the header, so the row needs no cells of its own to match
 * them.
 */
const XpLeaderboardSkeletonRow = () => (
  <tr>
    <td colSpan={6}>
      <Skeleton className="h-9" />
    </td>
  </tr>
)
