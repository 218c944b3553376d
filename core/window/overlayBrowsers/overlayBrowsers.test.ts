import { EventEmitter } from 'node:events'
import { beforeEach, expect, test } from 'vitest'
import type { DesktopWindow, PageView, Rectangle } from '../../../desktop/Desktop'
import { RequestChannel } from '../../channel/RequestChannel'
import { overlayBrowsersInstall } from './overlayBrowsersInstall'

const WEB = 'embedded-web-browser'
const IMPORT = 'embedded-ra-import-browser'

class ViewStandIn extends EventEmitter<{ navigated: [] }> implements PageView {
  isDestroyed = false
  bounds: Rectangle | null = null
  url = ''
  html = '<html></html>'
  constructor(readonly partition: string | null) {
    super()
  }
  boundsSet(bounds: Rectangle) {
    this.bounds = bounds
  }
  async urlLoad(url: string) {
    if (url.includes('unreachable')) throw new Error('ERR_NAME_NOT_RESOLVED')
    this.url = url
    this.emit('navigated')
  }
  urlGet = () => this.url
  historyGet = async () => ({ canGoBack: false, canGoForward: false })
  async goBack() {
    throw new Error('There is no page to go back to')
  }
  goForward = async () => {}
  reload = async () => {}
  // The copy's script runs against what it needs of a page.
  async evaluate<Value>(expression: string) {
    const page = { title: 'Title', documentElement: { outerHTML: this.html } }
    return new Function('document', 'location', `return ${expression}`)(page, { href: this.url }) as Value
  }
  destroy() {
    this.isDestroyed = true
  }
}

let views: ViewStandIn[]
let told: string[]
let call: (channel: string, ...values: unknown[]) => Promise<unknown>
const window = { isDestroyed: false, zoomFactorGet: () => 1.25, eventSend: (event: string) => void told.push(event) }

beforeEach(() => {
  views = []
  told = []
  window.isDestroyed = false
  const channel = new RequestChannel()
  overlayBrowsersInstall({
    window: window as unknown as DesktopWindow,
    channel,
    retroAchievementsHost: 'ra.example',
    retroAchievementsUrl: 'https://ra.example',
    desktop: {
      async viewCreate(_window, { partition }) {
        const view = new ViewStandIn(partition)
        views.push(view)
        return view
      },
    },
  })
  call = (name, ...values) => channel.onInvoke(name, values)
})

test('a page opens once, is placed in the pixels of the window, and closes', async () => {
  const rect = { x: 10, y: 20, width: 100.4, height: -5 }
  expect(await call(WEB, 'setBounds', rect)).toEqual({ ok: false })
  expect(await call(WEB, 'close')).toEqual({ ok: true })
  expect(await call(IMPORT, 'navigationState')).toEqual({ canGoBack: false, canGoForward: false, url: '' })
  await expect(call(WEB, 'goBack')).rejects.toThrow('Embedded browser is not open')

  await Promise.all([call(WEB, 'open'), call(WEB, 'loadUrl', ' example.org/a b '), call(WEB, 'setBounds', rect)])
  expect(views).toHaveLength(1)
  expect(views[0]).toMatchObject({ partition: null, url: 'https://example.org/a%20b' })
  expect(views[0].bounds).toEqual({ x: 13, y: 25, width: 126, height: 0 })
  expect(told).toEqual(['embedded-web-browser-nav', 'embedded-web-browser-nav'])
  expect(await call(WEB, 'goBack')).toEqual({ ok: true })

  await call(WEB, 'close')
  expect(views[0].isDestroyed).toBe(true)
  await call(WEB, 'open')
  views[1].destroy()
  await call(WEB, 'open')
  expect(views).toHaveLength(3)
  window.isDestroyed = true
  await expect(call(WEB, 'open')).rejects.toThrow('Browser window is not available')
})

test.each([
  [WEB, '  ', 'URL is empty'],
  [WEB, 'name:80', 'Unsupported URL protocol: name:'],
  [WEB, 'file:///etc/passwd', 'Unsupported URL protocol: file:'],
  [WEB, 'https://unreachable.example', 'ERR_NAME_NOT_RESOLVED'],
  [IMPORT, 'ra.example/event/1', 'Invalid URL'],
  ...['/event/abc', '/event/123/extra', '/hub/20315', '/HUB/20314'].map((path) => [
    IMPORT,
    `https://ra.example${path}`,
    'Only approved',
  ]),
  [IMPORT, 'http://ra.example/event/1', 'Only approved'],
  [IMPORT, 'https://ra.example.org/event/1', 'Only approved'],
])('%s refuses "%s"', async (channel, url, message) => {
  await expect(call(channel, 'loadUrl', url)).rejects.toThrow(message)
  expect(told).toEqual([])
})

test('an approved page is copied whole up to the cap, and no longer once it has led elsewhere', async () => {
  for (const path of ['/event/123', '/event/123-some-title', '/EVENT/123/', '/hub/20314/'])
    await call(IMPORT, 'loadUrl', `https://RA.example${path}?a=1#part`)
  const [view] = views
  expect(view).toMatchObject({ partition: 'persist:ra-import-browser', url: 'https://ra.example/hub/20314/?a=1' })
  view.html = 'x'.repeat(5_000_000)
  expect(await call(IMPORT, 'extract')).toEqual({
    url: view.url,
    title: 'Title',
    text: '',
    html: view.html,
    htmlTruncated: false,
  })
  view.html += 'x'
  expect(await call(IMPORT, 'extract')).toMatchObject({ html: 'x'.repeat(5_000_000), htmlTruncated: true })
  view.url = 'https://ra.example/login'
  await expect(call(IMPORT, 'extract')).rejects.toThrow('Only approved')
  await expect(call(IMPORT, 'constructor')).rejects.toThrow(`Unknown ${IMPORT} method: constructor`)
})
