import './halloween.css'

/** Stands beside "Now playing" while a track of the Halloween event plays or waits. */
export const HalloweenOnAirBadge = ({ className = '' }: { className?: string }) => (
  <span className={`halloween-badge ${className}`}>
    <i aria-hidden /> On air · Halloween
  </span>
)
