import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { InputBus, type InputHandler } from './InputBus'

let bus: InputBus
let asked: string[]

/** A handler that notes that it was asked and consumes the given action. */
const handler =
  (name: string, consumes?: string): InputHandler =>
  (action) => {
    asked.push(name)
    return action === consumes
  }

beforeEach(() => {
  bus = new InputBus()
  asked = []
})

afterEach(() => {
  vi.restoreAllMocks()
})

test('an action goes from the newest scope to the oldest and then to the global listeners, until it is consumed', () => {
  expect(() => bus.subscribe(handler('early'))).toThrow('No active input scope. Call pushScope() first.')
  bus.monitor((action) => asked.push(`monitor ${action}`))
  bus.subscribeGlobal(handler('global', 'menu'))
  bus.pushScope()
  bus.subscribe(handler('page 1'))
  bus.subscribe(handler('page 2', 'back'))
  const dialogPop = bus.pushScope()
  bus.subscribe(handler('dialog', 'confirm'))

  expect(bus.dispatch('confirm', 'keyboard')).toBe(true)
  expect(bus.dispatch('back', 'keyboard')).toBe(true)
  expect(bus.dispatch('menu', 'gamepad')).toBe(true)
  expect(asked).toEqual([
    ...['monitor confirm', 'dialog'],
    ...['monitor back', 'dialog', 'page 1', 'page 2'],
    ...['monitor menu', 'dialog', 'page 1', 'page 2', 'global'],
  ])

  dialogPop()
  dialogPop()
  asked = []
  expect(bus.dispatch('confirm', 'keyboard')).toBe(false)
  expect(asked).toEqual(['monitor confirm', 'page 1', 'page 2', 'global'])
})

test('taking away a lower scope leaves the newer one asked first', () => {
  const lowerPop = bus.pushScope()
  bus.subscribe(handler('lower'))
  bus.pushScope()
  const unsubscribe = bus.subscribe(handler('upper'))
  lowerPop()
  bus.dispatch('back', 'keyboard')
  expect(asked).toEqual(['upper'])
  unsubscribe()
  bus.dispatch('back', 'keyboard')
  expect(asked).toEqual(['upper'])
})

test('a handler that throws does not keep the action from the others', () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  const broken = () => {
    throw new Error('broken screen')
  }
  bus.monitor(broken)
  bus.pushScope()
  bus.subscribe(handler('page', 'confirm'))
  bus.pushScope()
  bus.subscribe(broken)
  expect(bus.dispatch('confirm', 'gamepad')).toBe(true)
  expect(asked).toEqual(['page'])
  expect(log).toHaveBeenCalledTimes(2)
})

test('what a handler opens or closes while it runs does not change who else is asked for that action', () => {
  bus.pushScope()
  const staleHandler = vi.fn(() => true)
  bus.subscribe(() => {
    unsubscribe()
    bus.pushScope()
    bus.subscribe(handler('new dialog', 'confirm'))
    return false
  })
  const unsubscribe = bus.subscribe(staleHandler)
  expect(bus.dispatch('confirm', 'keyboard')).toBe(false)
  expect(staleHandler).not.toHaveBeenCalled()
  expect(asked).toEqual([])
})
