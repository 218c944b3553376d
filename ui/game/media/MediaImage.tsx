import type { GameAsset } from '../../../common/records'
import { assetName } from './assetName'
import { BlurredBackdrop } from './MediaFrame'

interface MediaImageProps {
  asset: Pick<GameAsset, 'url' | 'type'>
  index: number
  className?: string
  blurBackdrop?: boolean
}

export const MediaImage = ({ asset, index, className = '', blurBackdrop = false }: MediaImageProps) => (
  <div className={`media-player ${className}`}>
    {blurBackdrop && asset.url && <BlurredBackdrop url={asset.url} />}
    <img className="media-fitted" src={asset.url || undefined} alt={assetName(asset, index)} draggable={false} />
  </div>
)
