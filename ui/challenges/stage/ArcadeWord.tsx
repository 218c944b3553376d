import { useId } from 'react'

interface ArcadeWordProps {
  children: string
  tone: 'gold' | 'green' | 'red' | 'white'
}

/**
 * A word in large letters: dark outline, white outline, a fill in two tones and a hard shadow. Its size is the font size
 * around it. Drawn as SVG, because thick outlines of HTML text grow spikes at the corners of letters.
 */
export function ArcadeWord({ children, tone }: ArcadeWordProps) {
  const fillId = useId()
  return (
    <span className="arcade-word" data-tone={tone}>
      {children}
      <svg aria-hidden="true">
        <linearGradient id={fillId} x1="0" y1="0" x2="0" y2="1">
          <stop offset="0.2" className="arcade-word-light" />
          <stop offset="0.52" className="arcade-word-middle" />
          <stop offset="0.53" className="arcade-word-dark" />
          <stop offset="0.85" className="arcade-word-deep" />
        </linearGradient>
        <text x="50%" y="0.8em" className="arcade-word-shadow">
          {children}
        </text>
        <text x="50%" y="0.8em" className="arcade-word-outline">
          {children}
        </text>
        <text x="50%" y="0.8em" className="arcade-word-rim">
          {children}
        </text>
        <text x="50%" y="0.8em" fill={`url(#${fillId})`}>
          {children}
        </text>
      </svg>
    </span>
  )
}
