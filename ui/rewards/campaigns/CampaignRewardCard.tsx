/*
 * Draws one campaign as a single button with picture, badge and texts, for the library as well as
 * for the television. It holds no state: the row says whether the reward is earned, and the caller
 * decides where a click leads.
 */
import { LockKeyhole, Trophy } from 'lucide-react'
import { countText } from '../../../common/countText'
import { ArtMissing } from '../../kit/covers/ArtMissing'
import { CoverPicture } from '../../kit/covers/CoverPicture'
import type { CampaignRow } from './campaignRows'

interface CampaignRewardCardProps {
  row: CampaignRow
  /**
   * Called for locked cards too, so the caller has to choose a path that suits both cases.
   */
  onOpen: () => void
  /** On the television, where the screen has the input and not the card. */
  television?: { isHighlighted: boolean; height: number }
}

/** A campaign with its art, and whether the player has earned it. */
export function CampaignRewardCard({ row, onOpen, television }: CampaignRewardCardProps) {
  // A false flag is turned into undefined before it becomes a data attribute. React would
  // otherwise write the text "false", and a selector that asks only for the attribute's presence
  // would match.
  const { campaign, achieved } = row
  // Either picture may be null. Those that exist are handed on with the banner first, and with
  // neither the list is empty.
  const { title, description, urlBanner, urlThumb, setCount } = campaign
  const BadgeIcon = achieved ? Trophy : LockKeyhole
  return (
    <button
      type="button"
      className="reward-card"
      data-achieved={achieved || undefined}
      data-highlighted={television?.isHighlighted || undefined}
      tabIndex={television && -1}
      style={television && { height: television.height }}
      onClick={onOpen}
    >
      <span className="reward-art">
        <CoverPicture
          source={[urlBanner, urlThumb].flatMap((url) => url ?? [])}
          placeholder={<ArtMissing name="Campaign art" />}
        />
        <span className="reward-badge">
          <BadgeIcon size={14} aria-hidden />
          {achieved ? 'Unlocked' : 'Locked'}
        </span>
      </span>
      <span className="reward-texts">
        <span className="reward-title">{title}</span>
        {description && <span className="reward-description">{description}</span>}
        <span className="reward-count">{countText(setCount, 'challenge set')}</span>
      </span>
    </button>
  )
}
