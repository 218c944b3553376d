/*
 * Draws a radio station in one of three looks: a large poster, a disc for a player's playlist, or
 * a tuner dial for a system's station. The grid picks the component and the variant; the cards
 * here show what they are given and take no input. They share the highlight attribute and the text
 * for what is playing, but differ in what leads: the poster puts the current track first, and the
 * smaller cards the station's name.
 */
import type { CSSProperties } from 'react'
import type { SystemCodeType } from '../../../../common/enumerations'
import type { Playlist } from '../../../../common/records'
import { PreviewImage } from '../../../kit/covers/PreviewImage'
import { OnAirChip } from '../../radio/OnAirChip'
import { radioLengthText, radioPositionText } from '../../radio/radioCardTexts'
import { radioStationTints, radioStationTunerDial } from '../../radio/radioLooks'
import { nowPlayingLabel } from '../../radio/radioStations'

/**
 * Has a text even when nothing is playing, so this line of a card is never left blank for want of
 * a track.
 */
const playingText = ({ nowPlaying }: Playlist) => nowPlayingLabel(nowPlaying) ?? 'Press to start this station'

interface RadioTileProps {
  playlist: Playlist
  isHighlighted: boolean
}

/** The house station, and stations of events. */
export function BigPictureRadioFeaturedTile({ playlist, isHighlighted }: RadioTileProps) {
  const { name, description, nowPlaying, urlFrontCover } = playlist
  // A title that is missing or consists of blanks gives way to the general text, so the heading
  // and the label read aloud still say something.
  const title = nowPlaying?.trackTitle?.trim() || playingText(playlist)
  // Left out of the card when there is no text for it, while the length is shown regardless.
  const position = radioPositionText(playlist)
  return (
    <article
      className="bp-radio bp-radio-poster"
      data-highlighted={isHighlighted || undefined}
      aria-label={`Play ${title} on ${name}`}
    >
      <PreviewImage
        urlVideoPreview={nowPlaying?.urlVideoPreview}
        urlThumb={nowPlaying?.urlThumb?.trim() || urlFrontCover}
        className="bp-radio-picture"
      />
      <div className="bp-radio-badge">
        <OnAirChip playlist={playlist} />
      </div>
      <div className="bp-radio-poster-text">
        <h2>{title}</h2>
        <p className="truncate">{description ? `${name} · ${description}` : name}</p>
        <p className="flex gap-3 text-xs">
          {position && <span>{position}</span>}
          <span>{radioLengthText(playlist)}</span>
        </p>
      </div>
    </article>
  )
}

interface BigPictureRadioCardProps extends RadioTileProps {
  /**
   * Sets the tints in both variants, and in the station's also the dial.
   */
  systemCode: SystemCodeType
  /** "promoted" is a playlist by a player. */
  variant: 'station' | 'promoted'
}

export function BigPictureRadioCard({ playlist, systemCode, variant, isHighlighted }: BigPictureRadioCardProps) {
  const { name, description, systemCodes, nowPlaying, urlFrontCover } = playlist
  // Passed on as CSS variables, so the style sheet decides where the two colours are used.
  const { sa, sb } = radioStationTints(systemCode)
  // Shared by both variants, so that highlight, label and colours can't drift apart between them.
  // `undefined` leaves the attribute off, which a selector for its mere presence relies on.
  const frame = {
    className: 'bp-radio',
    'data-highlighted': isHighlighted || undefined,
    'aria-label': `Play ${name}`,
    style: { '--radio-sa': sa, '--radio-sb': sb } as CSSProperties,
  }
  // Here the playlist's own cover comes before the picture of the current track. The large tile
  // does it the other way round.
  if (variant === 'promoted')
    return (
      <article {...frame}>
        <span className="bp-radio-disc">
          <PreviewImage urlThumb={urlFrontCover || nowPlaying?.urlThumb} className="size-full" />
        </span>
        <span className="bp-radio-text">
          <h2>{name}</h2>
          <p className="truncate">{playingText(playlist)}</p>
          <p className="bp-radio-foot bp-radio-more">
            <OnAirChip playlist={playlist} /> {radioLengthText(playlist)}
          </p>
        </span>
      </article>
    )
  // Worked out after the early return, because the disc has no dial. The station's own
  // `radioStationMeta` is handed over along with the system.
  const { callsign, frequencyMhz } = radioStationTunerDial(systemCode, playlist.radioStationMeta)
  // The signal bars are decoration: the first three are lit and the fourth isn't, whatever the
  // station, and they are hidden from screen readers. Their heights serve as keys and so must
  // differ. Without a description the systems stand in its place, such as "NES / SNES".
  return (
    <article {...frame}>
      <span className="bp-radio-dial">
        <span className="radio-callsign">{callsign}</span>
        <span className="radio-frequency">
          {frequencyMhz} <small>MHz</small>
        </span>
        <span className="radio-signal" aria-hidden>
          {[4, 6, 8, 11].map((height, at) => (
            <i key={height} style={{ height }} data-lit={at < 3 || undefined} />
          ))}
        </span>
      </span>
      <span className="bp-radio-text">
        <span className="flex items-baseline justify-between gap-3">
          <h2>{name}</h2>
          <small className="bp-radio-more shrink-0">{radioLengthText(playlist)}</small>
        </span>
        <p className="bp-radio-more truncate">{description || systemCodes.join(' / ')}</p>
        <p className="bp-radio-foot">
          <span className="bp-radio-foot bp-radio-more shrink-0">
            <OnAirChip playlist={playlist} />
            <PreviewImage urlThumb={nowPlaying?.urlThumb} className="size-6 rounded-sm" />
          </span>
          <span className="truncate">{playingText(playlist)}</span>
        </p>
      </span>
    </article>
  )
}
