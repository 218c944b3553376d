// The UI draws the title bar. This handles its buttons, and sends the window's state back to it.
import type { DesktopWindow } from '../../desktop/Desktop'
import type { RequestChannel } from '../channel/RequestChannel'
import type { WindowSize } from './windowBounds'

export function windowControlsInstall(window: DesktopWindow, channel: RequestChannel, minimumGet: () => WindowSize) {
  // A smaller display may have been plugged in since the window was made.
  const minimumSet = () => {
    const { width, height } = minimumGet()
    window.minimumSizeSet(width, height)
  }
  // The minimum size must not make a full-screen window larger than a small display.
  window.on('fullScreenEntered', () => {
    window.minimumSizeSet(0, 0)
    window.eventSend('full-screen-changed', true)
  })
  window.on('fullScreenLeft', () => {
    minimumSet()
    window.eventSend('full-screen-changed', false)
  })
  window.on('maximized', () => {
    minimumSet()
    window.eventSend('window-maximized', true)
  })
  window.on('unmaximized', () => window.eventSend('window-maximized', false))

  channel.messageHandle('minimize-window', () => window.minimize())
  channel.messageHandle('close-window', () => window.close())
  channel.requestHandle('is-full-screen', () => window.isFullScreen)
  channel.requestHandle('is-window-maximized', () => window.isMaximized)
  channel.requestHandle('toggle-full-screen', () => window.fullScreenSet(!window.isFullScreen))
  channel.requestHandle('maximize-window', () => {
    const isMaximizing = !window.isMaximized
    if (isMaximizing) window.maximize()
    else window.unmaximize()
    return isMaximizing
  })
}
