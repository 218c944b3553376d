import { expect, test, vi } from 'vitest'
import { createStore } from 'zustand/vanilla'
import type { RunningGame } from './RunningGame'
import { stateActionsCreate } from './stateActions'
import type { WebEmulatorSession } from './WebEmulatorSession'

test.each([
  ['takes', async () => undefined, true],
  ['refuses', async () => undefined, false],
  ['does not get', () => Promise.reject(new Error('fs timeout')), true],
])(
  'when the core %s the state of a challenge, the right memory is saved from then on',
  async (what, prepare, answer) => {
    vi.spyOn(console, 'error').mockImplementation(() => undefined)
    const saves = {
      isMemoryForeign: false,
      memoryLeave: async () => {
        saves.isMemoryForeign = true
        return null
      },
      memoryReturn: async () => {
        saves.isMemoryForeign = false
      },
    }
    const corvane = {
      prepareState: prepare,
      loadPreparedState: () => answer,
      getEmscriptenModule: () => ({}),
    }
    const game = { corvane, saves, states: null } as unknown as RunningGame
    const actions = stateActionsCreate(
      createStore(() => ({}) as WebEmulatorSession),
      () => game,
    )
    const isTaken = what === 'takes'
    expect(await actions.challengeStateLoad(new Blob(['state']))).toBe(isTaken)
    expect(saves.isMemoryForeign).toBe(isTaken)
  },
)
