import { expect, test, vi } from 'vitest'
import { coreStandIn } from '../../testing/coreStandIn'
import type { CoreModule } from './CoreModule'
import {
  challengeAdd,
  challengeRuntimeInit,
  challengeRuntimeProbe,
  challengeStateGet,
  frameCountGet,
} from './challengeRuntimeBridge'

const core = (changes: Partial<CoreModule> = {}) =>
  coreStandIn({
    _cmd_challenge_init: () => 1,
    _cmd_challenge_add: () => 0,
    _cmd_challenge_reset: () => 0,
    _cmd_challenge_state: () => 5,
    _cmd_challenge_measured: () => 0,
    _cmd_challenge_measured_target: () => 0,
    _cmd_challenge_destroy: () => 0,
    _cmd_get_frame_count: () => 0,
    stringToNewUTF8: () => 64,
    _free: () => undefined,
    ...changes,
  }).emulator

test.each([
  ['a whole core', core(), true],
  ['a core that lacks one command', core({ _cmd_challenge_measured_target: undefined }), false],
  ['a core that cannot free memory', core({ _free: undefined }), false],
  ['no core', null, false],
])('%s: judges challenges %s', (_, emulator, available) => {
  expect(challengeRuntimeProbe(emulator)).toEqual({ available })
})

test('a trigger goes to the core as text, whose memory is freed in any case', () => {
  vi.spyOn(console, 'error').mockImplementation(() => undefined)
  const free = vi.fn()
  const crash = () => {
    throw new Error('out of bounds')
  }
  expect(challengeAdd(core({ _free: free }), 1, 'x')).toEqual({ ok: true, code: 0 })
  expect(challengeAdd(core({ _free: free, _cmd_challenge_add: () => 3 }), 1, 'x')).toEqual({ ok: false, code: 3 })
  expect(challengeAdd(core({ _free: free, _cmd_challenge_add: crash }), 1, 'x')).toBeNull()
  expect(free.mock.calls).toEqual([[64], [64], [64]])
  expect(challengeAdd(core({ _free: free, stringToNewUTF8: () => 0 }), 1, 'x')).toBeNull()
  expect(challengeAdd(core({ _free: free }), 1.5, 'x')).toBeNull()
  expect(free).toHaveBeenCalledTimes(3)
})

test('answers that make no sense count as none', () => {
  const stateOf = (answer: number, index = 1) => challengeStateGet(core({ _cmd_challenge_state: () => answer }), index)
  expect([stateOf(5), stateOf(7), stateOf(8), stateOf(-1), stateOf(2.5), stateOf(5, -1)]).toEqual([
    5,
    7,
    null,
    null,
    null,
    null,
  ])
  const countOf = (answer: unknown) => frameCountGet(core({ _cmd_get_frame_count: () => answer as number }))
  expect([countOf(1234.5), countOf(-1), countOf('12')]).toEqual([1234.5, null, null])
  expect([challengeRuntimeInit(core(), 7), challengeRuntimeInit(core(), -7)]).toEqual([true, false])
})
