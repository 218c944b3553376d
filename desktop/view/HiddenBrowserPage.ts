/*
 * Wraps one browser target as a page without a view, and passes loads and scripts to its session.
 * An explicit `destroy`, the loss or crash of the target and the exit of the browser all meet in
 * `destroy`, which does its work once.
 */
import { EventEmitter } from 'node:events'
import type { PageSession } from '../browser/PageSession'
import type { HiddenPage } from '../Desktop'

/** A page of a headless browser that nobody sees. */
export class HiddenBrowserPage extends EventEmitter<{ closed: [] }> implements HiddenPage {
  isDestroyed = false

  constructor(
    private readonly session: PageSession,
    private readonly onEnd: () => void,
  ) {
    super()
    const { browser } = session
    browser.on(':Target.targetDestroyed', this.onTargetGone)
    browser.on(':Target.targetCrashed', this.onTargetGone)
    browser.once('exit', this.destroy)
  }

  urlLoad(url: string) {
    return this.session.pageGoTo(url)
  }

  evaluate<Value>(expression: string) {
    return this.session.evaluate<Value>(expression)
  }

  readonly destroy = () => {
    if (this.isDestroyed) return
    this.isDestroyed = true
    const { browser, targetId } = this.session
    browser.off(':Target.targetDestroyed', this.onTargetGone)
    browser.off(':Target.targetCrashed', this.onTargetGone)
    browser.off('exit', this.destroy)
    this.session.release()
    // Runs `onEnd` on failure too: the browser may already be gone, and the owner still has to
    // count this page as ended.
    browser.send('Target.closeTarget', { targetId }).then(this.onEnd, this.onEnd)
    this.emit('closed')
  }

  private readonly onTargetGone = ({ targetId }: { targetId: string }) => {
    if (targetId === this.session.targetId) this.destroy()
  }
}
