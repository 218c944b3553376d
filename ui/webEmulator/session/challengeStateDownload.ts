import { isPageType } from '../../../common/signInPage'
import { signedFetch } from '../../state/files/signedFetch'

const LIMIT_MS = 15_000

/**
 * Downloads the state from which a challenge starts, from a signed address that `addressRenew` can replace. Throws an error
 * whose text the player can read.
 */
export async function challengeStateDownload(
  address: string,
  addressRenew: () => Promise<string | null | undefined>,
): Promise<Blob> {
  const failure = (reason: string | number, cause?: unknown) =>
    new Error(`Challenge state download failed (${reason}).`, { cause })
  let status: number
  try {
    const response = await signedFetch(address, { signal: AbortSignal.timeout(LIMIT_MS) }, addressRenew)
    if (response.ok && !isPageType(response.headers.get('Content-Type'))) return await response.blob()
    status = response.status
  } catch (error) {
    throw failure('no answer', error)
  }
  throw failure(status)
}
