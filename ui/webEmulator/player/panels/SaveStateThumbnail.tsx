import './SaveStateThumbnail.css'
import { useState } from 'react'

interface SaveStateThumbnailProps {
  userFileState: { id: string; urlThumb: string | null; createdAt: string }
  /** Width by height. */
  aspectRatio?: number
  className?: string
}

/** The picture that a game showed when its state was saved. */
export const SaveStateThumbnail = ({ userFileState, aspectRatio = 4 / 3, className = '' }: SaveStateThumbnailProps) => (
  <div className={`state-picture ${className}`} style={{ aspectRatio }}>
    <Picture key={`${userFileState.id} ${userFileState.urlThumb}`} {...userFileState} />
  </div>
)

function Picture({ urlThumb, createdAt }: SaveStateThumbnailProps['userFileState']) {
  const [stage, setStage] = useState<'loading' | 'loaded' | 'failed'>('loading')
  if (!urlThumb || stage === 'failed') return <span className="state-picture-none">No preview</span>
  return (
    <img
      src={urlThumb}
      alt={createdAt}
      draggable={false}
      data-loaded={stage === 'loaded' || undefined}
      onLoad={() => setStage('loaded')}
      onError={() => setStage('failed')}
    />
  )
}
