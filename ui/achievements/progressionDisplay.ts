// How levels, tiers and achievements are named and coloured on every screen that shows them.
import type { AchievementCatalogItem, Level } from '../../common/records'
import { utcTimeRead } from '../../common/records/utcTimeRead'

export interface BeltStyle {
  label: string
  /** A short bar beside the label, from left to right. */
  stripe: string
  /**
   * The colour of the label.
   */
  text: string
}

/**
 * The colours run from left to right in the order given, so the white belt becomes
 * linear-gradient(90deg, #cbd5e1, #ffffff, #cbd5e1).
 */
const belt = (label: string, text: string, ...colors: string[]): BeltStyle => ({
  label,
  text,
  stripe: `linear-gradient(90deg, ${colors.join(', ')})`,
})

const WHITE_BELT = belt('White Belt', '#f1f5f9', '#cbd5e1', '#ffffff', '#cbd5e1')
/**
 * The keys are the tiers in capitals, as beltStyle looks them up. Partial makes the type admit
 * that a key may be missing.
 */
const belts: Partial<Record<string, BeltStyle>> = {
  'WHITE BELT': WHITE_BELT,
  'YELLOW BELT': belt('Yellow Belt', '#fef08a', '#fde047', '#f59e0b'),
  'ORANGE BELT': belt('Orange Belt', '#fed7aa', '#fb923c', '#f59e0b'),
  'GREEN BELT': belt('Green Belt', '#a7f3d0', '#34d399', '#16a34a'),
  'BLUE BELT': belt('Blue Belt', '#bae6fd', '#38bdf8', '#4f46e5'),
  'PURPLE BELT': belt('Purple Belt', '#ddd6fe', '#8b5cf6', '#d946ef'),
  'RED BELT': belt('Red Belt', '#fecaca', '#ef4444', '#e11d48'),
  'BROWN BELT': belt('Brown Belt', '#fde68a', '#b45309', '#5b2b0c'),
  'BLACK BELT': belt('Black Belt', '#f1f5f9', '#4b5563', '#05070a'),
}

/**
 * The tier is looked up exactly as it comes. Null, undefined and an unknown tier get the white
 * belt.
 */
export const beltStyle = (levelTier: string | null | undefined): BeltStyle => belts[levelTier ?? ''] ?? WHITE_BELT

export interface TierStyle {
  label: string
  /** Of the bordered label. */
  pill: { color: string; borderColor: string; background: string }
  /**
   * A plain colour, unlike the pill, which holds whole style values.
   */
  iconRing: string
}

/**
 * The two digits put after the colour are its opacity in hex: 73 is about 45 % for the border, 1f
 * about 12 % for the background. The colour must therefore have the form #rrggbb; #f97316 becomes
 * #f9731673.
 */
const tier = (label: string, text: string, color: string): TierStyle => ({
  label,
  pill: { color: text, borderColor: `${color}73`, background: `${color}1f` },
  iconRing: color,
})

const BRONZE = tier('Bronze', '#fdba74', '#f97316')
/**
 * Bronze has no entry, since tierStyle falls back to it anyway.
 */
const tiers: Partial<Record<string, TierStyle>> = {
  SILVER: tier('Silver', '#cbd5e1', '#94a3b8'),
  GOLD: tier('Gold', '#fcd34d', '#f59e0b'),
  PLATINUM: tier('Platinum', '#67e8f9', '#22d3ee'),
}

/**
 * Capitals do not matter here: "gold" and "GOLD" find the same style.
 */
export const tierStyle = (name: string | null | undefined): TierStyle => tiers[name?.toUpperCase() ?? ''] ?? BRONZE

const categoryLabels: Partial<Record<string, string>> = {
  EMULATION: 'Emulation',
  LIBRARY: 'Library',
  MUSIC: 'Music',
  COMMUNITY: 'Community',
  SOCIAL: 'Social',
  META: 'Meta',
}

/**
 * A category without a label is shown under its own code.
 */
export const achievementCategoryLabel = (category: string): string => categoryLabels[category] ?? category

/** How much of the current level is done. 100 at the highest one. */
export function levelProgressPercent({
  xpTotal,
  xpLevelMin,
  xpToNextLevel,
}: Pick<Level, 'xpTotal' | 'xpLevelMin' | 'xpToNextLevel'>): number {
  // With 250 XP in all, a level that begins at 200 and 150 still to go, done is 50, span is 200
  // and the result is 25.
  const done = xpTotal - xpLevelMin
  const span = done + (xpToNextLevel ?? 0)
  // Without a next level there is nothing left to fill. The check on span also keeps the division
  // below from dividing by 0.
  if (xpToNextLevel === null || xpToNextLevel === undefined || span <= 0) return 100
  // A total below the start of the level would give a negative share, which becomes 0. Rounding
  // can show 100 a little early, as with 199 of 200.
  return Math.min(100, Math.max(0, Math.round((done / span) * 100)))
}

/** Null without a date that can be read. */
export function unlockDateFormat(time: string | null | undefined): string | null {
  const date = time ? utcTimeRead(time) : null
  // An invalid date would otherwise be shown as the text "Invalid Date".
  if (!date || Number.isNaN(date.getTime())) return null
  return date.toLocaleDateString(undefined, { year: 'numeric', month: 'short', day: 'numeric' })
}

/** What a secret achievement is about is shown once it is unlocked. */
export function achievementDisplayText({
  title,
  description,
  isHidden,
  unlocked,
}: Pick<AchievementCatalogItem, 'title' | 'description' | 'isHidden' | 'unlocked'>) {
  // An unlocked achievement shows its real text even if it is marked as hidden.
  if (!isHidden || unlocked) return { title, description, hidden: false }
  return { title: 'Secret achievement', description: 'Keep exploring to reveal this challenge.', hidden: true }
}
