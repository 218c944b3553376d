import { expect, test } from 'vitest'
import { type ControllerPortAssignments, padPortsGet, portAssign, sanitizePortAssignments } from './controllerPorts'

interface PortsCase {
  why: string
  /** By index: the id of each pad, and its place in the order of the first presses. */
  pads: [id: string, playerOrder: number][]
  assignments?: ControllerPortAssignments
  before?: Record<string, number>
  /** By index. */
  ports: (number | undefined)[]
}

test.each<PortsCase>([
  {
    why: 'the only pad in use is the first player, whatever else is connected',
    pads: [
      ['Keyboard', -1],
      ['Xbox', 0],
    ],
    ports: [undefined, 1],
  },
  {
    why: 'a chosen port holds, and the other pad takes the free one',
    pads: [
      ['Xbox', 0],
      ['8BitDo', 1],
    ],
    assignments: { '8BitDo': 1 },
    ports: [2, 1],
  },
  {
    why: 'of two pads that are alike each has its own port',
    pads: [
      ['Xbox', 0],
      ['Xbox', 1],
    ],
    assignments: { Xbox: 2, 'Xbox #2': 0 },
    ports: [2, 0],
  },
  {
    why: 'the second player stays the second while the first pad is off',
    pads: [['Xbox', 1]],
    before: { '0:Xbox': 2 },
    ports: [2],
  },
  {
    why: 'who comes back under another index takes the place that is free',
    pads: [
      ['8BitDo', 1],
      ['Pad', 2],
      ['Xbox', 3],
    ],
    before: { '0:8BitDo': 2, '1:Pad': 3 },
    ports: [2, 3, 1],
  },
  {
    why: 'what earlier versions stored still holds',
    pads: [
      ['Xbox', 0],
      ['8BitDo', 1],
    ],
    assignments: { 0: 2, 1: 1 },
    ports: [2, 1],
  },
])('$why', ({ pads, assignments = {}, before = {}, ports }) => {
  const list = pads.map(([id, playerOrder], index) => ({ id, index, playerOrder }))
  const given = padPortsGet(list, assignments, new Map(Object.entries(before)))
  expect(list.map(({ id, index }) => given.get(`${index}:${id}`))).toEqual(ports)
})

test('a chosen port is taken from the pad that had it, and a damaged record is no choice', () => {
  const pads = ['Xbox', '8BitDo'].map((id, index) => ({ id, index, playerOrder: index }))
  expect(portAssign({ Xbox: 1, Pad: 2 }, pads, pads[1]!, 1)).toEqual({ Pad: 2, '8BitDo': 1 })
  expect(portAssign({ Xbox: 0 }, pads, pads[1]!, 0)).toEqual({ Xbox: 0, '8BitDo': 0 })
  expect(sanitizePortAssignments({ Xbox: 3, Pad: '1', '8BitDo': 2 })).toEqual({ '8BitDo': 2 })
  expect(sanitizePortAssignments('broken')).toEqual({})
})
