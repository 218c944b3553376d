import type { BrowserProcess } from '../browser/BrowserProcess'
import { PageSession } from '../browser/PageSession'
import type { Display } from '../Desktop'

/** Reads `screen` in a hidden page, for systems without an X server. It knows only one display. */
export async function displaysReadFromPage(browser: BrowserProcess): Promise<Display[]> {
  const { targetId } = await browser.send<{ targetId: string }>('Target.createTarget', {
    url: 'about:blank',
    hidden: true,
  })
  const session = await PageSession.attach(browser, targetId)
  const display = await session.evaluate<Display>(`({
    bounds: { x: 0, y: 0, width: screen.width, height: screen.height },
    workArea: { x: screen.availLeft, y: screen.availTop, width: screen.availWidth, height: screen.availHeight },
    scaleFactor: devicePixelRatio,
  })`)
  await browser.send('Target.closeTarget', { targetId })
  return [display]
}
