const FRAMES_LATE_MAX = 4
/** How far the game's pace may be bent so that the screen's pictures show its own evenly. The sound can follow that. */
const BEND = 0.006
/** Over how many pictures the screen's pace is averaged: the times that the browser tells are not exact. */
const AVERAGED = 32
/** When no picture was asked for in this time, nobody sees the window. */
const HIDDEN_AFTER_MS = 50
const HIDDEN_PAUSE_MS = 16

/**
 * Asks for pictures at the console's pace, as many as are due whenever the screen can show one. A minimised window is asked
 * for one a second, even if the page does not count as hidden; a timer keeps the game and its sound going.
 */
export class GameLoop {
  private request = 0
  private timer: ReturnType<typeof setTimeout> | undefined
  private before = 0
  private due = 0
  private isSeen = false
  /** The time between two pictures of the screen, and how much more has passed than all of them take. */
  private screenMs = 0
  private moreMs = 0

  private readonly frameMs: number

  constructor(
    framesPerSecond: number,
    private readonly onFrames: (count: number) => void,
  ) {
    this.frameMs = 1000 / framesPerSecond
  }

  start() {
    this.stop()
    this.before = performance.now()
    this.due = 1
    this.isSeen = false
    this.pictureAwait()
    this.timerSet(HIDDEN_AFTER_MS)
  }
  stop() {
    cancelAnimationFrame(this.request)
    clearTimeout(this.timer)
  }

  private pictureAwait() {
    this.request = requestAnimationFrame((now) => {
      this.pictureAwait()
      this.timerSet(HIDDEN_AFTER_MS)
      this.step(this.screenPass(this.passedGet(now)))
      this.isSeen = true
    })
  }
  private timerSet(pauseMs: number) {
    clearTimeout(this.timer)
    this.timer = setTimeout(() => {
      this.timerSet(HIDDEN_PAUSE_MS)
      this.isSeen = false
      this.step(this.passedGet(performance.now()))
    }, pauseMs)
  }

  private passedGet(now: number): number {
    const passed = Math.max(0, now - this.before)
    this.before = Math.max(now, this.before)
    return passed
  }

  /** Returns the time that the screen's next picture stands for. */
  private screenPass(passedMs: number): number {
    if (!this.isSeen) this.screenMs = this.moreMs = 0
    if (!this.isSeen || !passedMs) return passedMs
    // The first one, or the window has moved to a faster screen.
    if (!this.screenMs || passedMs < this.screenMs * 0.7) this.screenMs = passedMs
    // A busy page misses some of the screen's pictures.
    const count = Math.max(1, Math.round(passedMs / this.screenMs))
    this.moreMs += passedMs - count * this.screenMs
    const caughtUpMs = this.moreMs / AVERAGED
    this.moreMs -= caughtUpMs
    const evenedMs = count * this.screenMs + caughtUpMs
    this.screenMs += caughtUpMs / AVERAGED
    const frames = this.screenMs / this.frameMs
    const even = frames > 1 ? Math.round(frames) : 1 / Math.round(1 / frames)
    return Math.abs(frames / even - 1) < BEND ? count * even * this.frameMs : evenedMs
  }

  private step(passedMs: number) {
    this.due += passedMs / this.frameMs
    // Thirds do not add up to a whole in a computer.
    const due = Math.floor(this.due + 1e-6)
    this.due -= due
    const count = Math.min(due, FRAMES_LATE_MAX)
    if (count) this.onFrames(count)
  }
}
