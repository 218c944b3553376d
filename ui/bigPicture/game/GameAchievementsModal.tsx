import { Check, Lock } from 'lucide-react'
import { useState } from 'react'
import type { Game } from '../../../common/records'
import { utcTimeRead } from '../../../common/records/utcTimeRead'
import { TabSwitch } from '../../bigPictureKit/TabSwitch'
import { useListSelection } from '../../bigPictureKit/useListSelection'
import { useScreenInput } from '../../bigPictureKit/useScreenInput'
import { gameCoverUrl } from '../../game/GameAssetSelect'
import { GamepadButton } from '../../input/inputConfig'
import { CoverPicture } from '../../kit/covers/CoverPicture'
import { ActionHint } from '../../kit/hints/ActionHint'
import { Spinner } from '../../kit/Spinner'
import { type RaGridAchievement, raBadgeUrl, raPercent } from '../../state/achievements/raProgress'
import { useGameAchievements } from '../../state/achievements/useGameAchievements'

interface GameAchievementsModalProps {
  game: Game
  raGameId: number
  /** Without it, the game cannot be played here. */
  onPlay?: () => void
  onClose: () => void
}

const PAGE = 5
const lists = [
  { id: 'earned', label: 'Earned' },
  { id: 'locked', label: 'Locked' },
] as const

/** What the player has earned in the game at RetroAchievements, and what is left. */
export function GameAchievementsModal({ game, raGameId, onPlay, onClose }: GameAchievementsModalProps) {
  const { achievements, isLoading, isKnown, hasNoCredentials, error } = useGameAchievements(raGameId, false)
  const [listIndex, setListIndex] = useState(0)
  const shown = achievements[lists[listIndex]!.id]
  const { selectedIndex, select, listRef, actionHandle } = useListSelection({ count: shown.length, page: PAGE })
  const listShow = (at: number) => {
    setListIndex(at)
    select(0)
  }

  useScreenInput((action) => {
    if (actionHandle(action)) return true
    if (action === 'pagePrev' || action === 'pageNext') listShow(1 - listIndex)
    else if (action === 'back' || action === 'sortOpen') onClose()
    else if (action === 'confirm' && onPlay) {
      onClose()
      onPlay()
    }
    return true
  })

  const { unlockedCount, totalCount, earnedPoints, totalPoints } = achievements
  const mastery = raPercent(unlockedCount, totalCount)
  const notice =
    error ??
    (hasNoCredentials
      ? 'Add RetroAchievements credentials in Settings to view achievement progress.'
      : !isLoading && isKnown && shown.length === 0
        ? 'No achievements found in this list.'
        : undefined)
  return (
    <div className="bp-dialog-backdrop">
      <section role="dialog" aria-modal aria-label="Achievements" className="bp-sheet">
        <header className="bp-sheet-header">
          <span className="bp-sheet-cover">
            <CoverPicture source={gameCoverUrl(game)} />
          </span>
          <div className="min-w-0 flex-1">
            <p className="bp-eyebrow">Achievements · RetroAchievements</p>
            <h2 className="truncate font-bold text-bright text-xl">{game.title}</h2>
            <div className="flex items-center gap-4">
              <span className="bp-progress max-w-96">
                <span style={{ width: `${mastery}%` }} />
              </span>
              {unlockedCount} / {totalCount} unlocked
            </div>
          </div>
          <p className="text-right">
            <b className="block text-bright text-lg tabular-nums">
              {earnedPoints}/{totalPoints}
            </b>
            Points
          </p>
        </header>
        <div className="flex items-center gap-5 px-9 py-3">
          <TabSwitch
            label="Lists"
            tabs={lists.map(({ id, label }) => ({ id, label: `${label} ${achievements[id].length}` }))}
            selectedIndex={listIndex}
            onSelect={listShow}
          />
          <ActionHint buttons={[GamepadButton.L2, GamepadButton.R2]} keyboardLabel="[ / ]" label="Switch list" />
        </div>
        {isLoading && <Spinner size={48} className="flex-1" />}
        {notice && (
          <p role={error ? 'alert' : undefined} className="flex-1 p-12 text-center text-accent text-base">
            {notice}
          </p>
        )}
        <div ref={listRef} className="bp-sheet-list">
          {shown.map((achievement, index) => (
            <AchievementRow
              key={achievement.id}
              achievement={achievement}
              isEarned={listIndex === 0}
              isSelected={index === selectedIndex}
            />
          ))}
        </div>
        <footer className="bp-dialog-hints">
          <ActionHint buttons={[GamepadButton.B]} keyboardLabel="BKSP" label="Close" variant="back" />
          {onPlay && (
            <ActionHint buttons={[GamepadButton.A]} keyboardLabel="ENTER" label="Play this game" variant="select" />
          )}
          <ActionHint buttons={[GamepadButton.L1, GamepadButton.R1]} keyboardLabel="Q / E" label="Page" />
          <span className="ml-auto">
            Mastery <b className="text-bright">{mastery}%</b>
          </span>
        </footer>
      </section>
    </div>
  )
}

interface AchievementRowProps {
  achievement: RaGridAchievement
  isEarned: boolean
  isSelected: boolean
}

function AchievementRow({ achievement, isEarned, isSelected }: AchievementRowProps) {
  const date = achievement.dateEarnedHardcore || achievement.dateEarned
  return (
    <div className="bp-row-item" data-tone={isEarned ? 'done' : undefined} data-selected={isSelected || undefined}>
      <span className="bp-badge" data-locked={!isEarned || undefined}>
        <CoverPicture source={raBadgeUrl(achievement.badgeName)} placeholder={null} />
        {!isEarned && <Lock size={24} aria-label="Locked" />}
      </span>
      <span className="min-w-0 flex-1">
        <span className={`block font-semibold ${isEarned ? 'text-bright' : ''}`}>
          {achievement.title || 'Untitled achievement'}
        </span>
        {achievement.description && <span className="block text-xs">{achievement.description}</span>}
      </span>
      {date && (
        <span className="flex items-center gap-2 text-[#34d399] text-xs">
          <Check size={18} aria-hidden /> Earned {dateText(date)}
        </span>
      )}
      <span className="w-24 text-right font-semibold text-bright tabular-nums">{achievement.points} PTS</span>
    </div>
  )
}

function dateText(value: string): string {
  const date = utcTimeRead(value)
  if (Number.isNaN(date.getTime())) return value
  return date.toLocaleDateString(undefined, { year: '2-digit', month: '2-digit', day: '2-digit' })
}
