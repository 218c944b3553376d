import { countText } from '../../../common/countText'

interface LifeHeartsProps {
  lives: number
  maxLives: number
}

const HEART = 'M12 21.2 2.9 12.1a5.7 5.7 0 0 1 8-8.1l1.1 1.1L13.1 4a5.7 5.7 0 0 1 8 8.1Z'

/** All lives of an attempt; those that are lost are dark. */
export function LifeHearts({ lives, maxLives }: LifeHeartsProps) {
  return (
    <span className="life-hearts" role="img" aria-label={`${lives} of ${countText(maxLives, 'life', 'lives')}`}>
      {Array.from({ length: maxLives }, (_, at) => (
        <svg
          // biome-ignore lint/suspicious/noArrayIndexKey: a heart is its place in the row.
          key={at}
          viewBox="0 0 24 24"
          className="life-heart"
          data-lost={at >= lives || undefined}
          aria-hidden="true"
        >
          <path d={HEART} className="life-heart-empty" />
          <g className="life-heart-full">
            <path d={HEART} />
            <path d="M5.6 9.4A3.2 3.2 0 0 1 8 5.9" className="life-heart-shine" />
          </g>
        </svg>
      ))}
    </span>
  )
}
