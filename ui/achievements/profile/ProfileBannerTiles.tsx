/*
 * Draws one tile for each block in the order of the layout and, while that is edited, lets the
 * player drag tiles or hide them. The layout is not held here: a drop or a press works out a new
 * one and passes it up, and the tiles move when it comes back as a property. Only the drag under
 * way is local state. What a tile says comes from a table by block key, so order and contents
 * don't depend on each other.
 */
import { GripVertical, X } from 'lucide-react'
import { type CSSProperties, type DragEvent, type ReactNode, useState } from 'react'
import { countText } from '../../../common/countText'
import type { UserProfile } from '../../../common/records'
import { FallbackPicture } from '../../kit/covers/FallbackPicture'
import { formatNumber } from '../../kit/format/formatters'
import { Belt } from '../Belt'
import { levelProgressPercent } from '../progressionDisplay'
import { type BannerBlockKey, bannerBlocks, blockHide, blockMove, type ProfileBannerLayout } from './bannerLayout'
import { playTimeMinutesText } from './profileTexts'

/**
 * onLayoutChange is given a whole layout, not a difference, so the owner can store it as it is.
 */
interface TilesProps {
  profile: UserProfile
  layout: ProfileBannerLayout
  isEditing: boolean
  onLayoutChange: (layout: ProfileBannerLayout) => void
}

/** What the banner tells of the player, in the order that he has chosen. */
export function ProfileBannerTiles({ profile, layout, isEditing, onLayoutChange }: TilesProps) {
  // The key is kept in state although the drag carries it too, because browsers let the data of a
  // drag be read at the drop but not while it hovers.
  const [dragged, setDragged] = useState<BannerBlockKey | null>(null)
  const [target, setTarget] = useState<BannerBlockKey | null>(null)
  // Runs after a drop and also when a drag ends elsewhere or is cancelled, so no tile keeps its
  // marks.
  const dragEnd = () => {
    setDragged(null)
    setTarget(null)
  }
  // These are spread onto a tile only while the layout is edited; at other times the tiles have no
  // drag handlers at all.
  const dragProps = (key: BannerBlockKey) => ({
    draggable: isEditing,
    onDragStart: (event: DragEvent) => {
      event.dataTransfer.setData('text/plain', key)
      event.dataTransfer.effectAllowed = 'move'
      setDragged(key)
    },
    // With no tile in hand the drag comes from outside, such as a file or a selected text, and is
    // left to the browser. Otherwise the default must be prevented, or the browser would allow no
    // drop here. A tile that hovers over itself is not marked as a target.
    onDragOver: (event: DragEvent) => {
      if (!dragged) return
      event.preventDefault()
      setTarget(key === dragged ? null : key)
    },
    // The default is prevented so that the browser doesn't handle the dropped text itself. The
    // layout is changed before dragEnd clears the marks.
    onDrop: (event: DragEvent) => {
      event.preventDefault()
      if (dragged) onLayoutChange(blockMove(layout, dragged, key))
      dragEnd()
    },
    onDragEnd: dragEnd,
  })
  return (
    <ul className="profile-tiles">
      {layout.order.map((key) => (
        <li
          key={key}
          className="profile-glass profile-tile"
          data-wide={bannerBlocks[key].isWide || undefined}
          data-dragged={key === dragged || undefined}
          data-target={key === target || undefined}
          {...(isEditing ? dragProps(key) : {})}
        >
          {tileContents[key](profile)}
          {isEditing && (
            <span className="profile-tile-tools">
              <GripVertical size={20} aria-hidden />
              <button
                type="button"
                aria-label={`Hide ${bannerBlocks[key].label}`}
                onClick={() => onLayoutChange(blockHide(layout, key))}
              >
                <X size={20} aria-hidden />
              </button>
            </span>
          )}
        </li>
      ))}
    </ul>
  )
}

/**
 * The Record type asks for an entry for each block key, so a new key doesn't compile until its
 * tile is written.
 */
const tileContents: Record<BannerBlockKey, (profile: UserProfile) => ReactNode> = {
  title: ({ progression: { level, levelIconUrl, levelName, levelTier } }) => (
    <span className="flex items-center gap-5">
      <span className="profile-level">
        <FallbackPicture url={levelIconUrl}>{level}</FallbackPicture>
      </span>
      <span className="min-w-0">
        <b className="block truncate">{levelName}</b>
        <Belt levelTier={levelTier} />
      </span>
    </span>
  ),
  // A null in xpToNextLevel means that no level follows: the text says so and the bar is full. A 0
  // still counts as a number and reads as 0 XP to next. The percent reaches the stylesheet as a
  // custom property, which CSSProperties doesn't know, hence the cast. With 250 points earned in
  // the level and 750 missing it is 25%.
  prog: ({ progression }) => (
    <>
      <span className="flex justify-between">
        <span>Level {progression.level} · progress</span>
        {progression.xpToNextLevel === null ? (
          <span className="text-emerald-400">Max rank</span>
        ) : (
          <span className="text-amber-400">{formatNumber(progression.xpToNextLevel)} XP to next</span>
        )}
      </span>
      <span className="profile-bar" style={{ '--filled': `${levelProgressPercent(progression)}%` } as CSSProperties} />
      <small>{formatNumber(progression.xpTotal)} XP total</small>
    </>
  ),
  // The large number leaves out the RA achievements and the small one includes them, so 1 Vantor
  // and 2 RA unlocks read as 1 and 3.
  unlocks: ({ progression: { achievementsCountVantor, achievementsCount } }) => (
    <StatValue
      label="Vantor unlocks"
      value={achievementsCountVantor}
      sub={`${formatNumber(achievementsCount)} total with RA`}
    />
  ),
  games: ({ library: { gamesPlayed, minutesPlayed } }) => (
    <StatValue label="Games played" value={gamesPlayed} sub={`${playTimeMinutesText(minutesPlayed)} logged`} />
  ),
  // Joins two sources: the favorites come from the library, the trophies from the progression.
  favs: ({ library, progression }) => (
    <StatValue
      label="Favorites"
      value={library.favoritesCount}
      sub={countText(progression.achievementsCountRa, 'RA trophy', 'RA trophies')}
    />
  ),
  // The value is an element and not a number because of its colour, so it is formatted here.
  xp: ({ progression: { xpTotal7d, xpTotal30d } }) => (
    <StatValue
      label="Recent XP"
      value={<span className="text-accent">{formatNumber(xpTotal7d)}</span>}
      sub={`${formatNumber(xpTotal30d)} in 30 days`}
    />
  ),
}

/**
 * Shows the value just as it gets it. A caller who wants a formatted number has to format it
 * first.
 */
const StatValue = ({ label, value, sub }: { label: string; value: ReactNode; sub: string }) => (
  <>
    <span>{label}</span>
    <b>{value}</b>
    <small>{sub}</small>
  </>
)
