import { createHmac, timingSafeEqual } from 'node:crypto'

/** Short, as at other storages: the program must not count on an address that it was told a while ago. */
const SIGNED_MS = 5 * 60_000

/** Makes the addresses of stored files, and knows which of them are genuine. */
export class Addresses {
  constructor(
    readonly origin: string,
    private readonly secret: string,
    private readonly now: () => Date,
  ) {}

  /** A public picture, video or sound. Stored paths ("/media/…") become whole addresses; whole addresses stay. */
  media(path: string): string
  media(path: string | null | undefined): string | null
  media(path: string | null | undefined): string | null {
    if (!path) return null
    return path.startsWith('/') ? this.origin + path : path
  }

  /** A file that only the holder of the address may read, for five to ten minutes. */
  signed(kind: string, id: string, fileName: string): string {
    const path = `/storage/${kind}/${encodeURIComponent(id)}/${encodeURIComponent(fileName)}`
    // The same address for a while, so that what is fetched twice can be kept.
    const expires = (Math.floor(this.now().getTime() / SIGNED_MS) + 2) * SIGNED_MS
    return `${this.origin}${path}?expires=${expires}&signature=${this.signature(path, expires)}`
  }

  signedIsValid(url: URL): boolean {
    const expires = Number(url.searchParams.get('expires'))
    const given = Buffer.from(url.searchParams.get('signature') ?? '')
    const wanted = Buffer.from(this.signature(url.pathname, expires))
    return expires > this.now().getTime() && given.length === wanted.length && timingSafeEqual(given, wanted)
  }

  signature(path: string, expires: number): string {
    return createHmac('sha256', this.secret).update(`${path} ${expires}`).digest('hex')
  }
}
