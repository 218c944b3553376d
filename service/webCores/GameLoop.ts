const FRAMES_LATE_MAX = 4
/** How far a screen's pace may be from the console's for each of its pictures to show one of the console's. */
const TOLERANCE = 0.12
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

  constructor(
    private readonly framesPerSecond: number,
    private readonly onFrames: (count: number) => void,
  ) {}

  start() {
    this.stop()
    this.before = performance.now()
    this.due = 1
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
      this.step(now)
    })
  }
  private timerSet(pauseMs: number) {
    clearTimeout(this.timer)
    this.timer = setTimeout(() => {
      this.timerSet(HIDDEN_PAUSE_MS)
      this.step(performance.now())
    }, pauseMs)
  }

  private step(now: number) {
    const count = this.countGet(now)
    if (count) this.onFrames(count)
  }

  private countGet(now: number): number {
    const passed = (Math.max(0, now - this.before) * this.framesPerSecond) / 1000
    this.before = Math.max(now, this.before)
    // Added up as they are, the small differences between screen and console would leave out or double a picture now and
    // then, which is seen as a jerk.
    const whole = Math.round(passed)
    this.due += whole > 0 && Math.abs(passed - whole) < TOLERANCE ? whole : passed
    const count = Math.min(Math.floor(this.due), FRAMES_LATE_MAX)
    this.due %= 1
    return count
  }
}
