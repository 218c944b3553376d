import type { Playlist } from '../../../common/records'
import { PreviewImage } from '../../kit/covers/PreviewImage'
import { Spinner } from '../../kit/Spinner'
import { OnAirChip } from './OnAirChip'
import { radioLengthText, radioNowPlayingText, radioPositionText } from './radioCardTexts'
import './radio.css'

interface FeaturedRadioCardProps {
  playlist: Playlist
  busy: boolean
  disabled: boolean
  fill: boolean
  onClick: () => void
  className?: string
}

/** A poster of what is on air. */
export function FeaturedRadioCard({ playlist, busy, disabled, fill, onClick, className = '' }: FeaturedRadioCardProps) {
  const { name, description, nowPlaying, urlFrontCover } = playlist
  const headline = nowPlaying?.trackTitle?.trim() || radioNowPlayingText(playlist)
  const position = radioPositionText(playlist)
  return (
    <button
      type="button"
      className={`radio-poster ${className}`}
      data-fill={fill || undefined}
      disabled={disabled || busy}
      onClick={onClick}
    >
      <PreviewImage
        urlVideoPreview={nowPlaying?.urlVideoPreview}
        urlThumb={nowPlaying?.urlThumb?.trim() || urlFrontCover}
        className="radio-poster-picture"
      />
      <span className="sr-only">Play </span>
      <span className="radio-poster-top" aria-hidden>
        <OnAirChip playlist={playlist} />
        {busy && <Spinner size={18} />}
      </span>
      <span className="radio-poster-text">
        <span className="radio-poster-headline">{headline}</span>
        <span className="truncate">{description ? `${name} · ${description}` : name}</span>
        <span className="mt-2 flex flex-wrap gap-2">
          {position && <span className="radio-length">{position}</span>}
          <span className="radio-length">{radioLengthText(playlist)}</span>
        </span>
      </span>
    </button>
  )
}
