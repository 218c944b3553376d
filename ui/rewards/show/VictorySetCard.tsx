import { memo, useEffect, useRef } from 'react'
import { isMotionReduced } from '../../kit/isMotionReduced'
import { cardShake } from './victoryMotions'

interface VictorySetCardProps {
  title: string
  urlThumb: string | null
  highlighted: boolean
  dimmed: boolean
  /** A line of the song that names no set. */
  lyricOnly?: boolean
}

export const VictorySetCard = memo(function VictorySetCard(props: VictorySetCardProps) {
  const { title, urlThumb, highlighted, dimmed, lyricOnly = false } = props
  const ref = useRef<HTMLDivElement>(null)
  useEffect(() => {
    if (!highlighted || isMotionReduced()) return
    const shake = cardShake(ref.current!)
    return () => shake.cancel()
  }, [highlighted])
  return (
    <div
      ref={ref}
      className="victory-card"
      data-lit={highlighted || undefined}
      data-dimmed={dimmed || undefined}
      data-lyric={lyricOnly || undefined}
    >
      <div className="victory-card-picture">
        {urlThumb ? (
          <img src={urlThumb} alt="" draggable={false} />
        ) : (
          <span>{lyricOnly ? 'Lyric line' : 'Set key art'}</span>
        )}
      </div>
      <p className="victory-card-title">{title}</p>
    </div>
  )
})
