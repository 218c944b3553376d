/*
 * Paints the backdrop from one number, the minute of the day: gradient, star opacity, cloud colour
 * and the places of sun and moon are all derived from it on each render. The stars are laid out
 * once, when the module loads, and the clouds are moved by CSS animation, so neither needs a
 * render to stay in place or in motion.
 */
import { isDay, moonProgress, nightFactor, skyGradient, sunProgress } from './cv2Clock'

/**
 * A negative offset is a negative animation delay: the cloud starts that many seconds into its
 * period, so they do not all set out together. `top` is also the React key and has to stay unique.
 */
const CLOUDS = [
  { top: 8, width: 150, period: 28, offset: 0 },
  { top: 22, width: 110, period: 40, offset: -14 },
  { top: 48, width: 170, period: 34, offset: -6 },
  { top: 71, width: 130, period: 46, offset: -22 },
  { top: 86, width: 190, period: 30, offset: -30 },
]

const STARS = 46
const STARS_SEED = 7

/** The same sky every night. */
const stars = (() => {
  let state = STARS_SEED
  const draw = () => {
    // The product can exceed 2^53, beyond which plain numbers lose their low digits, hence BigInt.
    // The remainder is below 2^31 and fits a number again.
    state = Number((BigInt(state) * 1103515245n + 12345n) % 2147483648n)
    return (state % 1000) / 1000
  }
  return Array.from({ length: STARS }, () => ({
    left: `${(100 * draw()).toFixed(1)}%`,
    top: `${(92 * draw()).toFixed(1)}%`,
  }))
})()

/** Sun and moon rise and sink on a bow. */
const orbPlace = (progress: number, from: number, to: number) => ({
  left: `${from + (to - from) * progress}%`,
  top: `${6 + 86 * progress - 8 * Math.sin(Math.PI * progress)}%`,
})

/** Behind the cards: the game's sky at this minute of its day. */
export function Cv2Sky({ minute }: { minute: number }) {
  const night = nightFactor(minute)
  const cloudColour = night > 0.5 ? 'rgba(120,90,170,.35)' : `rgba(255,255,255,${(0.55 - 0.3 * night).toFixed(2)})`
  return (
    <div className="cv2-sky" aria-hidden="true" style={{ background: skyGradient(minute) }}>
      <div className="cv2-stars" style={{ opacity: night }}>
        {stars.map((place) => (
          <i key={`${place.left} ${place.top}`} style={place} />
        ))}
      </div>
      {CLOUDS.map(({ top, width, period, offset }) => (
        <i
          key={top}
          className="cv2-cloud"
          style={{
            top: `${top}%`,
            width,
            background: cloudColour,
            animationDuration: `${period}s`,
            animationDelay: `${offset}s`,
          }}
        />
      ))}
      <i className="cv2-sun" style={{ ...orbPlace(sunProgress(minute), 10, 90), opacity: isDay(minute) ? 1 : 0 }} />
      <i className="cv2-moon" style={{ ...orbPlace(moonProgress(minute), 90, 10), opacity: isDay(minute) ? 0 : 1 }} />
    </div>
  )
}
