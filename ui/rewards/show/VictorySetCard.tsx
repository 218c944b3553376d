/*
 * Draws one card of the show with its picture and title, and shakes it when it becomes
 * highlighted. The props are plain values, so memo can skip cards whose state has not changed
 * while others light up.
 */
import { memo, useEffect, useRef } from 'react'
import { FallbackPicture } from '../../kit/covers/FallbackPicture'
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
  // Depends on highlighted alone: a change of dimmed or title does not shake the card again. When
  // the light goes out, a shake still running is stopped.
  useEffect(() => {
    if (!highlighted || isMotionReduced()) return
    const shake = cardShake(ref.current!)
    return () => shake.cancel()
  }, [highlighted])
  // With undefined React leaves the attribute out; false would be written as "false", and a
  // selector for the bare attribute would match it.
  return (
    <div
      ref={ref}
      className="victory-card"
      data-lit={highlighted || undefined}
      data-dimmed={dimmed || undefined}
      data-lyric={lyricOnly || undefined}
    >
      <div className="victory-card-picture">
        <FallbackPicture url={urlThumb}>
          <span>{lyricOnly ? 'Lyric line' : 'Set key art'}</span>
        </FallbackPicture>
      </div>
      <p className="victory-card-title">{title}</p>
    </div>
  )
})
