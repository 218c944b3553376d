import { useEffect, useEffectEvent } from 'react'
import { useGamepad } from './GamepadProvider'
import type { InputHandler } from './InputBus'

/**
 * Gives the component a scope of its own on the input bus while it is on screen: it is asked before everything that was
 * there earlier. The handler of the latest render is the one called, so the dependencies only document what it reads.
 */
export function useInputScope(handler: InputHandler, _dependencies?: readonly unknown[]): void {
  const { bus } = useGamepad()
  const inputHandle = useEffectEvent(handler)
  useEffect(() => {
    const scopePop = bus.pushScope()
    const unsubscribe = bus.subscribe((...input) => inputHandle(...input))
    return () => {
      unsubscribe()
      scopePop()
    }
  }, [bus])
}
