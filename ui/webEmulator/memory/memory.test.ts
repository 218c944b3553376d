import { act, renderHook } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import { coreStandIn, RAM_START } from '../../testing/coreStandIn'
import type { Corvane } from '../runtime/Corvane'
import { coreMemoryReadU32 } from './coreMemory'
import { coreMemoryProbe } from './coreMemoryProbe'
import { coreMemoryHexDump } from './hexDump'
import { ramReadU16, ramWrite, ramWriteU8, ramWriteU16 } from './memoryAccess'
import { createMemoryRangeReader } from './memoryRangeReader'
import { useMemoryPoll } from './useMemoryPoll'

// Gives the real clock back even when the polling test fails halfway.
afterEach(() => vi.useRealTimers())

test('ranges that overlap or touch are read as one, and what lies outside is not', () => {
  const { emulator, ram } = coreStandIn()
  const ranges = [
    { start: 3, end: 9 },
    { start: 0, end: 0 },
    { start: 1, end: 5 },
    { start: 11, end: 12 },
  ]
  // Sorted and merged, the ranges become 0 to 9 and 11 to 12, which leaves address 10 in neither.
  const reader = createMemoryRangeReader(emulator, ranges)!
  ram.set([0x34, 0x12, 0, 0, 0, 0x80], 0)
  // Address 10 gets a 7 as well, so the null expected for it below comes from the ranges and not
  // from the memory.
  ram.fill(7, 9, 13)
  expect(reader.readU16LE(0)).toBe(0x1234)
  // Bytes 2 to 5 are 0, 0, 0 and 0x80. The top bit is set, so the signed result is negative.
  expect(reader.readU32LE(2)).toBe(-(2 ** 31))
  expect([9, 10, 11, 12, 13].map(reader.readU8)).toEqual([7, null, 7, 7, null])
  // The second byte would be address 10; one missing byte makes the whole number null.
  expect(reader.readU16LE(9)).toBeNull()
  // Sorting the caller's array in place would have put the range from 3 to 9 here.
  expect(ranges[2]).toEqual({ start: 1, end: 5 })
  // The added range ends one byte past the memory, and one unreadable range is enough to get no
  // reader.
  expect(createMemoryRangeReader(emulator, [...ranges, { start: 2040, end: 2048 }])).toBeNull()
})

test('values are written within their limits, and never outside the memory of the game', () => {
  const { emulator, ram } = coreStandIn()
  const bytesAfter = (write: () => boolean) => {
    // Filled with ones, so that a byte the write did not touch can be told from a written 0.
    ram.fill(1)
    return write() && [...ram.subarray(0, 3)]
  }
  expect(bytesAfter(() => ramWriteU8(emulator, 0, 300))).toEqual([255, 1, 1])
  expect(bytesAfter(() => ramWriteU8(emulator, 0, -5))).toEqual([0, 1, 1])
  expect(bytesAfter(() => ramWriteU16(emulator, 0, 70_000))).toEqual([255, 255, 1])
  // The fraction is cut off: 4660 is 0x1234, stored with the low byte first.
  expect(bytesAfter(() => ramWriteU16(emulator, 0, 4660.9))).toEqual([0x34, 0x12, 1])
  expect(ramReadU16(emulator, 0)).toBe(0x1234)
  expect(ramReadU16(emulator, 2047)).toBeNull()
  expect(ramWriteU16(emulator, 2047, 0)).toBe(false)
  expect(ramWrite(emulator, 0, [])).toBe(false)
  // The refused write at 2047 did not store its first byte either.
  expect(ram[2047]).toBe(1)
})

test('a dump shows bytes as numbers and as text, the last line as wide as the others', () => {
  const { emulator, ram } = coreStandIn()
  ram.set(
    [...'Score: ~'].map((sign) => sign.charCodeAt(0)),
    2030,
  )
  // 2028 is 0x7EC. The text starts two bytes later, and the 20 bytes fill one line and four cells
  // of the next.
  expect(coreMemoryHexDump(emulator, 2028, 20)).toEqual([
    '07EC: 00 00 53 63 6F 72 65 3A 20 7E 00 00 00 00 00 00  ..Score: ~......',
    '07FC: 00 00 00 00                                      ....            ',
  ])
  // Nine bytes from 2040 end past the memory; the dump is refused as a whole, not shortened.
  expect(coreMemoryHexDump(emulator, 2040, 9)).toEqual(['[unable to read memory]'])
})

test.each([
  {
    core: 'shows its memory',
    changes: { _retro_run: () => 0, asm: { retro_run: () => 0, malloc: () => 0 }, _note: 'no function' },
    probe: {
      exportedFunctions: ['_cmd_get_memory_ptr', '_cmd_get_memory_size', '_retro_run', 'asm.malloc'],
      hasDirectAccess: true,
      systemRamPtr: RAM_START,
      systemRamSize: 2048,
      hasCmdBridge: false,
      cmdBridgeTest: null,
    },
  },
  {
    core: 'only answers commands, and fails',
    changes: {
      _cmd_get_memory_ptr: undefined,
      // The bridge counts as present because both functions exist; the failure shows only when the
      // test command is sent.
      EmscriptenSendCommand() {
        throw new Error('no game')
      },
      EmscriptenReceiveCommandReply: () => '',
    },
    probe: { hasDirectAccess: false, hasCmdBridge: true, cmdBridgeTest: 'ERROR: no game', error: null },
  },
])('a core that $core is told as such', ({ changes, probe }) => {
  expect(coreMemoryProbe(coreStandIn(changes as never).emulator)).toMatchObject(probe)
})

test('without a running game there is nothing to read, and no failure', () => {
  const ended = {
    getEmscriptenModule() {
      throw new Error('emulator is not ready')
    },
  } as unknown as Corvane
  expect(coreMemoryProbe(ended)).toMatchObject({ hasModule: false, error: 'Module not available' })
  expect(coreMemoryReadU32(ended, 0)).toBeNull()
  expect(createMemoryRangeReader(ended, [{ start: 0, end: 1 }])).toBeNull()
})

test('a tracker reads at its pace while it polls, also after a read that failed, and at once when told to', () => {
  vi.useFakeTimers()
  const { emulator } = coreStandIn()
  // Returns its own call count, so the state tells how many reads there were, and a failed one
  // counts too.
  const decoder = vi.fn(() => decoder.mock.calls.length)
  const { result, rerender, unmount } = renderHook(
    (game: { emulator: Corvane | null }) => useMemoryPoll({ ...game, decoder, pollMs: 250 }),
    { initialProps: { emulator: null as Corvane | null } },
  )
  const timePass = (ms: number) => act(() => vi.advanceTimersByTime(ms))
  timePass(1000)
  act(() => result.current.readNow())
  act(() => result.current.setPolling(true))
  timePass(1000)
  // Polling is switched on, but without an emulator neither the frames nor `readNow` reach the
  // decoder.
  expect([decoder.mock.calls.length, result.current.state]).toEqual([0, null])
  rerender({ emulator })
  timePass(1000)
  // Frames come every 16 ms, so a pace of 250 ms means a read every 256 ms: four in this second,
  // the first in the first frame.
  expect(result.current.state).toBe(4)
  decoder.mockImplementationOnce(() => {
    throw new Error('unreadable')
  })
  expect(() => timePass(256)).toThrow('unreadable')
  timePass(512)
  act(() => result.current.setPolling(false))
  timePass(1000)
  // The fifth call threw, and the sixth and seventh followed in the next 512 ms.
  expect(result.current.state).toBe(7)
  act(() => result.current.readNow())
  expect(result.current.state).toBe(8)
  unmount()
  timePass(1000)
  expect(decoder).toHaveBeenCalledTimes(8)
})
