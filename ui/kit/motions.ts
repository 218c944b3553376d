/** Animations and later steps that belong together and end together. */
export interface Motions {
  /** Animates, then calls `onEnd`, unless everything was ended before. Times are in seconds. */
  play(
    element: Element,
    keyframes: Keyframe[],
    options: Omit<KeyframeAnimationOptions, 'duration' | 'delay'> & { seconds: number; delaySeconds?: number },
    onEnd?: () => void,
  ): Animation
  after(seconds: number, step: () => void): void
  /** Cancels the later steps and pauses the animations. */
  stop(): void
  /** Cancels the later steps and removes the animations, so that the elements look as before. */
  clear(): void
}

export function motionsCreate(): Motions {
  const animations = new Set<Animation>()
  const timers = new Set<ReturnType<typeof setTimeout>>()
  const stop = () => {
    for (const timer of timers) clearTimeout(timer)
    timers.clear()
    for (const animation of animations) {
      animation.onfinish = null
      if (animation.playState === 'running') animation.pause()
    }
  }
  return {
    play(element, keyframes, { seconds, delaySeconds = 0, ...options }, onEnd) {
      const animation = element.animate(keyframes, {
        fill: 'both',
        ...options,
        duration: seconds * 1000,
        delay: delaySeconds * 1000,
      })
      animations.add(animation)
      animation.onfinish = () => {
        if (onEnd) {
          animation.cancel()
          animations.delete(animation)
          onEnd()
        }
      }
      return animation
    },
    after(seconds, step) {
      const timer = setTimeout(() => {
        timers.delete(timer)
        step()
      }, seconds * 1000)
      timers.add(timer)
    },
    stop,
    clear() {
      stop()
      for (const animation of animations) animation.cancel()
      animations.clear()
    },
  }
}
