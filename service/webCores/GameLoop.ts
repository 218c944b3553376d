const FRAMES_LATE_MAX = 4
/** How far a screen's pace may be from the console's for each of its pictures to show one of the console's. */
const TOLERANCE = 0.12

/** Asks for pictures at the console's pace, as many as are due whenever the screen can show one. */
export class GameLoop {
  private timer = 0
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
    this.next()
  }
  stop() {
    cancelAnimationFrame(this.timer)
  }

  private next() {
    this.timer = requestAnimationFrame((now) => {
      this.next()
      const count = this.countGet(now)
      if (count) this.onFrames(count)
    })
  }

  private countGet(now: number): number {
    const passed = ((now - this.before) * this.framesPerSecond) / 1000
    this.before = now
    // Added up as they are, the small differences between screen and console would leave out or double a picture now and
    // then, which is seen as a jerk.
    const whole = Math.round(passed)
    this.due += whole > 0 && Math.abs(passed - whole) < TOLERANCE ? whole : passed
    const count = Math.min(Math.floor(this.due), FRAMES_LATE_MAX)
    this.due %= 1
    return count
  }
}
