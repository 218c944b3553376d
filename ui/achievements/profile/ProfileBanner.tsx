/*
 * Draws the head of a profile at one fixed width and scales it as a whole to the width that it is
 * given. The layout is held here: it is loaded once, handed down to the tiles, and replaced and
 * saved through one function whenever a button, a tile or the row of hidden blocks changes it. The
 * address of the banner picture belongs to the owner, who gives it in and hears of a new choice
 * through a callback. A skeleton with the same scale and the default order of tiles fills the
 * place during loading.
 */
import './profile.css'
import { Image, LayoutDashboard } from 'lucide-react'
import { useRef, useState } from 'react'
import type { Url, UserProfile } from '../../../common/records'
import { formatNumber } from '../../kit/format/formatters'
import { Skeleton } from '../../kit/Skeleton'
import { useElementSize } from '../../kit/useElementSize'
import {
  bannerBlocks,
  blockRestore,
  PROFILE_BANNER_LAYOUT_DEFAULT,
  type ProfileBannerLayout,
  profileBannerLayoutLoad,
  profileBannerLayoutSave,
} from './bannerLayout'
import { ProfileBannerPicker } from './ProfileBannerPicker'
import { ProfileBannerTiles } from './ProfileBannerTiles'
import { ProfileIdentity } from './ProfileIdentity'

/** The banner is laid out at this width, and drawn smaller or larger as one picture. */
const DESIGN_WIDTH = 1920

/**
 * A bannerUrl of null means that no picture is drawn. The component keeps no copy of a picked
 * address, so the new picture appears only when the owner answers onBannerPicked with a new
 * bannerUrl.
 */
interface ProfileBannerProps {
  profile: UserProfile
  bannerUrl: Url | null
  isOwnProfile: boolean
  onBannerPicked: (url: Url) => void
}

/** Who the player is, how he compares with others, and what he likes to show. */
export function ProfileBanner({ profile, bannerUrl, isOwnProfile, onBannerPicked }: ProfileBannerProps) {
  // The outer section is measured and the surface inside it is scaled, so the scale doesn't feed
  // back into its own measurement.
  const ref = useRef<HTMLElement>(null)
  // A section 960 pixels wide gives 0.5, one of 2400 gives 1.25. While it is 0 the surface is
  // hidden too, and its buttons can't be reached by keyboard.
  const scale = useScale(ref)
  // The function itself is passed, not its result, so the stored layout is read at the first
  // render and not at each one.
  const [layout, setLayout] = useState(profileBannerLayoutLoad)
  // What the player asked for is kept apart from what is allowed. If the same component is given
  // the profile of somebody else, editing stops in that very render, with no effect needed to
  // reset it.
  const [isEditingWanted, setIsEditing] = useState(false)
  const [isPickerOpen, setIsPickerOpen] = useState(false)
  // The address that failed is kept, not just the fact of a failure. A new bannerUrl differs from
  // it and is tried at once, while the broken one stays away.
  const [failedUrl, setFailedUrl] = useState<Url | null>(null)
  const isEditing = isEditingWanted && isOwnProfile
  // Screen and storage change together here. An edit that called setLayout alone would be lost at
  // the next load.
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
          <ProfileIdentity profile={profile} isOwnProfile={isOwnProfile} isPinned={isEditing} />
          <ProfileBannerTiles profile={profile} layout={layout} isEditing={isEditing} onLayoutChange={layoutChange} />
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

/**
 * Stands in for the banner while there is no profile to show. It takes order and wide tiles from
 * the default layout, not from the stored one, and is hidden from screen readers because it says
 * nothing. Until the width is known the scale is 0, which draws the surface at no size.
 */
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

/**
 * Only null counts as unranked, and then the dash and the small text change together, so that a
 * missing rank is never shown as a number.
 */
const RankChip = ({ rank }: Pick<UserProfile, 'rank'>) => (
  <span className="profile-glass profile-rank">
    <b>{rank === null ? '—' : `#${formatNumber(rank)}`}</b>
    <span>
      Global rank
      <small>{rank === null ? 'Unranked' : 'All-time leaderboard'}</small>
    </span>
  </span>
)
