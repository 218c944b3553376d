import { Skeleton } from '../../kit/Skeleton'
import { ProfileBannerSkeleton } from './ProfileBanner'
import { ProfileSection } from './ProfileSection'

/** Stands in the place of the page until the profile is there. */
export const ProfilePageSkeleton = () => (
  <div role="status" aria-busy aria-label="Loading profile" className="flex flex-col gap-4">
    <ProfileBannerSkeleton />
    <Skeleton className="h-11 w-[640px]" />
    <ProfileSection title="Radio">
      <div className="profile-radio" aria-hidden>
        <span className="profile-radio-picture" />
        <SkeletonLines />
        <SkeletonLines />
        <Skeleton className="size-[46px] rounded-full" />
      </div>
    </ProfileSection>
    <div className="profile-columns">
      <ProfileSection title="Most recently played">
        <div className="profile-recent" aria-hidden>
          {PLACEHOLDERS.map((at) => (
            <Skeleton key={at} className="h-52" />
          ))}
        </div>
      </ProfileSection>
      <ProfileSection title="Achievement showcase">
        <div className="profile-showcase" aria-hidden>
          {[...PLACEHOLDERS, 8, 9].map((at) => (
            <Skeleton key={at} className="aspect-square" />
          ))}
        </div>
      </ProfileSection>
    </div>
  </div>
)

/**
 * The numbers 0 to 7 serve as both the count and the React keys. The showcase adds 8 and 9 for ten
 * tiles, and these must stay outside that range to keep the keys unique.
 */
const PLACEHOLDERS = Array.from({ length: 8 }, (_, at) => at)

const SkeletonLines = () => (
  <div className="flex flex-col gap-3">
    <Skeleton className="h-5 w-44" />
    <Skeleton className="h-3 w-3/5" />
    <Skeleton className="h-3 w-28" />
  </div>
)
