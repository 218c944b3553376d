// Runs in the browser's sound thread. Its text is handed over there, so it can use nothing from outside of the
// function.
interface Processor {
  port: MessagePort
}
declare const AudioWorkletProcessor: new () => Processor
declare const registerProcessor: (name: string, processor: unknown) => void

export function speakerProcessor() {
  /** The largest change of playing speed, which is not heard. `GameLoop` needs half of it where a game follows the screen. */
  const BEND = 0.01
  const FADE = 1 / 256

  registerProcessor(
    'speaker',
    class extends AudioWorkletProcessor {
      private readonly ring = new Float32Array(2 * 65_536)
      private readonly mask = this.ring.length / 2 - 1
      private written = 0
      private read = 0
      private isFilling = true
      private average: number
      private loudness = 0
      private readonly last = [0, 0]
      private readonly wanted: number

      constructor({ processorOptions }: { processorOptions: { wanted: number } }) {
        super()
        this.wanted = processorOptions.wanted
        this.average = this.wanted
        this.port.onmessage = ({ data }: MessageEvent<Float32Array>) => {
          for (let at = 0; at < data.length; at += 2) {
            const place = (this.written++ & this.mask) * 2
            this.ring[place] = data[at]!
            this.ring[place + 1] = data[at + 1]!
          }
          // After a stop of the page, pictures come in a bunch. What is too old is left out.
          if (this.written - this.read > 4 * this.wanted) this.read = this.written - this.wanted
        }
      }

      process(_inputs: unknown, [[left, right]]: [[Float32Array, Float32Array]]) {
        // The screen and the sound keep different clocks. With little in store the sound runs a trace slower, with much
        // a trace faster, so that it neither runs dry nor falls behind.
        this.average += (this.written - this.read - this.average) / 64
        const error = (this.average - this.wanted) / this.wanted
        const step = 1 + Math.max(-1, Math.min(1, error)) * BEND
        for (let at = 0; at < left.length; at++) {
          const inStore = this.written - this.read
          if (inStore < 2) this.isFilling = true
          else if (this.isFilling && inStore >= this.wanted) {
            this.isFilling = false
            this.average = inStore
          }
          if (!this.isFilling) {
            const whole = Math.floor(this.read)
            const [from, to, part] = [(whole & this.mask) * 2, ((whole + 1) & this.mask) * 2, this.read - whole]
            for (const side of [0, 1])
              this.last[side] = this.ring[from + side]! * (1 - part) + this.ring[to + side]! * part
            this.read += step
          }
          // Where the sound breaks off it fades, or the break would click.
          this.loudness = Math.max(0, Math.min(1, this.loudness + (this.isFilling ? -FADE : FADE)))
          left[at] = this.last[0]! * this.loudness
          right[at] = this.last[1]! * this.loudness
        }
        return true
      }
    },
  )
}
