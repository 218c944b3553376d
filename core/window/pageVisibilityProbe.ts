import type { DesktopWindow } from '../../desktop/Desktop'

const ANSWER_LIMIT_MS = 3000

/** The page's `document.visibilityState`, or "crashed", "no-response" or "error". */
export async function pageVisibilityProbe(window: DesktopWindow, limitMs = ANSWER_LIMIT_MS): Promise<string> {
  if (window.isDestroyed || window.isPageGone) return 'crashed'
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
