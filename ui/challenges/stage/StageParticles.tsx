import { type CSSProperties, useState } from 'react'

interface StageParticlesProps {
  count: number
  /** How far the sparks fly at most, to each side of the centre. */
  reach: { x: number; y: number }
  /** The least and the greatest size that a spark grows to. */
  scale: [number, number]
  durationMs: number
  staggerMs: number
}

const between = (least: number, greatest: number) => least + Math.random() * (greatest - least)

/** Sparks that burst from the centre of the element around them. Every fourth is larger and white. */
export function StageParticles({ count, reach, scale, durationMs, staggerMs }: StageParticlesProps) {
  const [styles] = useState(() =>
    Array.from(
      { length: count },
      (_, at) =>
        ({
          '--x': between(-reach.x, reach.x),
          '--y': between(-reach.y, reach.y),
          '--scale': between(...scale),
          animationDuration: `${durationMs}ms`,
          animationDelay: `calc(var(--burst-at, 0s) + ${at * staggerMs}ms)`,
        }) as CSSProperties,
    ),
  )
  return (
    <span className="stage-particles" aria-hidden="true">
      {styles.map((style, at) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: they never change.
        <i key={at} style={style} />
      ))}
    </span>
  )
}
