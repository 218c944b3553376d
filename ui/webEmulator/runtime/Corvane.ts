// The in-app emulator's interface for the rest of the program.
import type { FileContent, LaunchFile } from './LaunchFile'
import { type CorvaneOptions, launchOptionsResolve } from './launchOptions'
import { type EmulatorStatus, RuntimeEmulator } from './RuntimeEmulator'

type Press = string | { button: string; player?: number; time?: number }

export class Corvane {
  private emulator: RuntimeEmulator | null = null

  private constructor(private readonly options: CorvaneOptions) {}

  /** Resolves when the game runs. */
  static async launch(options: CorvaneOptions): Promise<Corvane> {
    const corvane = await Corvane.prepare(options)
    await corvane.start()
    return corvane
  }

  /** Loads everything. `start` then runs the game. */
  static async prepare(options: CorvaneOptions): Promise<Corvane> {
    const corvane = new Corvane(options)
    try {
      await corvane.progressTell('options:resolve:start', 5, 'Resolving launch options...')
      const resolved = await launchOptionsResolve(options)
      await corvane.progressTell('options:resolve:done', 20, 'Launch options resolved')
      await corvane.progressTell('emulator:setup:start', 30, 'Setting up emulator runtime...')
      corvane.emulator = new RuntimeEmulator(resolved)
      await corvane.emulator.setup()
      return corvane
    } catch (error) {
      corvane.exit()
      throw error
    }
  }

  async start() {
    await this.progressTell('emulator:launch:start', 95, 'Starting emulator...')
    await this.getEmulator().launch()
    await this.progressTell('emulator:launch:done', 100, 'Emulator started')
  }

  exit({ removeCanvas = false } = {}) {
    this.emulator?.exit()
    if (removeCanvas) this.options.element.remove()
  }

  getEmulator(): RuntimeEmulator {
    if (!this.emulator) throw new Error('emulator is not ready')
    return this.emulator
  }
  getCanvas = () => this.options.element
  getEmscripten = () => this.getEmulator().getEmscripten()
  getEmscriptenModule = () => this.getEmscripten().Module
  getEmscriptenFS = () => this.getEmscriptenModule().FS
  getStatus = (): EmulatorStatus => this.emulator?.gameStatus ?? 'initial'

  loadState = (state: FileContent | LaunchFile) => this.getEmulator().loadState(state)
  prepareState = (state: FileContent | LaunchFile) => this.getEmulator().prepareState(state)
  loadPreparedState = () => this.getEmulator().loadPreparedState()
  saveState = () => this.getEmulator().saveState()
  saveStateWhilePaused = () => this.getEmulator().saveStateWhilePaused()
  saveSRAM = () => this.getEmulator().saveSRAM()
  screenshot = () => this.getEmulator().screenshot()
  pause = () => this.getEmulator().pause()
  resume = () => this.getEmulator().resume()
  restart = () => this.getEmulator().restart()
  setVolume = (decibels: number) => this.getEmulator().setVolume(decibels)
  resize = (size: { width: number; height: number }) => this.getEmulator().resize(size)
  sendCommand = (word: string) => this.getEmulator().sendCommand(word)
  startReplayRecording = () => this.getEmulator().replays.recordingStart()
  haltReplayRecording = () => this.getEmulator().replays.recordingHalt()
  readReplayRecording = () => this.getEmulator().replays.recordingRead()
  writeReplayRecording = (replay: FileContent) => this.getEmulator().replays.write(replay)
  playReplay = () => this.getEmulator().replays.play()
  press(input: Press) {
    const { button, player, time } = typeof input === 'string' ? { button: input } : input
    return this.getEmulator().press(button, player, time)
  }
  pressDown(input: Press) {
    const { button, player } = typeof input === 'string' ? { button: input } : input
    this.getEmulator().pressDown(button, player)
  }
  pressUp(input: Press) {
    const { button, player } = typeof input === 'string' ? { button: input } : input
    this.getEmulator().pressUp(button, player)
  }

  private async progressTell(stage: string, progress: number, message: string) {
    try {
      await this.options.onProgress?.({ phase: 'corvane', stage, progress, message })
    } catch (error) {
      console.warn('[Corvane] The progress could not be shown:', error)
    }
  }
}
