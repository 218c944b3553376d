import type { Desktop } from '../../desktop/Desktop'

/** Hands a web address to the system's browser. Anything else could start a program or open a local file. */
export async function externalLinkOpen(desktop: Pick<Desktop, 'externalOpen'>, url: unknown): Promise<void> {
  const protocol = URL.canParse(String(url)) ? new URL(String(url)).protocol : null
  if (protocol !== 'http:' && protocol !== 'https:') throw new Error(`Not a web address: ${url}`)
  await desktop.externalOpen(String(url))
}
