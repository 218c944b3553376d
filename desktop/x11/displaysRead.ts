import type { XRandr } from 'x11'
import type { Display, Rectangle } from '../Desktop'
import { request, type X11Display } from './X11Display'

/** Every display with a picture, the primary one first. */
export async function displaysRead(x11: X11Display): Promise<Display[]> {
  const { scaleFactor } = x11
  const [monitors, workArea] = await Promise.all([monitorsRead(x11), x11.numbersGet(x11.root, '_NET_WORKAREA')])
  const [x, y, width, height] = workArea
  // `_NET_WORKAREA` is one rectangle for all displays together; each display's work area is its part of it.
  const whole = workArea.length >= 4 ? { x, y, width, height } : null
  return monitors.map((bounds) => ({
    bounds: scaled(bounds, 1 / scaleFactor),
    workArea: scaled((whole && overlap(bounds, whole)) ?? bounds, 1 / scaleFactor),
    scaleFactor,
  }))
}

export function scaled({ x, y, width, height }: Rectangle, factor: number): Rectangle {
  const [left, top, wide, high] = [x, y, width, height].map((length) => Math.round(length * factor))
  return { x: left, y: top, width: wide, height: high }
}

async function monitorsRead({ display, client, root }: X11Display): Promise<Rectangle[]> {
  const { pixel_width: width, pixel_height: height } = display.screen[0]
  const whole = { x: 0, y: 0, width, height }
  try {
    const randr = await request<XRandr>((callback) => client.require('randr', callback))
    await request<unknown>((callback) => randr.QueryVersion(1, 3, (error) => callback(error, null)))
    // `GetScreenResources` without "Current" probes the connectors again, which freezes the screen for a moment.
    const [resources, primary] = await Promise.all([
      request<{ crtcs: number[]; config_timestamp: number }>((callback) =>
        randr.GetScreenResourcesCurrent(root, callback),
      ),
      request<number>((callback) => randr.GetOutputPrimary(root, callback)),
    ])
    const monitors = await Promise.all(
      resources.crtcs.map((crtc) =>
        request<Rectangle & { output: number[] }>((callback) =>
          randr.GetCrtcInfo(crtc, resources.config_timestamp, callback),
        ),
      ),
    )
    const lit = monitors.filter((monitor) => monitor.width > 0 && monitor.height > 0)
    lit.sort((one, other) => Number(other.output.includes(primary)) - Number(one.output.includes(primary)))
    return lit.length ? lit : [whole]
  } catch {
    return [whole] // an X server without RandR has one display
  }
}

function overlap(one: Rectangle, other: Rectangle): Rectangle | null {
  const x = Math.max(one.x, other.x)
  const y = Math.max(one.y, other.y)
  const width = Math.min(one.x + one.width, other.x + other.width) - x
  const height = Math.min(one.y + one.height, other.y + other.height) - y
  return width > 0 && height > 0 ? { x, y, width, height } : null
}
