/** What the storage answers to an address that is not signed, or no longer. */
const REFUSED = 403

/**
 * Fetches a stored file. Its signed address runs out while a list or a game stays open: `addressRenew` then asks the service
 * for another one.
 */
export async function signedFetch(
  address: string,
  options: RequestInit & { signal: AbortSignal },
  addressRenew: () => Promise<string | null | undefined>,
): Promise<Response> {
  try {
    const response = await fetch(address, options)
    if (response.status !== REFUSED) return response
  } catch (error) {
    if (options.signal.aborted) throw error
    // A storage can leave out of its refusal the headers without which no page sees the status.
  }
  return fetch((await addressRenew()) || address, options)
}
