import { Skeleton } from '../../kit/Skeleton'
import './radio.css'

/** Every list of stations shows their dials. */
export const RADIO_CARDS_USE_TUNER_DIAL = true

/** The place of a featured card, while the stations are loading. */
export const RadioCardSkeleton = ({ fill = false }: { fill?: boolean }) => (
  <div className="radio-poster radio-skeleton" data-fill={fill || undefined}>
    <span className="radio-poster-text">
      <Skeleton className="h-5 w-3/4" />
      <Skeleton className="mt-2 h-3.5 w-1/2" />
    </span>
  </div>
)

/** The place of a station's card. */
export const RadioRowSkeleton = ({ useTunerDial = false }: { useTunerDial?: boolean }) => (
  <div className="radio-card radio-skeleton">
    <span className="radio-dial" data-compact={!useTunerDial || undefined} />
    <span className="radio-card-text">
      <span className="radio-card-title">
        <Skeleton className="h-4 w-2/5" />
        <Skeleton className="h-4 w-24" />
      </span>
      <Skeleton className="h-3 w-3/5" />
      <span className="radio-card-foot">
        <Skeleton className="h-3 w-1/2" />
      </span>
    </span>
  </div>
)
