/*
 * Keeps the colour and outline of each sign in a table and draws the one asked for as an SVG.
 * `ButtonHint` looks its label up in the same table to choose between sign and text, so the keys
 * must match the button labels exactly.
 */
import type { ReactNode } from 'react'

interface PlayStationShapeGlyphProps {
  /** "Triangle", "Circle", "Square" or "Cross"; any other draws nothing. */
  shape: string
  /** In pixels. */
  size?: number
  className?: string
}

/**
 * Outlines are laid out for a box of 24 by 24, whatever the size drawn. The `undefined` in the
 * type makes callers handle names without a sign.
 */
export const PLAYSTATION_SHAPES: Readonly<Record<string, { color: string; outline: ReactNode } | undefined>> = {
  Triangle: { color: '#4DD0E1', outline: <path d="M12 5 21 19H3Z" /> },
  Circle: { color: '#FF7043', outline: <circle cx="12" cy="12" r="8.5" /> },
  Square: { color: '#E91E8C', outline: <rect x="4.5" y="4.5" width="15" height="15" rx="2" /> },
  Cross: { color: '#7C4DFF', outline: <path d="m7 7 10 10M17 7 7 17" /> },
}

/** The sign on a PlayStation button. */
export function PlayStationShapeGlyph({ shape, size = 24, className }: PlayStationShapeGlyphProps) {
  const sign = PLAYSTATION_SHAPES[shape]
  if (!sign) return null
  return (
    <svg
      viewBox="0 0 24 24"
      width={size}
      height={size}
      fill="none"
      stroke={sign.color}
      strokeWidth={1.8}
      strokeLinecap="round"
      strokeLinejoin="round"
      className={className}
      role="img"
      aria-label={shape}
    >
      {sign.outline}
    </svg>
  )
}
