import { Star } from 'lucide-react'
import './sets.css'

const STARS = [1, 2, 3]

/** What a stage, a challenge or a whole set was worth. */
export const ChallengeStars = ({ count, size = 16 }: { count: number; size?: number }) => (
  <span role="img" aria-label={`${count} of 3 stars`} className="challenge-stars">
    {STARS.map((star) => (
      <Star key={star} size={size} aria-hidden data-lit={star <= count || undefined} />
    ))}
  </span>
)
