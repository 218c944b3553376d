// Plays the samples of a core as they come. Pieces follow each other to the sample, with a little in store, so that a late
// picture is not heard.
const PIECE = 2048
const STORE_SECONDS = 0.06

export class Speaker {
  private readonly context: AudioContext | null
  private readonly gain: GainNode | null
  private readonly left = new Float32Array(PIECE)
  private readonly right = new Float32Array(PIECE)
  private count = 0
  private nextAt = 0

  constructor(private readonly sampleRate: number) {
    this.context = typeof AudioContext === 'undefined' ? null : new AudioContext({ sampleRate })
    this.gain = this.context?.createGain() ?? null
    if (this.context) this.gain?.connect(this.context.destination)
  }

  push = (left: number, right: number) => {
    this.left[this.count] = left
    this.right[this.count] = right
    if (++this.count === PIECE) this.play()
  }

  /** In decibels, as RetroArch counts: 0 is the game's own loudness, -80 silence. */
  volumeSet(decibels: number) {
    if (this.gain) this.gain.gain.value = decibels <= -80 ? 0 : 10 ** (decibels / 20)
  }

  pause = () => void this.context?.suspend()
  resume = () => void this.context?.resume()
  close = () => void this.context?.close()

  private play() {
    this.count = 0
    const { context, gain } = this
    if (!context || !gain || context.state !== 'running') return
    const buffer = context.createBuffer(2, PIECE, this.sampleRate)
    buffer.copyToChannel(this.left, 0)
    buffer.copyToChannel(this.right, 1)
    const source = context.createBufferSource()
    source.buffer = buffer
    source.connect(gain)
    // After a pause there is nothing in store, and before that much has piled up a piece is left out.
    if (this.nextAt < context.currentTime) this.nextAt = context.currentTime + STORE_SECONDS
    if (this.nextAt > context.currentTime + 4 * STORE_SECONDS) return
    source.start(this.nextAt)
    this.nextAt += PIECE / this.sampleRate
  }
}
