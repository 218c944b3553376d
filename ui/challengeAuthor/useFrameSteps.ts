import { useRef, useState } from 'react'
import { delay } from '../webEmulator/runtime/delay'
import type { WebEmulatorSession } from '../webEmulator/session/WebEmulatorSession'

export type FrameCommand = 'FRAMEADVANCE' | 'REWIND'

const STEP_MS = 100

interface FrameSteps {
  /** In frames, from the moment at which the game was paused. */
  offset: number
  /** The latest request. */
  last: { direction: 'forward' | 'back'; size: number } | null
}
const NO_STEPS: FrameSteps = { offset: 0, last: null }

/** Moves a paused game by single frames, forward and back. They are counted anew from each pause and each new `origin`. */
export function useFrameSteps({ emulator, emulatorPaused }: WebEmulatorSession, origin: unknown) {
  const [steps, setSteps] = useState(NO_STEPS)
  const [isStepping, setIsStepping] = useState(false)
  const [counted, setCounted] = useState({ emulatorPaused, origin })
  if (counted.emulatorPaused !== emulatorPaused || counted.origin !== origin) {
    setCounted({ emulatorPaused, origin })
    setSteps(NO_STEPS)
  }
  const isGoing = useRef(false)

  async function step(command: FrameCommand, size: number) {
    if (!emulator || isGoing.current) return
    const [direction, sign] = command === 'REWIND' ? (['back', -1] as const) : (['forward', 1] as const)
    isGoing.current = true
    setIsStepping(true)
    setSteps((steps) => ({ ...steps, last: { direction, size } }))
    // The player can return to the game meanwhile.
    for (let at = 0; at < size && emulator.getStatus() === 'paused'; at++) {
      emulator.sendCommand(command)
      setSteps((steps) => ({ ...steps, offset: steps.offset + sign }))
      await delay(STEP_MS)
    }
    isGoing.current = false
    setIsStepping(false)
  }

  return { ...steps, isStepping, step, stepsForget: () => setSteps(NO_STEPS) }
}
