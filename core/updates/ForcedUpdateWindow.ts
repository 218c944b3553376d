import type { Desktop, NoticeWindow } from '../../desktop/Desktop'

const TITLE = 'Downloading required update'

const PAGE = `<!doctype html>
<meta charset="utf-8">
<title>${TITLE}</title>
<style>
  body { margin: 0; padding: 28px 32px; background: #14161c; color: #e8eaf0; font: 14px system-ui, sans-serif }
  h1 { margin: 0 0 8px; font-size: 18px }
  p { margin: 0 0 24px; color: #a2a8b8 }
  #track { height: 8px; border-radius: 4px; overflow: hidden; background: #2a2e3a }
  #bar { width: 0; height: 100%; background: #6d8cff; transition: width 0.2s }
  #percent { margin-top: 8px; text-align: right; font-variant-numeric: tabular-nums }
</style>
<h1>${TITLE}</h1>
<p>Please wait while the latest version is downloaded.</p>
<div id="track"><div id="bar"></div></div>
<div id="percent">0%</div>`

/** Shows how far a required update is, while no other window of the program exists. */
export class ForcedUpdateWindow {
  private window: Promise<NoticeWindow> | null = null

  constructor(private readonly desktop: Pick<Desktop, 'noticeWindowOpen'>) {}

  async open(): Promise<void> {
    this.window ??= this.desktop.noticeWindowOpen({ width: 520, height: 220, title: TITLE, html: PAGE })
    await this.window
  }

  async progressSet(percent: number): Promise<void> {
    const window = await this.window
    if (!window || window.isDestroyed) return
    window.titleSet(`${TITLE} (${percent}%)`)
    const shown = `document.getElementById('bar').style.width = document.getElementById('percent').textContent`
    // The window may close at any moment, and nothing depends on what it shows.
    await window.evaluate(`${shown} = '${percent}%'`).catch(() => {})
  }

  async close(): Promise<void> {
    const window = await this.window?.catch(() => null)
    this.window = null
    if (window && !window.isDestroyed) window.destroy()
  }
}
