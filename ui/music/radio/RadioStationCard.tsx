import { Play } from 'lucide-react'
import type { CSSProperties } from 'react'
import type { SystemCodeType } from '../../../common/enumerations'
import type { Playlist } from '../../../common/records'
import { FallbackPicture } from '../../kit/covers/FallbackPicture'
import { PreviewImage } from '../../kit/covers/PreviewImage'
import { Spinner } from '../../kit/Spinner'
import { FeaturedRadioCard } from './FeaturedRadioCard'
import { OnAirChip } from './OnAirChip'
import { radioLengthText, radioNowPlayingText } from './radioCardTexts'
import { RADIO_EQ_BAR_DELAYS, radioStationShortLabel, radioStationTints, radioStationTunerDial } from './radioLooks'
import { isFeaturedRadio } from './radioStations'
import './radio.css'

interface RadioStationCardProps {
  playlist: Playlist
  systemCode: SystemCodeType
  /** This station is being started. */
  busy?: boolean
  disabled?: boolean
  onClick: () => void
  className?: string
  /** A radio dial at the left; otherwise a small tile of the system. */
  useTunerDial?: boolean
  /** A featured card then takes the height of its place in the grid. */
  fill?: boolean
}

/** Starts a station or a playlist. The house station and event stations have a large card. */
export function RadioStationCard({
  playlist,
  systemCode,
  busy = false,
  disabled = false,
  onClick,
  className = '',
  useTunerDial = false,
  fill = false,
}: RadioStationCardProps) {
  if (isFeaturedRadio(playlist))
    return (
      <FeaturedRadioCard
        playlist={playlist}
        busy={busy}
        disabled={disabled}
        fill={fill}
        onClick={onClick}
        className={className}
      />
    )
  const { name, description, systemCodes, nowPlaying } = playlist
  const isOfUser = Boolean(playlist.userId)
  const { sa, sb } = radioStationTints(systemCode)
  const nowPlayingText = (
    <span className="radio-playing" data-idle={!nowPlaying || undefined}>
      {radioNowPlayingText(playlist)}
    </span>
  )
  const length = <span className="radio-length">{radioLengthText(playlist)}</span>
  return (
    <button
      type="button"
      className={`radio-card ${className}`}
      style={{ '--radio-sa': sa, '--radio-sb': sb } as CSSProperties}
      disabled={disabled || busy}
      onClick={onClick}
    >
      <span aria-hidden className="contents">
        {useTunerDial ? (
          <RadioTunerDial playlist={playlist} systemCode={systemCode} />
        ) : (
          <RadioSystemThumb playlist={playlist} systemCode={systemCode} />
        )}
      </span>
      <span className="sr-only">Play </span>
      <span className="radio-card-text">
        <span className="radio-card-title">
          <span className="truncate">{name}</span>
          {busy ? <Spinner size={18} /> : !isOfUser && length}
        </span>
        {isOfUser ? (
          <span className="radio-card-line">
            <PreviewImage urlThumb={nowPlaying?.urlThumb} className="size-5 rounded-sm" />
            {nowPlayingText}
          </span>
        ) : (
          <span className="radio-card-description">{description || systemCodes.join(' / ')}</span>
        )}
        <span className="radio-card-foot">
          {useTunerDial ? <OnAirChip playlist={playlist} /> : <span className="radio-now-label">Now</span>}
          {isOfUser ? (
            length
          ) : (
            <>
              <PreviewImage urlThumb={nowPlaying?.urlThumb} className="size-6 rounded-sm" />
              {nowPlayingText}
            </>
          )}
        </span>
      </span>
    </button>
  )
}

function RadioTunerDial({ playlist, systemCode }: Pick<RadioStationCardProps, 'playlist' | 'systemCode'>) {
  const { callsign, frequencyMhz, signalBarsLit } = radioStationTunerDial(systemCode, playlist.radioStationMeta)
  return (
    <span className="radio-dial">
      <FallbackPicture url={playlist.userId && playlist.urlFrontCover} className="radio-disc">
        <span className="radio-callsign">{callsign}</span>
        <span className="radio-frequency">
          {frequencyMhz} <small>MHz</small>
        </span>
        <span className="radio-signal" aria-hidden>
          {[30, 55, 80, 100].map((height, at) => (
            <i key={height} style={{ height: `${height}%` }} data-lit={at < signalBarsLit || undefined} />
          ))}
        </span>
      </FallbackPicture>
    </span>
  )
}

const RadioSystemThumb = ({ playlist, systemCode }: Pick<RadioStationCardProps, 'playlist' | 'systemCode'>) => (
  <span className="radio-dial" data-compact>
    <OnAirChip playlist={playlist} />
    <span className="radio-short-label">{radioStationShortLabel(systemCode)}</span>
    <span className="radio-equaliser" aria-hidden>
      {RADIO_EQ_BAR_DELAYS.map((delay) => (
        <i key={delay} style={{ animationDelay: `${delay}s` }} />
      ))}
    </span>
    <span className="radio-play-badge">
      <Play size={18} aria-hidden />
    </span>
  </span>
)
