/*
 * Shows a level tier's label in the text and stripe colours that beltStyle gives for it.
 */
import './achievements.css'
import type { CSSProperties } from 'react'
import { beltStyle } from './progressionDisplay'

/** The belt of a player's level. */
export function Belt({ levelTier }: { levelTier: string }) {
  const { label, stripe, text } = beltStyle(levelTier)
  return (
    <span className="belt" style={{ '--stripe': stripe, color: text } as CSSProperties}>
      {label}
    </span>
  )
}
