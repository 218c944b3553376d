import type { RequestRule } from '../Desktop'
import type { BrowserProcess } from './BrowserProcess'
import { type PausedRequest, sentRequestOf } from './pausedRequest'

/** Lets a rule answer requests of all pages of a browser. */
export async function requestRuleApply(browser: BrowserProcess, rule: RequestRule): Promise<void> {
  browser.on(':Fetch.requestPaused', async ({ requestId, request }: PausedRequest) => {
    try {
      const answer = await rule.answer(sentRequestOf(request))
      if (answer) await requestFulfill(browser, requestId, answer)
      else await browser.send('Fetch.continueRequest', { requestId })
    } catch {
      // The site cannot be reached, or the page was closed meanwhile.
      browser.send('Fetch.failRequest', { requestId, errorReason: 'Failed' }).catch(() => {})
    }
  })
  await browser.send('Fetch.enable', { patterns: [{ urlPattern: rule.urlPattern }] })
}

export const requestFulfill = (
  browser: BrowserProcess,
  requestId: string,
  { status, headers, body }: NonNullable<Awaited<ReturnType<RequestRule['answer']>>>,
) =>
  browser.send('Fetch.fulfillRequest', {
    requestId,
    responseCode: status,
    responseHeaders: Object.entries(headers).map(([name, value]) => ({ name, value })),
    body: body.toString('base64'),
  })
