/*
 * Chooses what the preview of a game shows: a muted trailer that starts by itself, or a still
 * picture if there is no trailer URL or motion is to be reduced. The kind of the trailer selects
 * one of three players, for a video site, a stream or a plain video file. The video site also
 * needs the base address of the local server for its embed URL, and falls back to the same picture
 * without one.
 */
import { type ReactNode, useEffect, useRef } from 'react'
import type { Game } from '../../../common/records'
import { MediaHls } from '../../game/media/MediaHls'
import { MediaVideo } from '../../game/media/MediaVideo'
import { MediaYoutube } from '../../game/media/MediaYoutube'
import { slideKindOf } from '../../game/media/mediaSlides'
import { embedUrlWith, frameCommand, getYouTubeEmbedUrl, useLocalServerBase } from '../../game/media/videoSite'
import { FallbackPicture } from '../../kit/covers/FallbackPicture'
import { isMotionReduced } from '../../kit/isMotionReduced'
import { type PreviewTrailer, previewTrailerAsset } from './previewSources'

interface PreviewMediaProps {
  game: Game
  screenshot: string | undefined
}

/** The trailer of a game without its sound, else a picture. */
export function PreviewMedia({ game, screenshot }: PreviewMediaProps) {
  const trailer = previewTrailerAsset(game)
  const pictureUrl = screenshot || game.urlScreenshot || game.urlFrontCover || game.urlFrontCoverPortrait
  const picture = (
    <FallbackPicture url={pictureUrl}>
      <span>No screenshots</span>
    </FallbackPicture>
  )
  // The trailer starts by itself, and the preview has no button to stop it.
  if (!trailer?.url || isMotionReduced()) return picture
  if (slideKindOf(trailer) === 'videoSite') return <SilentVideoSite trailer={trailer} picture={picture} />
  const Player = slideKindOf(trailer) === 'stream' ? MediaHls : MediaVideo
  return (
    <Player asset={trailer} muted volume={0} autoPlay hidePlayPauseButton blurBackdrop={Boolean(trailer.urlThumb)} />
  )
}

const MUTE_AGAIN_MS = 300

function SilentVideoSite({ trailer, picture }: { trailer: PreviewTrailer; picture: ReactNode }) {
  const serverBase = useLocalServerBase()
  const frameRef = useRef<HTMLIFrameElement>(null)
  // Muting is asked for in the embed URL and again by command. The command is sent twice, 300 ms
  // apart, because the frame may still be loading at the first one.
  useEffect(() => {
    if (serverBase === undefined) return
    const mute = () => frameCommand(frameRef.current, 'mute')
    mute()
    const timer = setTimeout(mute, MUTE_AGAIN_MS)
    return () => clearTimeout(timer)
  }, [serverBase])
  // Undefined means that the base is not known yet, so nothing is drawn for now. This has to be
  // tested first, because the next check is also true for undefined and would briefly show the
  // picture.
  if (serverBase === undefined) return null
  if (!serverBase) return picture
  return (
    <MediaYoutube
      ref={frameRef}
      asset={trailer}
      embedUrl={embedUrlWith(getYouTubeEmbedUrl(trailer.url, serverBase), 'autoplay=1&mute=1')}
      backdropUrl={trailer.urlThumb}
    />
  )
}
