import { expect, test } from 'vitest'
import { type ControllerPort, effectivePort, portAssign, sanitizePortAssignments } from './controllerPorts'

test.each<{ why: string; stored?: object; pad: number; port: ControllerPort; result: object; ports: number[] }>([
  { why: 'takes it from the pad that has it by default', pad: 1, port: 1, result: { 0: 0, 1: 1 }, ports: [0, 1, 0] },
  { why: 'leaves the other player alone', pad: 2, port: 2, result: { 1: 0, 2: 2 }, ports: [1, 0, 2] },
  {
    why: 'takes it from a pad that is not connected now',
    stored: { 5: 1 },
    pad: 0,
    port: 1,
    result: { 0: 1, 5: 0 },
    ports: [1, 2, 0],
  },
  { why: 'gives up its own', pad: 0, port: 0, result: { 0: 0 }, ports: [0, 2, 0] },
])('a pad that gets port $port $why', ({ stored = {}, pad, port, result, ports }) => {
  const assignments = portAssign(stored as Record<string, number>, pad, port, [0, 1, 2])
  expect(assignments).toEqual(result)
  expect([0, 1, 2].map((index) => effectivePort(assignments, index))).toEqual(ports)
})

test('a stored record is taken over as far as it makes sense', () => {
  expect(sanitizePortAssignments({ 0: 3, '-1': 1, 1: '2', 1.5: 1, '': 1, 4: null, 3: 0 })).toEqual({ 1: 2, 3: 0 })
  expect(sanitizePortAssignments('broken')).toEqual({})
})
