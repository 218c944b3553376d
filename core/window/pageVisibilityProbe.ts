import type { DesktopWindow } from '../../desktop/Desktop'

const ANSWER_LIMIT_MS = 3000

const windowsWithCrashedPage = new WeakSet<DesktopWindow>()

/** Remembers whether the window's page is gone, which the window itself does not tell. */
export function pageCrashTrack(window: DesktopWindow) {
  window.on('pageGone', () => windowsWithCrashedPage.add(window))
  window.on('pageLoaded', () => windowsWithCrashedPage.delete(window))
}

/** The page's own word on whether it is seen, or why it cannot say: "crashed", "no-response" or "error". */
export async function pageVisibilityProbe(window: DesktopWindow, limitMs = ANSWER_LIMIT_MS): Promise<string> {
  if (window.isDestroyed || windowsWithCrashedPage.has(window)) return 'crashed'
  let timer: NodeJS.Timeout | undefined
  const silence = new Promise<string>((resolve) => {
    timer = setTimeout(resolve, limitMs, 'no-response')
  })
  try {
    return await Promise.race([window.pageEvaluate<string>('document.visibilityState'), silence])
  } catch {
    return 'error'
  } finally {
    clearTimeout(timer)
  }
}
