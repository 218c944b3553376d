import { isPageType } from '../../../common/signInPage'

const LIMIT_MS = 15_000

/** Downloads the state from which a challenge starts. Throws an error whose text the player can read. */
export async function challengeStateDownload(address: string): Promise<Blob> {
  const failure = (reason: string | number, cause?: unknown) =>
    new Error(`Challenge state download failed (${reason}).`, { cause })
  let status: number
  try {
    const response = await fetch(address, { signal: AbortSignal.timeout(LIMIT_MS) })
    if (response.ok && !isPageType(response.headers.get('Content-Type'))) return await response.blob()
    status = response.status
  } catch (error) {
    throw failure('no answer', error)
  }
  throw failure(status)
}
