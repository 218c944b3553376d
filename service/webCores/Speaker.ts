import { SAMPLE_RATE } from './Machine'
import { speakerProcessor } from './speakerProcessor'

const PIECE = 256
const SILENT_DECIBELS = -80
const FADE_SECONDS = 0.01

/** Plays samples as they come, in a thread of its own, so that a late picture is not heard. */
export class Speaker {
  private readonly context = typeof AudioContext === 'undefined' ? null : new AudioContext({ sampleRate: SAMPLE_RATE })
  private readonly gain = this.context?.createGain()
  private node: AudioWorkletNode | null = null
  private piece = new Float32Array(PIECE * 2)
  private at = 0
  private decibels = 0

  constructor(
    latencyMs: number,
    private isMuted: boolean,
  ) {
    this.loudnessChange()
    void this.start(latencyMs)
  }

  push(left: number, right: number) {
    this.piece[this.at++] = left
    this.piece[this.at++] = right
    if (this.at < this.piece.length) return
    this.node?.port.postMessage(this.piece, [this.piece.buffer])
    this.piece = new Float32Array(PIECE * 2)
    this.at = 0
  }

  /** In decibels, as RetroArch counts: 0 is the game's own loudness, -80 silence. */
  volumeSet(decibels: number) {
    this.decibels = decibels
    this.loudnessChange()
  }
  muteToggle() {
    this.isMuted = !this.isMuted
    this.loudnessChange()
  }

  pauseSet(isPaused: boolean) {
    if (this.context?.state === 'closed') return
    void (isPaused ? this.context?.suspend() : this.context?.resume())
  }
  close() {
    this.node = null
    if (this.context?.state !== 'closed') void this.context?.close()
  }

  private loudnessChange() {
    const isSilent = this.isMuted || this.decibels <= SILENT_DECIBELS
    const loudness = isSilent ? 0 : 10 ** (this.decibels / 20)
    this.gain?.gain.setTargetAtTime(loudness, 0, FADE_SECONDS)
  }

  private async start(latencyMs: number) {
    const { context, gain } = this
    if (!context || !gain) return
    const script = new Blob([`(${speakerProcessor})()`], { type: 'text/javascript' })
    const address = URL.createObjectURL(script)
    try {
      await context.audioWorklet.addModule(address)
      if (context.state === 'closed') return
      this.node = new AudioWorkletNode(context, 'speaker', {
        outputChannelCount: [2],
        processorOptions: { wanted: Math.round((latencyMs / 1000) * SAMPLE_RATE) },
      })
      this.node.connect(gain).connect(context.destination)
    } catch (error) {
      // The player left while it started; anything else is worth a line, and the game goes on without sound.
      if ((context.state as string) !== 'closed') console.warn('The sound could not be started:', error)
    } finally {
      URL.revokeObjectURL(address)
    }
  }
}
