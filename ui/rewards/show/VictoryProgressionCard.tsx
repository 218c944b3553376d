/*
 * Shows the player's progression as a card whose numbers grow with the song's position, then swaps
 * its picture with a flash at a fixed point of the song. Level, points and bar share one eased
 * value between 0 and 1, so they arrive together and run backwards if the song is moved back.
 * While the achievements load a skeleton stands in; with neither data nor loading nothing is
 * drawn.
 */
import { Trophy } from 'lucide-react'
import { useLayoutEffect, useRef, useState } from 'react'
import { levelProgressPercent } from '../../achievements/progressionDisplay'
import { FallbackPicture } from '../../kit/covers/FallbackPicture'
import { EASE_IN, EASE_OUT, easeBack } from '../../kit/easings'
import { formatNumber } from '../../kit/format/formatters'
import { Skeleton } from '../../kit/Skeleton'
import { useAchievements } from '../../state/achievements/AchievementsStore'
import { type SongClock, useSongTime } from './useVictorySong'

const COUNT_MS = 7500
/** The count runs over the last points only: from 0 they would be a blur. */
const XP_COUNTED = 1000
const GRANT_MS = 200_500

/** The player's level and points count up, and the campaign's picture takes the place of the level's. */
export function VictoryProgressionCard({ clock, startMs }: { clock: SongClock; startMs: number }) {
  const { value, isLoading } = useAchievements()
  const progression = value?.progression
  const share = useSongTime(clock, (ms) => Math.max(0, Math.min(1, (ms - startMs) / COUNT_MS)))
  // A yes or no instead of the position, so this value causes a redraw just when the mark is
  // crossed.
  const isGranted = useSongTime(clock, (ms) => ms >= GRANT_MS)
  const ref = useRef<HTMLElement>(null)
  // Loading counts as shown: when the data replaces the skeleton this stays true, and the entrance
  // is not played a second time. React keeps the same section element, so a running entrance goes
  // on.
  const isShown = Boolean(progression) || isLoading
  useLayoutEffect(() => {
    const hidden = { opacity: 0, transform: 'translateY(24px) scale(0.82)' }
    const timing = { duration: 850, easing: easeBack(1.6) }
    if (isShown) ref.current!.animate([hidden, { opacity: 1, transform: 'none' }], timing)
  }, [isShown])
  if (!isShown) return null
  if (!progression)
    return (
      <section ref={ref} className="victory-progression" aria-label="Vantor progression">
        <Skeleton className="h-80 w-full" />
      </section>
    )

  // Fast at first, slow at the end: halfway through the time 1 - 0.5 ** 3 = 0.875 is reached. A
  // level of 41 then reads 1 + 40 * 0.875 = 36, and a total of 12,345 points reads 11,345 + 875 =
  // 12,220.
  const counted = 1 - (1 - share) ** 3
  const { level, xpTotal, levelIconUrl } = progression
  const xpFrom = Math.max(0, xpTotal - XP_COUNTED)
  const xp = share >= 1 ? xpTotal : Math.floor(xpFrom + (xpTotal - xpFrom) * counted)
  return (
    <section ref={ref} className="victory-progression" aria-label="Vantor progression">
      <p className="victory-level">
        Level <b>{Math.max(1, Math.round(1 + (level - 1) * counted))}</b>
      </p>
      <VictoryPicture levelIconUrl={levelIconUrl} isGranted={isGranted} />
      <p className="victory-xp">
        Total XP <b>{formatNumber(xp)}</b>
      </p>
      <p className="victory-progress">
        Level progress
        <span>
          <span style={{ width: `${levelProgressPercent(progression) * counted}%` }} />
        </span>
      </p>
    </section>
  )
}

function VictoryPicture({ levelIconUrl, isGranted }: { levelIconUrl: string | null; isGranted: boolean }) {
  const [hasGrantPicture, setHasGrantPicture] = useState(true)
  const pictureRef = useRef<HTMLDivElement>(null)
  const flashRef = useRef<HTMLDivElement>(null)
  // A layout effect runs before the browser paints, so the swapped picture is not seen without its
  // flash. The flash peaks at 20 % of 350 ms, which is 70 ms, and the picture starts to settle at
  // 50 ms, under the bright part. If the song is moved back before the mark, the cleanup stops
  // both.
  useLayoutEffect(() => {
    if (!isGranted) return
    const flash = flashRef.current!.animate(
      [{ opacity: 0, easing: EASE_IN }, { opacity: 1, offset: 0.2, easing: EASE_OUT }, { opacity: 0 }],
      350,
    )
    const picture = pictureRef.current!.animate(
      [
        { scale: 0.93, filter: 'brightness(1.85)' },
        { scale: 1, filter: 'none' },
      ],
      { delay: 50, duration: 420, easing: EASE_OUT },
    )
    return () => {
      flash.cancel()
      picture.cancel()
    }
  }, [isGranted])
  // If the grant picture fails to load, its element is removed and the level's picture stays,
  // though the flash still plays.
  const isGrantShown = isGranted && hasGrantPicture
  return (
    <div className="victory-picture">
      <div ref={pictureRef}>
        {!isGrantShown && (
          <FallbackPicture url={levelIconUrl}>
            <Trophy aria-hidden />
          </FallbackPicture>
        )}
        {/* Loaded with the card, so that it stands there with the flash. */}
        {hasGrantPicture && (
          <img src={grantPictureUrlGet()} alt="" hidden={!isGranted} onError={() => setHasGrantPicture(false)} />
        )}
      </div>
      <div ref={flashRef} className="victory-flash" />
    </div>
  )
}

const grantPictureUrlGet = () => `${ipc.storageUrl}/achievements/progression-levels/grants/SUMMIT_RAINBOW_RUNNER.jpg`
