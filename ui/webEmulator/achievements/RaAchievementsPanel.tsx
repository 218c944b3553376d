/*
 * Shows the achievements of the running game in two lists, earned and locked, that can be used
 * with keys or a gamepad. The game's id leads to its achievements, and listName picks which list
 * is drawn. Which row is current is not kept in React state: it is the element with the focus,
 * found through the data-item attribute. Drawing a row without that attribute would therefore put
 * it out of reach of the steps.
 */
import { countText } from '../../../common/countText'
import './achievements.css'
import { Lock } from 'lucide-react'
import { useLayoutEffect, useRef, useState } from 'react'
import { utcTimeRead } from '../../../common/records/utcTimeRead'
import { AchievementBadge } from '../../achievements/AchievementBadge'
import { focusPress } from '../../input/focusSteering'
import { GamepadButton } from '../../input/inputConfig'
import { TextButton } from '../../kit/ComponentKit'
import { formatNumber } from '../../kit/format/formatters'
import { ActionHint } from '../../kit/hints/ActionHint'
import { Spinner } from '../../kit/Spinner'
import { Tabs } from '../../kit/Tabs'
import { type RaGridAchievement, raPercent, raUnlockTime } from '../../state/achievements/raProgress'
import { type GameAchievements, useGameAchievements } from '../../state/achievements/useGameAchievements'
import type { OptionPanelProps } from '../panels/OptionPanelProps'
import { PlayerPanel } from '../panels/PlayerPanel'
import { CloseHint, PageHint } from '../panels/panelHints'
import { itemFocus, itemStep } from '../panels/panelItems'
import { usePanelInput } from '../panels/usePanelInput'
import { useRunningRaGame } from './useRunningRaGame'

type ListName = 'earned' | 'locked'

/**
 * How many rows the page buttons move by; the list buttons use other actions.
 */
const PAGE = 5

/** What the player has earned in the running game, and what is left. */
export function RaAchievementsPanel({ onClose }: Pick<OptionPanelProps, 'onClose'>) {
  const { raGameId } = useRunningRaGame()
  const { achievements, isKnown, hasNoCredentials, isLoading, error, retry } = useGameAchievements(raGameId)
  const [listName, setListName] = useState<ListName>('earned')
  // The layout effect looks in here for the first data-item and focuses it before the browser
  // paints, both when the list changes and when loading starts or ends. After an error the only
  // item is the retry button, so confirm works on it at once.
  const ref = useRef<HTMLUListElement>(null)
  const list = achievements[listName]

  // biome-ignore lint/correctness/useExhaustiveDependencies: another list begins at its top.
  useLayoutEffect(() => itemFocus(ref.current?.querySelector<HTMLElement>('[data-item]')), [listName, isLoading])
  // There are just two lists, so previous and next can share this one function.
  const listSwitch = () => setListName(listName === 'earned' ? 'locked' : 'earned')
  const step = (count: number) => itemStep(ref.current, count)
  // The actions are named for other screens: here sortOpen closes the panel, the tab actions move
  // by a page of rows, and the page actions change the list. Confirm presses whatever has the
  // focus.
  usePanelInput({
    sortOpen: onClose,
    moveUp: () => step(-1),
    moveDown: () => step(1),
    tabPrev: () => step(-PAGE),
    tabNext: () => step(PAGE),
    pagePrev: listSwitch,
    pageNext: listSwitch,
    confirm: focusPress,
  })

  // Until the numbers are known, a no-break space holds the place of the summary and the tabs have
  // no badge, so no false zero appears. An empty list gives its reason in a fixed order: still
  // loading, then an error, then missing credentials, and only then that nothing was found.
  return (
    <PlayerPanel
      title="Achievements"
      text={isKnown ? summaryText(achievements) : '\u00a0'}
      size="medium"
      onClose={onClose}
      hints={
        <>
          <ActionHint buttons={[GamepadButton.L2, GamepadButton.R2]} keyboardLabel="[ / ]" label="Switch list" />
          <PageHint />
          <CloseHint onClick={onClose} />
        </>
      }
    >
      <Tabs
        tabsStripOnly
        tabs={[
          { key: 'earned', label: 'Earned', badge: isKnown && <span>{achievements.earned.length}</span> },
          { key: 'locked', label: 'Locked', badge: isKnown && <span>{achievements.locked.length}</span> },
        ]}
        activeTab={listName}
        onTabChange={setListName}
      />
      <ul ref={ref} className="player-rows ra-rows">
        {list.map((achievement) => (
          <AchievementRow key={achievement.id} {...achievement} />
        ))}
        {list.length === 0 && (
          <li className="player-empty">
            {isLoading ? (
              <Spinner isLate />
            ) : error !== undefined ? (
              <p role="alert" className="text-accent">
                {error}{' '}
                <TextButton data-item onClick={retry}>
                  Try again
                </TextButton>
              </p>
            ) : hasNoCredentials ? (
              'Add RetroAchievements credentials in Settings to view achievement progress.'
            ) : (
              'No achievements found in this list.'
            )}
          </li>
        )}
      </ul>
    </PlayerPanel>
  )
}

/**
 * Mastery is the share of achievements, not of points: 7 of 8 gives 88% whatever each is worth.
 */
const summaryText = ({ unlockedCount, totalCount, earnedPoints, totalPoints }: GameAchievements) =>
  [
    `${unlockedCount} / ${totalCount} unlocked`,
    `${formatNumber(earnedPoints)} / ${countText(totalPoints, 'point')}`,
    `${raPercent(unlockedCount, totalCount)}% mastery`,
  ].join(' · ')

/**
 * A null time means locked and brings the lock over the badge. The attribute data-earned is then
 * undefined rather than false, because React would write false out as text and a style for
 * [data-earned] would still match. The tabIndex of -1 lets code focus the row while the Tab key
 * passes it by.
 */
function AchievementRow(achievement: RaGridAchievement) {
  const time = raUnlockTime(achievement)
  return (
    <li data-item tabIndex={-1} className="player-row" data-earned={time !== null || undefined}>
      <span className="relative">
        <AchievementBadge {...achievement} />
        {time === null && <Lock size={18} aria-hidden className="absolute inset-0 m-auto text-bright" />}
      </span>
      <span className="min-w-0 flex-1">
        <span className="player-row-title">{achievement.title || 'Untitled achievement'}</span>
        <span className="player-row-note">{achievement.description}</span>
      </span>
      <span className="shrink-0 text-right text-xs">
        <span className="block font-semibold text-bright text-sm tabular-nums">{achievement.points} PTS</span>
        {time && <span className="text-emerald-400">Earned {dayText(time)}</span>}
      </span>
    </li>
  )
}

/**
 * Text that gives no valid date is shown as it came instead of "Invalid Date". Otherwise the day
 * is in the reader's own locale and time zone, so an unlock at 23:30 UTC shows the next day where
 * clocks are an hour ahead.
 */
const dayText = (time: string): string => {
  const date = utcTimeRead(time)
  const format = { day: '2-digit', month: '2-digit', year: '2-digit' } as const
  return Number.isNaN(date.getTime()) ? time : date.toLocaleDateString(undefined, format)
}
