import './profile.css'
import { GripVertical, Image, LayoutDashboard, Lock, X } from 'lucide-react'
import { type CSSProperties, type DragEvent, type ReactNode, useRef, useState } from 'react'
import type { Url, UserProfile } from '../../../common/records'
import { formatNumber } from '../../kit/format/formatters'
import { Skeleton } from '../../kit/Skeleton'
import { useElementSize } from '../../kit/useElementSize'
import { Belt } from '../Belt'
import { levelProgressPercent, unlockDateFormat } from '../progressionDisplay'
import {
  type BannerBlockKey,
  bannerBlocks,
  blockHide,
  blockMove,
  blockRestore,
  PROFILE_BANNER_LAYOUT_DEFAULT,
  type ProfileBannerLayout,
  profileBannerLayoutLoad,
  profileBannerLayoutSave,
} from './bannerLayout'
import { ProfileBannerPicker } from './ProfileBannerPicker'
import { countryDisplayName, playTimeMinutesText } from './profileTexts'

/** The banner is laid out at this width, and drawn smaller or larger as one picture. */
const DESIGN_WIDTH = 1920

interface ProfileBannerProps {
  profile: UserProfile
  bannerUrl: Url | null
  isOwnProfile: boolean
  onBannerPicked: (url: Url) => void
}

/** Who the player is, how he compares with others, and what he likes to show. */
export function ProfileBanner({ profile, bannerUrl, isOwnProfile, onBannerPicked }: ProfileBannerProps) {
  const ref = useRef<HTMLElement>(null)
  const scale = useScale(ref)
  const [layout, setLayout] = useState(profileBannerLayoutLoad)
  const [isEditingWanted, setIsEditing] = useState(false)
  const [isPickerOpen, setIsPickerOpen] = useState(false)
  const [failedUrl, setFailedUrl] = useState<Url | null>(null)
  const isEditing = isEditingWanted && isOwnProfile
  const layoutChange = (next: ProfileBannerLayout) => {
    setLayout(next)
    profileBannerLayoutSave(next)
  }
  return (
    <>
      <section ref={ref} aria-label="Profile" className="profile-banner">
        {bannerUrl && bannerUrl !== failedUrl && (
          <img src={bannerUrl} alt="" draggable={false} onError={() => setFailedUrl(bannerUrl)} />
        )}
        <div
          className="profile-banner-surface"
          data-anchor={layout.anchorTop ? 'top' : 'bottom'}
          data-swap={layout.swap || undefined}
          style={{ transform: `scale(${scale})`, visibility: scale ? 'visible' : 'hidden' }}
        >
          <div className="profile-banner-corner">
            <RankChip rank={profile.rank} />
            {isOwnProfile && (
              <span className="profile-banner-tools">
                {isEditing && (
                  <>
                    <button type="button" onClick={() => layoutChange({ ...layout, anchorTop: !layout.anchorTop })}>
                      Anchor: {layout.anchorTop ? 'top' : 'bottom'}
                    </button>
                    <button type="button" onClick={() => layoutChange({ ...layout, swap: !layout.swap })}>
                      Swap sides
                    </button>
                  </>
                )}
                <button type="button" aria-pressed={isEditing} onClick={() => setIsEditing(!isEditing)}>
                  <LayoutDashboard size={20} aria-hidden /> {isEditing ? 'Done' : 'Edit layout'}
                </button>
                <button type="button" onClick={() => setIsPickerOpen(true)}>
                  <Image size={20} aria-hidden /> Change banner
                </button>
              </span>
            )}
          </div>
          <Identity profile={profile} isOwnProfile={isOwnProfile} isPinned={isEditing} />
          <Tiles profile={profile} layout={layout} isEditing={isEditing} onLayoutChange={layoutChange} />
        </div>
      </section>
      {isEditing && (
        <div className="profile-hidden-blocks">
          Hidden blocks
          {layout.hidden.length === 0 && <span className="profile-chip opacity-50">Nothing hidden</span>}
          {layout.hidden.map((key) => (
            <button
              key={key}
              type="button"
              className="profile-chip"
              onClick={() => layoutChange(blockRestore(layout, key))}
            >
              {bannerBlocks[key].label} +
            </button>
          ))}
        </div>
      )}
      {isOwnProfile && (
        <ProfileBannerPicker
          isOpen={isPickerOpen}
          currentBannerUrl={bannerUrl}
          onClose={() => setIsPickerOpen(false)}
          onPicked={onBannerPicked}
        />
      )}
    </>
  )
}

export function ProfileBannerSkeleton() {
  const ref = useRef<HTMLElement>(null)
  const scale = useScale(ref)
  return (
    <section ref={ref} aria-hidden className="profile-banner">
      <div className="profile-banner-surface" data-anchor="top" style={{ transform: `scale(${scale})` }}>
        <div className="profile-identity">
          <Skeleton className="size-[150px] rounded-full" />
          <div className="flex flex-col gap-4">
            <Skeleton className="h-10 w-[360px]" />
            <Skeleton className="h-6 w-[260px]" />
            <Skeleton className="h-5 w-[480px]" />
          </div>
        </div>
        <ul className="profile-tiles">
          {PROFILE_BANNER_LAYOUT_DEFAULT.order.map((key) => (
            <li key={key} className="profile-glass profile-tile" data-wide={bannerBlocks[key].isWide || undefined}>
              <Skeleton className="mb-4 h-5 w-3/5" />
              <Skeleton className="mb-4 h-8 w-2/5" />
              <Skeleton className="h-4 w-4/5" />
            </li>
          ))}
        </ul>
      </div>
    </section>
  )
}

/** How much the banner's design is enlarged to fill its place; 0 until that is known. */
const useScale = (ref: React.RefObject<HTMLElement | null>) => (useElementSize(ref)?.width ?? 0) / DESIGN_WIDTH

const RankChip = ({ rank }: Pick<UserProfile, 'rank'>) => (
  <span className="profile-glass profile-rank">
    <b>{rank === null ? '—' : `#${formatNumber(rank)}`}</b>
    <span>
      Global rank
      <small>{rank === null ? 'Unranked' : 'All-time leaderboard'}</small>
    </span>
  </span>
)

interface IdentityProps {
  profile: UserProfile
  isOwnProfile: boolean
  /** While the layout is edited, the identity stays where it is. */
  isPinned: boolean
}

function Identity({ profile: { user, progression, lastActiveAt }, isOwnProfile, isPinned }: IdentityProps) {
  const [hasThumbFailed, setHasThumbFailed] = useState(false)
  const [initial = '?'] = (user.name ?? '').trim()
  const country = countryDisplayName(user.country)
  const dates = [
    { label: 'Member since', date: unlockDateFormat(user.createdAt) },
    { label: 'Last active', date: unlockDateFormat(lastActiveAt) },
  ].filter(({ date }) => date)
  return (
    <div className="profile-identity" data-pinned={isPinned || undefined}>
      {isPinned && (
        <span className="profile-pinned">
          <Lock size={16} aria-hidden /> Pinned
        </span>
      )}
      <span className="profile-avatar">
        {user.thumb && !hasThumbFailed ? (
          <img src={user.thumb} alt="" draggable={false} onError={() => setHasThumbFailed(true)} />
        ) : (
          initial.toUpperCase()
        )}
      </span>
      <div className="min-w-0">
        <h1>
          {user.name}
          {isOwnProfile && <span className="profile-badge">You</span>}
          {user.type && <span className="profile-badge">{user.type === 'ADMIN' ? 'Admin' : 'Member'}</span>}
        </h1>
        <p className="profile-belt">
          <Belt levelTier={progression.levelTier} />
          {country && <span>· {country}</span>}
        </p>
        {user.tagline && <p className="line-clamp-2">{user.tagline}</p>}
        <p className="profile-meta">
          {dates.map(({ label, date }) => (
            <span key={label}>
              {label} {date}
            </span>
          ))}
          {user.raUsername && (
            <span>
              RA ·{' '}
              <a
                href={`${ipc.retroAchievementsUrl}/user/${encodeURIComponent(user.raUsername)}`}
                target="_blank"
                rel="noreferrer"
              >
                {user.raUsername}
              </a>
            </span>
          )}
        </p>
      </div>
    </div>
  )
}

interface TilesProps {
  profile: UserProfile
  layout: ProfileBannerLayout
  isEditing: boolean
  onLayoutChange: (layout: ProfileBannerLayout) => void
}

function Tiles({ profile, layout, isEditing, onLayoutChange }: TilesProps) {
  const [dragged, setDragged] = useState<BannerBlockKey | null>(null)
  const [target, setTarget] = useState<BannerBlockKey | null>(null)
  const dragEnd = () => {
    setDragged(null)
    setTarget(null)
  }
  const dragProps = (key: BannerBlockKey) => ({
    draggable: isEditing,
    onDragStart: (event: DragEvent) => {
      event.dataTransfer.setData('text/plain', key)
      event.dataTransfer.effectAllowed = 'move'
      setDragged(key)
    },
    onDragOver: (event: DragEvent) => {
      if (!dragged) return
      event.preventDefault()
      setTarget(key === dragged ? null : key)
    },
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

const tileContents: Record<BannerBlockKey, (profile: UserProfile) => ReactNode> = {
  title: ({ progression: { level, levelIconUrl, levelName, levelTier } }) => (
    <span className="flex items-center gap-5">
      <span className="profile-level">
        {levelIconUrl ? <img src={levelIconUrl} alt="" draggable={false} /> : level}
      </span>
      <span className="min-w-0">
        <b className="block truncate">{levelName}</b>
        <Belt levelTier={levelTier} />
      </span>
    </span>
  ),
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
  favs: ({ library, progression }) => (
    <StatValue
      label="Favorites"
      value={library.favoritesCount}
      sub={`${formatNumber(progression.achievementsCountRa)} RA trophies`}
    />
  ),
  xp: ({ progression: { xpTotal7d, xpTotal30d } }) => (
    <StatValue
      label="Recent XP"
      value={<span className="text-accent">{formatNumber(xpTotal7d)}</span>}
      sub={`${formatNumber(xpTotal30d)} in 30 days`}
    />
  ),
}

const StatValue = ({ label, value, sub }: { label: string; value: ReactNode; sub: string }) => (
  <>
    <span>{label}</span>
    <b>{value}</b>
    <small>{sub}</small>
  </>
)
