/*
 * Animates the parts of the overlay with random motion while Halloween tracks play.
 * `atmosphereCreate` holds two sets of motions: `period` runs from activation to deactivation,
 * `burstMotions` holds the short flash and sparks at a change of track. Embers, bats and spider
 * renew themselves through the set they were given, so ending the set also ends their chains.
 * Deactivation stops the period at once but clears it only when the layer has faded out.
 */
import { type Motions, motionsCreate } from '../../kit/motions'

export interface Atmosphere {
  activate(): void
  deactivate(): void
  /** At a change of track. */
  burst(): void
  remove(): void
}

const between = (from: number, to: number) => from + Math.random() * (to - from)
const tossIsWon = () => Math.random() < 0.5
const clamp = (value: number, from: number, to: number) => Math.min(to, Math.max(from, value))

const FADE_IN_SECONDS = 0.7
const FADE_OUT_SECONDS = 0.45

/** Moves the parts of the overlay, which are marked with `data-part`. Each stays invisible until it is animated. */
export function atmosphereCreate(layer: HTMLElement): Atmosphere {
  const partsGet = (name: string) => [...layer.querySelectorAll<HTMLElement>(`[data-part="${name}"]`)]
  /** The motions of the overlay while Halloween tracks play; null while none does. */
  let period: Motions | null = null
  // A set of its own, so that a new burst can cut off the last one without touching the embers,
  // bats and spider.
  let burstMotions: Motions | null = null

  // Fades begin at the opacity shown at this moment, so music that stops halfway through the
  // fade-in causes no jump.
  const opacityNow = () => Number(getComputedStyle(layer).opacity)
  const layerFade = (opacity: number, seconds: number, easing: string) =>
    layer.animate([{ opacity: opacityNow() }, { opacity }], { duration: seconds * 1000, easing, fill: 'forwards' })

  const burstEnd = () => {
    burstMotions?.clear()
    burstMotions = null
  }
  const deactivate = () => {
    if (!period) return
    const ended = period
    // Set to null before the fade, so `activate` can begin a new period during it. The callback
    // below then finds that period and leaves the layer visible, while `ended` still names the old
    // set to clear.
    period = null
    ended.stop()
    burstEnd()
    // With `subtree`, the kicker and the letters are cancelled along with their container.
    for (const animation of partsGet('ident').flatMap((ident) => ident.getAnimations({ subtree: true })))
      animation.cancel()
    layerFade(0, FADE_OUT_SECONDS, 'ease-in').onfinish = () => {
      ended.clear()
      // A transparent layer over the whole window would still be composited in every frame.
      if (!period) layer.hidden = true
    }
  }

  return {
    activate() {
      if (period) return
      period = motionsCreate()
      layer.hidden = false
      layerFade(1, FADE_IN_SECONDS, 'ease-out')
      // One way takes 3.6 seconds and `alternate` brings it back, so a full breath lasts 7.2.
      const breath = {
        seconds: 3.6,
        iterations: Number.POSITIVE_INFINITY,
        direction: 'alternate',
        easing: 'ease-in-out',
      }
      for (const glow of partsGet('glow'))
        period.play(glow, [{ opacity: 0.42 }, { opacity: 0.62 }], breath as { seconds: number })
      embersRise(period, partsGet('ember'))
      batsFly(period, partsGet('drawnBat'), partsGet('vectorBat'))
      spiderDrops(period, partsGet('spider')[0]!)
      identPlay(period, partsGet('ident')[0]!, partsGet('kicker')[0]!, partsGet('letter'))
    },
    deactivate,
    burst() {
      if (!period) return
      burstEnd()
      burstMotions = motionsCreate()
      burstPlay(burstMotions, partsGet('flash')[0]!, partsGet('spark'))
    },
    // Clears without a fade, as the elements are about to go.
    remove() {
      period?.clear()
      period = null
      burstEnd()
    },
  }
}

function embersRise(motions: Motions, embers: HTMLElement[]): void {
  // Each rise draws new random values and reads the window's size again, then starts the next one
  // when it ends.
  const rise = (ember: HTMLElement) => {
    const [x, y] = [between(0.04, 0.96) * innerWidth, between(0.62, 0.98) * innerHeight]
    const scale = between(0.7, 1.4)
    const place = (atX: number, atY: number) => `translate(${atX}px, ${atY}px) scale(${scale})`
    motions.play(
      ember,
      [
        { transform: place(x, y), opacity: between(0.22, 0.48) },
        { transform: place(x + between(-48, 48), y - between(120, 280)), opacity: 0 },
      ],
      { seconds: between(4.2, 7.4), easing: 'ease-out' },
      () => rise(ember),
    )
  }
  // The eight embers of the overlay start 0.22 seconds apart, the last after 1.54, so they do not
  // rise in step.
  for (const [at, ember] of embers.entries()) motions.after(0.22 * at, () => rise(ember))
}

interface BatKind {
  size: [number, number]
  opacity: [number, number]
  /** How far beyond the window's edge it starts and ends. */
  edge: number
}
const drawnBat: BatKind = { size: [0.7, 1.05], opacity: [0.82, 1], edge: 90 }
const vectorBat: BatKind = { size: [0.75, 1.4], opacity: [0.42, 0.72], edge: 110 }
const BATS_AT_ONCE = 2

/** At most two bats are in the air, and two never fly the same way. */
function batsFly(motions: Motions, drawn: HTMLElement[], vector: HTMLElement[]): void {
  let flying = 0
  let flyingRight = 0
  const launch = () => {
    // Giving up here needs no new attempt when two bats are flying, since each landing schedules
    // its own.
    if (flying >= BATS_AT_ONCE || drawn.length + vector.length === 0) return
    const isDrawn = drawn.length > 0 && (vector.length === 0 || tossIsWon())
    const pool = isDrawn ? drawn : vector
    // Taken out of its pool until it lands, so no element flies twice at once.
    const bat = pool.pop()!
    // An empty sky leaves the direction to chance. With one bat going left the next must go right,
    // and with one going right it must go left.
    const isRightward = flyingRight === 0 && (flying > 0 || tossIsWon())
    flying++
    if (isRightward) flyingRight++
    flight(motions, bat, isDrawn ? drawnBat : vectorBat, isRightward ? 1 : -1, () => {
      pool.push(bat)
      flying--
      if (isRightward) flyingRight--
      // Two attempts for each landing vary the pauses. Those that come while two bats are flying
      // end at the check above.
      motions.after(between(0.8, 2.8), launch)
      motions.after(between(1.6, 4.2), launch)
    })
  }
  motions.after(0.6, launch)
  motions.after(2.2, launch)
}

function flight(motions: Motions, bat: HTMLElement, kind: BatKind, direction: 1 | -1, onLanded: () => void): void {
  const seconds = between(5.8, 8.6)
  const size = between(...kind.size)
  // In a window 1920 pixels wide a drawn bat flies right from -90 to 2010, or left from 2010 to
  // -90.
  const startX = direction === 1 ? -kind.edge : innerWidth + kind.edge
  const endX = direction === 1 ? innerWidth + kind.edge : -kind.edge
  const startY = between(0.06, 0.82) * innerHeight
  // Holds the later points of the path between 24 pixels and nine tenths of the window's height.
  // At a height of 1000, a start at 800 with 160 added gives 900, not 960.
  const height = (from: number, to: number) => clamp(startY + between(from, to), 24, 0.9 * innerHeight)
  // A direction of -1 makes the horizontal scale negative, which mirrors the bat, and turns the
  // tilt around with it.
  const pose = (share: number, y: number, degrees: number) => ({
    transform: `translate(${startX + (endX - startX) * share}px, ${y}px) rotate(${degrees * direction}deg) scale(${size * direction}, ${size})`,
  })
  const flap = framesShow(motions, bat, 0.075)
  const opacity = between(...kind.opacity)
  // Dividing by `seconds` keeps the fades equally long in every flight: in one of 7 seconds, 0.28
  // seconds become the offset 0.04.
  motions.play(
    bat,
    [{ opacity: 0 }, { opacity, offset: 0.28 / seconds }, { opacity, offset: 1 - 0.32 / seconds }, { opacity: 0 }],
    { seconds },
  )
  motions.play(
    bat,
    [
      { ...pose(0, startY, -10), easing: 'ease-in-out' },
      { ...pose(0.28, height(-140, 160), 14), offset: 0.3, easing: 'ease-in-out' },
      { ...pose(0.62, height(-160, 140), -12), offset: 0.64, easing: 'ease-in' },
      pose(1, height(-120, 140), 8),
    ],
    { seconds },
    () => {
      // The wings flap without end, so they are cancelled here. Otherwise each flight would leave
      // another endless pair running on the same frames.
      for (const animation of flap) animation.cancel()
      onLanded()
    },
  )
}

/** Shows the frames of a part in turn, round and round. */
function framesShow(motions: Motions, part: HTMLElement, frameSeconds: number): Animation[] {
  const frames = [...part.querySelectorAll('[data-frame]')]
  // Two keyframes at the same offset make a hard switch instead of a fade. Of four frames, the
  // second is hidden until 0.25, fully shown until 0.5 and hidden again to the end.
  return frames.map((frame, at) => {
    const shown = (offset: number, opacity: number) => ({ opacity, offset: offset / frames.length })
    const keyframes = [
      shown(0, 0),
      shown(at, 0),
      shown(at, 1),
      shown(at + 1, 1),
      shown(at + 1, 0),
      shown(frames.length, 0),
    ]
    return motions.play(frame, keyframes, {
      seconds: frameSeconds * frames.length,
      iterations: Number.POSITIVE_INFINITY,
    })
  })
}

/** The spider comes down its thread or climbs up, and rests twice on its way. */
function spiderDrops(motions: Motions, spider: HTMLElement): void {
  const drop = () => {
    const isDown = tossIsWon()
    const [from, to] = isDown ? [-64, innerHeight + 64] : [innerHeight + 64, -64]
    const x = between(0.08, 0.92) * innerWidth
    const scale = between(0.72, 1)
    const travel = between(8.5, 13)
    const [first, second] = [between(0.16, 0.24), between(0.56, 0.64)]
    const [rest, restLater] = [between(1, 2), between(1, 2)]
    // The rests are added to the travel time, so the pace between them stays even. With a travel
    // of 10, stops at 0.2 and 0.6 and rests of 1 and 2, the spider moves until 2, rests until 3,
    // moves until 7, rests until 9 and arrives at 13.
    const seconds = travel + rest + restLater
    const pose = (share: number, at: number) => ({
      transform: `translate(${x}px, ${from + (to - from) * share}px) rotate(${isDown ? 0 : 180}deg) scale(${scale})`,
      offset: at / seconds,
    })
    const legs = framesShow(motions, spider, 0.13)
    // The legs are a separate endless animation, so they are paused by timer at the moments when
    // the path holds still.
    const legsRest = (at: number, restSeconds: number) => {
      motions.after(at, () => legs.forEach((leg) => void leg.pause()))
      motions.after(at + restSeconds, () => legs.forEach((leg) => void leg.play()))
    }
    legsRest(travel * first, rest)
    // The second stop comes later by the length of the first rest, as in the poses below.
    legsRest(travel * second + rest, restLater)
    const shown = 0.95
    motions.play(
      spider,
      [
        { opacity: 0 },
        { opacity: shown, offset: 0.22 / seconds },
        { opacity: shown, offset: 1 - 0.3 / seconds },
        { opacity: 0 },
      ],
      { seconds },
    )
    motions.play(
      spider,
      [
        pose(0, 0),
        pose(first, travel * first),
        pose(first, travel * first + rest),
        pose(second, travel * second + rest),
        pose(second, travel * second + rest + restLater),
        pose(1, seconds),
      ],
      { seconds },
      () => {
        for (const leg of legs) leg.cancel()
        // The next drop is scheduled only when this one has ended, so the one spider is never on
        // two paths.
        motions.after(between(3.5, 8.5), drop)
      },
    )
  }
  motions.after(1.8, drop)
}

/**
 * The value 1.56 lies above 1, so a letter shoots past its place and settles back.
 */
const OVERSHOOT = 'cubic-bezier(0.34, 1.56, 0.64, 1)'
const BRIGHT = { color: '#ffd9a8', textShadow: '0 0 34px #ffb347, 0 2px 0 #2b0d00' }

/** "On air: Halloween". */
function identPlay(motions: Motions, ident: HTMLElement, kicker: HTMLElement, letters: HTMLElement[]): void {
  // Both keyframes are alike: this only keeps the container visible until the last animation below
  // takes over at 2.7 seconds.
  motions.play(ident, [{ opacity: 1 }, { opacity: 1 }], { seconds: 2.7 })
  motions.play(
    kicker,
    [
      { opacity: 0, transform: 'translateY(12px)' },
      { opacity: 1, transform: 'none' },
    ],
    { seconds: 0.35, easing: 'ease-out' },
  )
  for (const [at, letter] of letters.entries()) {
    motions.play(
      letter,
      [
        { opacity: 0, transform: `translateY(38px) scale(0.55) rotate(${between(-18, 18)}deg)` },
        { opacity: 1, transform: 'none' },
      ],
      { seconds: 0.55, delaySeconds: 0.08 + 0.05 * at, easing: OVERSHOOT },
    )
    // The empty keyframe stands for the letter's own colours. Six alternating runs, an even
    // number, end there again, and without a fill nothing is coloured before or after them.
    const flicker = { seconds: 0.38, delaySeconds: 0.4 + 0.035 * at, iterations: 6, direction: 'alternate' as const }
    motions.play(letter, [{}, BRIGHT], { ...flicker, fill: 'none' })
  }
  motions.play(
    ident,
    [
      { opacity: 1, transform: 'none' },
      { opacity: 0, transform: 'translateY(-18px) scale(1.08)' },
    ],
    { seconds: 0.8, delaySeconds: 2.7, easing: 'ease-in', fill: 'forwards' },
  )
}

function burstPlay(motions: Motions, flash: HTMLElement, sparks: HTMLElement[]): void {
  // The flash peaks 0.08 seconds after its start, whatever share of the whole that is.
  motions.play(flash, [{ opacity: 0 }, { opacity: 0.32, offset: 0.08 / 0.58 }, { opacity: 0 }], { seconds: 0.58 })
  for (const spark of sparks) {
    // All sparks leave from one point, in the middle and 36 pixels above the lower edge, and
    // shrink to nothing on their way up.
    const [x, y] = [innerWidth / 2, innerHeight - 36]
    motions.play(
      spark,
      [
        { opacity: 1, transform: `translate(${x}px, ${y}px) scale(${between(0.45, 1.15)})` },
        { opacity: 0, transform: `translate(${x + between(-280, 280)}px, ${y + between(-220, -40)}px) scale(0)` },
      ],
      { seconds: 0.62, easing: 'cubic-bezier(0.05, 0.7, 0.1, 1)' },
    )
  }
}
