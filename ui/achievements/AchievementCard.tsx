import './achievements.css'
import type { AchievementCatalogItem } from '../../common/records'
import { formatNumber } from '../kit/format/formatters'
import { AchievementPicture } from './AchievementPicture'
import { achievementCategoryLabel, achievementDisplayText } from './progressionDisplay'
import { TierPill } from './TierPill'

/** One of the program's own achievements. */
export function AchievementCard({ entry }: { entry: AchievementCatalogItem }) {
  const { title, description } = achievementDisplayText(entry)
  return (
    <article className="kit-card achievement-card" data-unlocked={entry.unlocked || undefined}>
      <AchievementPicture entry={entry} />
      <div className="min-w-0 flex-1">
        <p className="flex items-center gap-2 font-semibold text-hint text-micro uppercase tracking-wide">
          <TierPill tier={entry.tier} />
          {achievementCategoryLabel(entry.category)}
        </p>
        <h3 className="mt-1.5 truncate font-semibold text-bright text-sm">{title}</h3>
        <p className="mt-0.5 line-clamp-2 text-steel text-xs">{description}</p>
      </div>
      <p className="text-right font-mono font-semibold text-accent text-base leading-tight">
        +{formatNumber(entry.points)}
        <span className="block font-sans text-hint text-micro">XP</span>
      </p>
    </article>
  )
}
