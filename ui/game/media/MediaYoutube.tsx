import type { Ref } from 'react'
import type { GameAsset } from '../../../common/records'
import { BlurredBackdrop } from './MediaFrame'

interface MediaYoutubeProps {
  asset: Pick<GameAsset, 'gameTitle'>
  embedUrl: string
  backdropUrl?: string | null
  className?: string
  onLoad?: () => void
  ref?: Ref<HTMLIFrameElement>
}

// Our pages are cross-origin isolated, and load a frame of another site only with this attribute.
const ISOLATED = { credentialless: '' }
/**
 * The embedded player may neither navigate the window nor open others. The sandbox also holds for the frame inside the
 * local page.
 */
const SANDBOX = 'allow-scripts allow-same-origin allow-presentation'

/** Shows a video of the video site. */
export const MediaYoutube = ({ asset, embedUrl, backdropUrl, className = '', onLoad, ref }: MediaYoutubeProps) => (
  <div className={`media-player ${className}`}>
    {backdropUrl && <BlurredBackdrop url={backdropUrl} />}
    <iframe
      {...ISOLATED}
      ref={ref}
      className="media-embedded"
      src={embedUrl}
      sandbox={SANDBOX}
      title={asset.gameTitle || 'Video trailer'}
      allow="accelerometer; autoplay; clipboard-write; encrypted-media; gyroscope; picture-in-picture; fullscreen"
      onLoad={onLoad}
    />
  </div>
)
