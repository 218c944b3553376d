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

// Our pages are isolated, and show an outside frame only with this attribute.
const ISOLATED = { credentialless: '' }
/** A film may not lead the window elsewhere, nor open others. The player inside the local page is held by the same rules. */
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
