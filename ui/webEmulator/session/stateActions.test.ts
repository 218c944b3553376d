/*
 * Checks what loading a state does to the player's other saves. The first test sends a challenge
 * state through the session's actions with a hand-made game, and follows the flag that says whose
 * battery memory is held. The second reads and loads a cloud state through `GameStates`, with IPC
 * and `fetch` replaced.
 */
import { expect, test, vi } from 'vitest'
import { createStore } from 'zustand/vanilla'
import type { Page, UserFile, UserFileState, UserGame } from '../../../common/records'
import { coreStandIn } from '../../testing/coreStandIn'
import { ipcStandIn } from '../../testing/ipcStandIn'
import { GameStates } from './GameStates'
import type { RunningGame } from './RunningGame'
import { stateActionsCreate } from './stateActions'
import type { WebEmulatorSession } from './WebEmulatorSession'

// In the last row `prepareState` rejects, so `loadPreparedState` is never asked and its `true`
// must not count as success.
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
      // Null means that nothing was lost. A text would make the action stop before the core gets
      // the state.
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
    // After a failure `memoryReturn` must have reset the flag, or the player's own game would go
    // on with its memory treated as foreign.
    expect(saves.isMemoryForeign).toBe(isTaken)
  },
)

test('a state from the cloud deletes only the automatic ones that are newer', async () => {
  const core = ipcStandIn({
    apiUserFileStates: { autoSavesDeleteAfterTimestamp: () => undefined },
    apiBase: { eventCreate: () => Promise.reject(new Error('The service is away.')) },
  })
  const corvane = { ...coreStandIn().emulator, loadState: async () => true } as unknown as RunningGame['corvane']
  const userFile = { id: 'f', path: '/games/a.nes', systemCode: 'NES' } as UserFile
  const no = () => false
  const states = new GameStates(corvane, userFile, { id: 'g' } as UserGame, no, no)
  // The time has no zone and is read as UTC.
  const entry = { id: 's', source: 'cloud', urlState: 'https://states/s', createdAt: '2026-03-01 12:00:00' } as const
  // The list has been open for so long that the signed address has run out.
  const page = { data: [{ id: 's', urlState: 'https://states/new' }], total: 1 } as Page<UserFileState>
  core.answersAdd({ apiUserFileStates: { userFileStatesGet: () => page } })
  vi.stubGlobal('fetch', async (address: string) =>
    address.endsWith('new') ? new Response('state') : new Response(null, { status: 403 }),
  )
  const state = await states.read(entry)
  expect(await state.text()).toBe('state')
  await states.load(entry, state)
  const file = { fileId: 'f', fileName: 'a.nes', systemCode: 'NES' }
  // Month 2 is March, as `Date.UTC` counts months from 0. The limit is the state's own creation
  // time, not the time of loading.
  expect(core.callsOf('apiUserFileStates', 'autoSavesDeleteAfterTimestamp')).toEqual([[file, Date.UTC(2026, 2, 1, 12)]])
})
