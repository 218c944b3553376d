import { type MouseEvent, useEffect, useState } from 'react'
import { useGamepad } from '../../../input/GamepadProvider'

// From left to right.
type MenuName = 'displayMode' | 'user'

export interface MenuControl {
  isOpen: boolean
  /** Opened with keyboard or gamepad, so the first entry is marked. */
  isOpenByKeys: boolean
  toggle(event: MouseEvent): void
  close(): void
  /** Opens the menu beside this one. */
  step(by: 1 | -1): void
}

/**
 * Of the bar's menus one is open at a time. The bar's buttons are for the mouse; keyboard and gamepad open the user
 * menu with the "menu" action, unless the screen has a use for it, and go on to the others from there.
 */
export function useTitleBarMenus(isSignedIn: boolean, isComplete: boolean): (name: MenuName) => MenuControl {
  const { bus } = useGamepad()
  const [open, setOpen] = useState<{ name: MenuName; isByKeys: boolean } | null>(null)
  const names: MenuName[] = isComplete ? ['displayMode', 'user'] : ['user']

  useEffect(() => {
    if (!isSignedIn) return
    return bus.subscribeGlobal((action) => {
      if (action !== 'menu') return false
      setOpen({ name: 'user', isByKeys: true })
      return true
    })
  }, [bus, isSignedIn])

  return (name) => ({
    isOpen: open?.name === name,
    isOpenByKeys: open?.isByKeys ?? false,
    // `detail` counts the clicks of a mouse; a click by keyboard or gamepad has 0.
    toggle: ({ detail }) => setOpen(open?.name === name ? null : { name, isByKeys: detail === 0 }),
    close: () => setOpen((latest) => (latest?.name === name ? null : latest)),
    step: (by) => setOpen({ name: names[(names.indexOf(name) + by + names.length) % names.length], isByKeys: true }),
  })
}
