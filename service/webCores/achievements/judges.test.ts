/*
 * Feeds definitions in their text form to the real judges and compares what they report frame by
 * frame. Most cases are rows of one table that go through `ChallengeJudge`, with a byte array
 * standing for the console's memory. The leaderboard has no such judge around it, so its test
 * updates the memory itself.
 */
import { describe, expect, test } from 'vitest'
import { ChallengeJudge } from './ChallengeJudge'
import { REFUSAL } from './ConditionSet'
import { GameMemory } from './GameMemory'
import { Leaderboard } from './Leaderboard'

/**
 * Written out instead of taken from `TRIGGER_STATE`, so that a changed number there fails the
 * tests.
 */
const WAITING = 1
const ACTIVE = 2
const PAUSED = 3
const RESET = 4
const TRIGGERED = 5
const PRIMED = 6

/** Memory of 64 bytes at 0; in each frame its first bytes are set anew. */
function judgeCreate() {
  const bytes = new Uint8Array(64)
  const judge = new ChallengeJudge(() => [{ start: 0, bytes }])
  const frame = (first: number[]) => {
    // Only as many bytes as the row has are replaced, and the rest keep their values. In the
    // pointer row with a pause, `[4, 0]` leaves the 7 at byte 12, where pointer 4 plus offset 8
    // leads.
    bytes.set(first)
    judge.frameJudge()
  }
  // Without this the judge has no memory, and `add` would refuse each definition.
  judge.start()
  return { bytes, judge, frame }
}

describe('a trigger', () => {
  // The first row of bytes is there when the trigger is registered, and in the frame after it. Each further one is a
  // frame.
  test.each<[name: string, definition: string, frames: number[][], states: number[]]>([
    ['has to be false first', '0xH00=5', [[5], [5], [4], [5]], [WAITING, ACTIVE, TRIGGERED]],
    ['stays reached', '0xH00=5', [[0], [5], [0]], [TRIGGERED, TRIGGERED]],
    ['sees the frame before', 'd0xH00=1_0xH00=2', [[1], [1], [2]], [ACTIVE, TRIGGERED]],
    ['counts no change at its start', '0xH00!=d0xH00.2.', [[7], [7], [8], [9]], [ACTIVE, ACTIVE, TRIGGERED]],
    [
      'sees the last other value',
      'p0xH00=1_0xH00=2_0xH01=1',
      [
        [1, 0],
        [2, 0],
        [2, 0],
        [2, 1],
      ],
      [ACTIVE, ACTIVE, TRIGGERED],
    ],
    ['reads several bytes', '0xX00=67305985', [[0], [1, 2, 3, 4]], [TRIGGERED]],
    ['reads the high byte first', '0xI00=258', [[0], [1, 2]], [TRIGGERED]],
    ['reads halves and bits', '0xU00=10_0xL00=5_0xQ01=1', [[0], [0xa5, 0], [0xa5, 16]], [ACTIVE, TRIGGERED]],
    ['reads decimal digits and inverted bits', 'b0xH00=42_~0xH01=1', [[0], [0x42, 0xfe]], [TRIGGERED]],
    ['adds and takes away', 'A:0xH00*2_B:0xH01_0xH02=9', [[0], [2, 3, 7], [2, 3, 8]], [ACTIVE, TRIGGERED]],
    [
      'follows pointers',
      'I:0xH00_0xH08=3_I:0xH00_d0xH08=2',
      [[0], [4, 0, 0, 0, 0, 0, 0, 0, 9, 0, 0, 0, 2], [4, 0, 0, 0, 0, 0, 0, 0, 9, 0, 0, 0, 3]],
      [ACTIVE, TRIGGERED],
    ],
    ['takes one of its alternatives', '0xH00=1S0xH01=1S0xH01=2', [[0], [1, 0], [1, 2]], [ACTIVE, TRIGGERED]],
    [
      'joins conditions',
      'N:0xH00=1_O:0xH01=1_0xH02=1',
      [[0], [1, 0, 0], [0, 1, 0], [1, 1, 0]],
      [ACTIVE, ACTIVE, TRIGGERED],
    ],
    ['counts hits of several', 'C:0xH00=1_0xH01=1.3.', [[0], [1, 0], [1, 0], [0, 1]], [ACTIVE, ACTIVE, TRIGGERED]],
    [
      'forgets its hits',
      '0xH00=1.2._R:0xH01=1',
      [[0], [1, 0], [1, 1], [1, 0], [1, 0]],
      [ACTIVE, RESET, ACTIVE, TRIGGERED],
    ],
    [
      'forgets the hits of one',
      'Z:0xH01=1_0xH00=1.2._0xH02=0',
      [[0], [1, 0], [0, 1], [1, 0], [1, 0]],
      [ACTIVE, ACTIVE, ACTIVE, TRIGGERED],
    ],
    ['keeps its hits in a pause', '0xH00=1.2._P:0xH01=1', [[0], [1, 0], [1, 1], [1, 0]], [ACTIVE, PAUSED, TRIGGERED]],
    [
      'sees no change in what a pointer led to before a pause',
      'I:0xH00_0xH08!=d0xH08.2._P:0xH01=1',
      [[4], [4, 1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 7], [4, 0], [4, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 8]],
      [PAUSED, ACTIVE, ACTIVE],
    ],
    ['reads hit counts in brackets', '0xH00=1(2)_R:0xH01=1(1)', [[0], [1], [1]], [ACTIVE, TRIGGERED]],
    ['ignores a joining condition at the end of its group', '0xH00=1_N:0xH01=1', [[0], [1]], [TRIGGERED]],
    [
      'compares with a remembered value, also in a pause',
      'A:0xH00_K:0xH01*2_0xH02={recall}_P:{recall}=5',
      [
        [0, 0, 1],
        [1, 2, 5],
        [1, 3, 6],
        [1, 3, 7],
      ],
      [PAUSED, ACTIVE, TRIGGERED],
    ],
    ['is primed', '0xH00=1_T:0xH01=1', [[0], [1, 0], [1, 1]], [PRIMED, TRIGGERED]],
  ])('%s', (_, definition, [first, ...frames], states) => {
    const { bytes, judge, frame } = judgeCreate()
    // This has to come before `add`, which reads the shared values for the first time. Otherwise,
    // in the row that starts with 7, the step from 0 to 7 would count as a hit, and the trigger
    // would be reached at 8 instead of 9.
    bytes.set(first!)
    expect(judge.add(1, definition)).toBe(0)
    // Judges the first row a second time, unrecorded, so there is one state fewer than rows. If
    // the condition is false here, the trigger leaves its waiting state and can be reached in the
    // next frame; with `0xH00=5` and a first byte of 5 it goes on waiting until the 4.
    judge.frameJudge()
    const seen = frames.map((first) => {
      frame(first)
      return judge.stateGet(1)
    })
    expect(seen).toEqual(states)
  })

  test('is refused with a code when not all of it is known', () => {
    const { judge } = judgeCreate()
    // The memory ends at 63. `0xH40` is address 64, just behind it, while `0xX3e` starts inside at
    // 62 but needs four bytes, up to 65.
    const codes = ['fF00=f1.5', 'rubbish', '', 'A:0xH00', '0xH40=1', '0xX3e=1'].map((definition) =>
      judge.add(1, definition),
    )
    const { UNSUPPORTED, UNREADABLE, NO_SUCH_MEMORY } = REFUSAL
    expect(codes).toEqual([...[UNSUPPORTED, UNREADABLE, UNREADABLE, UNREADABLE], ...[NO_SUCH_MEMORY, NO_SUCH_MEMORY]])
    // A refused definition is never stored under its number, so the state is that of an unknown
    // trigger.
    expect(judge.stateGet(1)).toBe(0)
  })

  test('tells how far it is', () => {
    const { judge, frame } = judgeCreate()
    judge.add(1, 'M:0xH00>=25')
    judge.add(2, 'M:0xH00!=d0xH00.4.')
    // The first trigger has no hit target, so it reports the value read, 7, with the compared
    // number 25 as its goal. The second has one and reports hits: 0 to 3 and 3 to 7 are two
    // changes out of 4.
    frame([3])
    frame([7])
    expect([judge.measuredGet(1), judge.goalGet(1), judge.measuredGet(2), judge.goalGet(2)]).toEqual([7, 25, 2, 4])
  })
})

test('a leaderboard measures from its start to its end, and not when it is cancelled', () => {
  const bytes = new Uint8Array(4)
  const memory = new GameMemory(() => [{ start: 0, bytes }])
  const board = new Leaderboard('STA:0xH00=1::CAN:0xH00=9::SUB:0xH00=2::VAL:M:1=1', memory)
  const run = (...values: number[]) =>
    values.map((value) => {
      bytes[0] = value
      // Must run once before each `frameJudge`, or the conditions would still see the previous
      // byte.
      memory.update()
      return board.frameJudge()
    })
  // The first 0 makes the board ready and the 1 starts it, which clears the value's hits. The
  // frames with 0, 0 and 2 then count one each, which gives the 3 below.
  expect(run(0, 1, 0, 0, 2)).toEqual([null, 'started', null, null, 'submitted'])
  expect(board.value).toBe(3)
  // The board waits again after a submission, so a 0 is needed before the 1 can start another
  // attempt.
  expect(run(0, 1, 9)).toEqual([null, 'started', 'cancelled'])
})
