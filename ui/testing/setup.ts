import '../../tests/support/waitForLonger'
import { cleanup, configure } from '@testing-library/react'
import { afterEach, beforeEach } from 'vitest'
import { accountStoresClear } from '../state/account/accountStores'
import { ipcStandIn, ipcStandInCheck } from './ipcStandIn'

// One second is too short on a busy machine.
configure({ asyncUtilTimeout: 20_000 })

// The simulated page knows no media queries.
window.matchMedia ??= (media) =>
  Object.assign(new EventTarget(), {
    media,
    matches: false,
    onchange: null,
    addListener: () => undefined,
    removeListener: () => undefined,
  }) as MediaQueryList

// jsdom has no layout, so no size ever changes.
window.ResizeObserver ??= class {
  observe() {}
  unobserve() {}
  disconnect() {}
}

// For the same reason nothing ever comes into view.
window.IntersectionObserver ??= class {
  observe() {}
  disconnect() {}
} as unknown as typeof IntersectionObserver

// jsdom has no canvas to draw on, and would log that at each attempt.
HTMLCanvasElement.prototype.getContext = () => null

// jsdom has no animations.
Element.prototype.getAnimations ??= () => []
Element.prototype.animate ??= () => ({ cancel: () => undefined, pause: () => undefined }) as Animation

// jsdom plays nothing: a test that follows a player sends the events itself.
HTMLMediaElement.prototype.play = async () => undefined
HTMLMediaElement.prototype.pause = () => undefined
HTMLMediaElement.prototype.load = () => undefined

document.elementFromPoint ??= () => null
Element.prototype.checkVisibility ??= () => true
Element.prototype.scrollIntoView ??= () => undefined

beforeEach(() => {
  // Empties the stores that the last test has filled, and the copies that they keep in the core.
  ipcStandIn({ apiLocalStorage: { set: () => undefined } })
  accountStoresClear()
  ipcStandIn()
})

afterEach(() => {
  cleanup()
  ipcStandInCheck()
})
