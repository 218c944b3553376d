// Where the player was on a screen that he left for another one, and finds again when he comes back: scroll position,
// focus, and what he had chosen. A screen that he opens anew begins at its top.
import { type Dispatch, type SetStateAction, useCallback, useEffect, useMemo, useState } from 'react'
import { useLocation } from 'react-router'
import { focusHolder } from '../../input/focusSteering'
import { accountStoreRegister } from '../account/accountStores'

interface FocusPlace {
  /** `data-cell` of the cover in whose cell the control stands. */
  cell: string | undefined
  name: string
}

/** By the location of the screen, and then by names that the screen gives. */
const screenValues = new Map<string, Map<string, unknown>>()
const focusPlaces = new Map<string, FocusPlace>()

accountStoreRegister(() => {
  screenValues.clear()
  focusPlaces.clear()
})

/** How long the control that had the focus may take to appear again: its list loads first. */
const FOCUS_WAIT_MS = 5000

/** For the in-app history: the player goes from one location on to another. */
export function screenLeave(from: string, to: string): void {
  const holder = focusHolder()
  // After a press with the mouse there is no visible focus to restore.
  if (holder?.matches(':focus-visible') && holder.closest('main'))
    focusPlaces.set(from, { cell: cellOf(holder)?.dataset.cell, name: nameOf(holder) })
  else focusPlaces.delete(from)
  if (to === from) return
  screenValues.delete(to)
  focusPlaces.delete(to)
}

export interface ScreenMemory {
  get<Value>(name: string): Value | undefined
  set(name: string, value: unknown): void
}

/** What the screen keeps for the player's return. Reading and writing it draws nothing anew. */
export function useScreenMemory(): ScreenMemory {
  const href = useHref()
  return useMemo(
    () => ({
      get: <Value>(name: string) => screenValues.get(href)?.get(name) as Value | undefined,
      set: (name, value) => {
        const values = screenValues.get(href) ?? new Map<string, unknown>()
        screenValues.set(href, values.set(name, value))
      },
    }),
    [href],
  )
}

/** As `useState`, but a player who comes back to the screen finds the value that he left. */
export function useScreenState<Value>(name: string, initial: Value): [Value, Dispatch<SetStateAction<Value>>] {
  const memory = useScreenMemory()
  const [value, setValue] = useState(() => memory.get<Value>(name) ?? initial)
  useEffect(() => memory.set(name, value), [memory, name, value])
  return [value, setValue]
}

/** Where a list of the screen was scrolled to, and how the list tells where it is now. */
export function useScrollPlace(list = ''): [scrollTop: number, scrollTopSave: (scrollTop: number) => void] {
  const memory = useScreenMemory()
  const name = `scrollTop ${list}`
  const [scrollTop] = useState(() => memory.get<number>(name) ?? 0)
  const scrollTopSave = useCallback((top: number) => memory.set(name, top), [memory, name])
  return [scrollTop, scrollTopSave]
}

/** Gives the focus back to what had it when the player left a screen with gamepad or keys. */
export function useFocusReturn(): void {
  const href = useHref()
  useEffect(() => {
    const place = focusPlaces.get(href)
    if (!place) return
    const end = () => {
      observer.disconnect()
      clearTimeout(timer)
    }
    const focusTry = () => {
      // The player has gone on meanwhile.
      if (focusHolder()) return end()
      const control = controlFind(place)
      if (!control) return
      end()
      control.focus({ focusVisible: true, preventScroll: true } as FocusOptions)
      control.scrollIntoView({ block: 'nearest' })
    }
    const observer = new MutationObserver(focusTry)
    const timer = setTimeout(end, FOCUS_WAIT_MS)
    observer.observe(document.body, { subtree: true, childList: true })
    focusTry()
    return end
  }, [href])
}

function useHref(): string {
  const { pathname, search } = useLocation()
  return `${pathname}${search}`
}

const cellOf = (control: Element) => control.closest<HTMLElement>('[data-cell]')

const nameOf = (control: Element) => control.getAttribute('aria-label') ?? control.textContent ?? ''

const controlFind = ({ cell, name }: FocusPlace) =>
  [...document.querySelectorAll<HTMLElement>('main :is(button, a[href], [tabindex="0"])')].find(
    (control) => nameOf(control) === name && cellOf(control)?.dataset.cell === cell,
  )
