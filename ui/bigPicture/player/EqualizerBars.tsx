/**
 * Draws a small level meter from these heights, which serve as React keys too and so must differ.
 */
const HEIGHTS = [45, 100, 65, 85]

/** Four bars that move while music plays. */
export const EqualizerBars = ({ isPlaying = true }: { isPlaying?: boolean }) => (
  <span className="bp-levels" data-playing={isPlaying || undefined} aria-hidden>
    {HEIGHTS.map((height, at) => (
      <i key={height} style={{ height: `${height}%`, animationDelay: `${-160 * at}ms` }} />
    ))}
  </span>
)
