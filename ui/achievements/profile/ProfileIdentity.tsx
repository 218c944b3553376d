/*
 * Shows who the player is: picture, name, belt, country, tagline, dates and RA account. It holds
 * no state and draws everything from its properties. Most of the data is optional, and a part
 * without data is left out together with its label or separator.
 */
import { Lock } from 'lucide-react'
import type { UserProfile } from '../../../common/records'
import { FallbackPicture } from '../../kit/covers/FallbackPicture'
import { Belt } from '../Belt'
import { unlockDateFormat } from '../progressionDisplay'
import { countryDisplayName } from './profileTexts'

interface IdentityProps {
  profile: UserProfile
  isOwnProfile: boolean
  /** While the layout is edited, the identity stays where it is. */
  isPinned: boolean
}

export function ProfileIdentity({
  profile: { user, progression, lastActiveAt },
  isOwnProfile,
  isPinned,
}: IdentityProps) {
  // Taking a string apart goes by whole characters, so an emoji at the start isn't cut in half. A
  // name of ' ada ' gives 'a', shown as 'A'; a name that is null or blank leaves nothing to take,
  // and the question mark stands in.
  const [initial = '?'] = (user.name ?? '').trim()
  const country = countryDisplayName(user.country)
  // A date that is missing or can't be read comes back as null, and its entry is dropped, so no
  // label stands without a date.
  const dates = [
    { label: 'Member since', date: unlockDateFormat(user.createdAt) },
    { label: 'Last active', date: unlockDateFormat(lastActiveAt) },
  ].filter(({ date }) => date)
  // A user type other than ADMIN reads as Member, and no type gives no badge. The RA name is
  // encoded because it becomes one part of a path: 'a b' turns into 'a%20b', and a slash couldn't
  // lead to another page.
  return (
    <div className="profile-identity" data-pinned={isPinned || undefined}>
      {isPinned && (
        <span className="profile-pinned">
          <Lock size={16} aria-hidden /> Pinned
        </span>
      )}
      <span className="profile-avatar">
        <FallbackPicture url={user.thumb}>{initial.toUpperCase()}</FallbackPicture>
      </span>
      <div className="min-w-0">
        <h1>
          <span title={user.name ?? undefined}>{user.name}</span>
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
