import { beforeEach, expect, test, vi } from 'vitest'
import { type IpcStandIn, ipcStandIn } from '../../testing/ipcStandIn'
import { useUserFileStatesStore } from './UserFileStatesStore'

let core: IpcStandIn
beforeEach(() => {
  core = ipcStandIn({
    apiLocalStorage: {
      get: () => ({
        NES: { enabled: false, intervalSeconds: 45 },
        PS1: { intervalSeconds: 'often' },
        ATARI9000: { enabled: true },
      }),
      set: () => undefined,
    },
  })
})

test('what the player has set is read with care, laid over what suits the system, and stored once for quick changes', async () => {
  vi.useFakeTimers()
  const { initAutoSaveOverrides, getConfigForSystem, setAutoSaveSystemOverride, clearAutoSaveSystemOverride } =
    useUserFileStatesStore.getState()
  await Promise.all([initAutoSaveOverrides(), initAutoSaveOverrides()])
  expect(core.callsOf('apiLocalStorage', 'get')).toHaveLength(1)
  expect(useUserFileStatesStore.getState().autoSaveOverridesBySystem).toEqual({
    NES: { enabled: false, intervalSeconds: 30 },
  })
  expect(getConfigForSystem('NES')).toEqual({ enabled: false, intervalSeconds: 30, maxStates: 30 })
  setAutoSaveSystemOverride('PS1', { enabled: true })
  expect(getConfigForSystem('PS1')).toEqual({ enabled: true, intervalSeconds: 120, maxStates: 10 })
  clearAutoSaveSystemOverride('PS1')
  clearAutoSaveSystemOverride('NES')
  await vi.runAllTimersAsync()
  expect(core.callsOf('apiLocalStorage', 'set')).toEqual([['SYSTEMS_AUTO_SAVE', null]])
  vi.useRealTimers()
})
