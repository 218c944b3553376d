/*
 * Opens one small notice window and writes the download's percentage into its title and page. The
 * promise of the window is shared by all methods, so progress or a close that arrives during
 * opening waits for it. Without a window, both do nothing.
 */
import type { Desktop, NoticeWindow } from '../../desktop/Desktop'

const TITLE = 'Downloading required update'

const PAGE = `<style>
  body { display: grid; align-content: center; height: 100vh; padding: 0 32px }
  #track { height: 10px; margin-top: 24px; border-radius: 5px; overflow: hidden; background: var(--elevated) }
  #bar { width: 0; height: 100%; border-radius: 5px; background: var(--gradient); transition: width 200ms linear }
  #percent { margin-top: 8px; color: var(--bright); text-align: right; font-variant-numeric: tabular-nums }
</style>
<h1>${TITLE}</h1>
<p>Please wait while the latest version is downloaded.</p>
<div id="track"><div id="bar"></div></div>
<p id="percent">0%</p>`

/** Shows the progress of a required update, before the main window exists. */
export class ForcedUpdateWindow {
  private window: Promise<NoticeWindow> | null = null

  constructor(private readonly desktop: Pick<Desktop, 'noticeWindowOpen'>) {}

  async open(): Promise<void> {
    // A second call while the window is opening or open gets the same one.
    this.window ??= this.desktop.noticeWindowOpen({ width: 520, height: 220, title: TITLE, html: PAGE })
    await this.window
  }

  async progressSet(percent: number): Promise<void> {
    const window = await this.window
    if (!window || window.isDestroyed) return
    // A chained assignment: with 42, the script sets the text and the bar's width to '42%'.
    const shown = `document.getElementById('bar').style.width = document.getElementById('percent').textContent`
    // The window may close at any moment, and nothing depends on what it shows.
    await Promise.all([window.titleSet(`${TITLE} (${percent}%)`), window.evaluate(`${shown} = '${percent}%'`)]).catch(
      () => {},
    )
  }

  async close(): Promise<void> {
    // A window that failed to open counts as none, so closing does not reject.
    const window = await this.window?.catch(() => null)
    this.window = null
    if (window && !window.isDestroyed) window.destroy()
  }
}
