import { EventEmitter } from 'node:events'
import { describe, expect, test, vi } from 'vitest'
import type { DesktopWindow, Display } from '../../desktop/Desktop'
import { windowBoundsCentre, windowBoundsLoad, windowBoundsTrack, windowMinimumSizeGet } from './windowBounds'

const display = (width: number, height: number, x = 0, y = 0): Display => ({
  bounds: { x, y, width, height: height + 40 },
  workArea: { x, y, width, height },
  scaleFactor: 1,
})
const saved = (width: unknown, height: unknown, isMaximized: unknown = false) => ({ width, height, isMaximized })

describe('the size saved at the last run', () => {
  test.each([
    { is: 'centred', value: saved(1700, 900), at: [110, 70, 1700, 900] },
    { is: 'raised to the minimum', value: saved(1000, 500), at: [160, 160, 1600, 720] },
    { is: 'cut to the display', value: saved(5000, 5000), at: [0, 0, 1920, 1040] },
    {
      is: 'cut to a display below the minimum',
      value: saved(1700, 900),
      on: [display(1280, 700)],
      at: [0, 0, 1280, 700],
    },
    {
      is: 'cut to the widest and the highest display',
      value: saved(5000, 5000),
      on: [display(1920, 1040, 10, 20), display(1080, 1880)],
      at: [10, 20, 1920, 1880],
    },
    { is: 'not used without a display', value: saved(1700, 900), on: [], at: null },
    { is: 'ignored when it is 0', value: saved(0, 900), at: null },
    { is: 'ignored when it is a text', value: saved('1700', 900), at: null },
    { is: 'ignored when it is no record', value: 'wide', at: null },
    { is: 'ignored when there is none', value: undefined, at: null },
  ])('is $is', ({ value, on = [display(1920, 1040)], at }) => {
    const bounds = windowBoundsLoad({ get: () => value })
    const place = bounds && windowBoundsCentre(bounds, windowMinimumSizeGet(on, false), on)
    expect(place && [place.x, place.y, place.width, place.height]).toEqual(at)
  })
})

test('the minimum size never exceeds the screen', () => {
  expect(windowMinimumSizeGet([display(1920, 1040)], false)).toEqual({ width: 1600, height: 720 })
  expect(windowMinimumSizeGet([display(1366, 700)], false)).toEqual({ width: 1366, height: 700 })
})

test('a window whose size cannot be stored closes all the same', () => {
  const window = Object.assign(new EventEmitter(), { boundsGet: () => ({ width: 1700, height: 900 }) })
  const set = vi.fn(() => {
    throw new Error('ENOSPC: no space left on device')
  })
  const displays = [display(1920, 1040)]
  const minimum = windowMinimumSizeGet(displays, false)
  windowBoundsTrack(window as unknown as DesktopWindow, { set }, minimum, { displaysGet: () => displays })
  const onCloseRequested = vi.fn()
  window.on('closeRequested', onCloseRequested).emit('closeRequested')
  expect(set).toHaveBeenCalledOnce()
  expect(onCloseRequested).toHaveBeenCalledOnce()
})
