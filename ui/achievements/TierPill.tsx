/*
 * Shows a tier's label in a pill, styled as tierStyle says.
 */
import './achievements.css'
import { tierStyle } from './progressionDisplay'

/** The metal of an achievement. */
export function TierPill({ tier }: { tier: string }) {
  const { label, pill } = tierStyle(tier)
  return (
    <span className="achievement-tier" style={pill}>
      {label}
    </span>
  )
}
