import { useState } from 'react'
import { PixelBackdrop } from '../../kit/PixelBackdrop'
import './coversBackdrop.css'

const CELLS_COUNT = 60

/** A wall of covers, far behind the text. A small library repeats itself. */
export function CoversBackdrop({ covers }: { covers: string[] }) {
  const cells = Array.from({ length: CELLS_COUNT }, (_, at) => covers[at % covers.length])
  // The list of games may come from the disk while the service, where the covers are, is out of reach.
  const [failedCount, setFailedCount] = useState(0)
  if (failedCount >= CELLS_COUNT) return <PixelBackdrop />
  return (
    <div aria-hidden="true" className="covers-backdrop">
      <div className="covers-backdrop-wall">
        {cells.map((url, at) => (
          <img
            // biome-ignore lint/suspicious/noArrayIndexKey: the same cover can stand in several cells, and none moves.
            key={at}
            src={url}
            alt=""
            draggable={false}
            onError={() => setFailedCount((count) => count + 1)}
            onLoad={({ currentTarget }) => currentTarget.setAttribute('data-loaded', '')}
          />
        ))}
      </div>
    </div>
  )
}
