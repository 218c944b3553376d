import type { SentRequest } from '../Desktop'

/** A request of a page that waits for an answer of the program (`Fetch` domain of the DevTools protocol). */
export interface PausedRequest {
  requestId: string
  frameId: string
  request: {
    url: string
    method: string
    headers: Record<string, string>
    /** In base64. */
    postDataEntries?: { bytes?: string }[]
  }
}

export const sentRequestOf = ({
  url,
  method,
  headers,
  postDataEntries = [],
}: PausedRequest['request']): SentRequest => ({
  url,
  method,
  headers,
  body: Buffer.concat(postDataEntries.map(({ bytes = '' }) => Buffer.from(bytes, 'base64'))),
})
