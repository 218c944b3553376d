// Which addresses are covers that the player has made or chosen himself: the catalogue knows no asset behind them.

const GENERATED = /(^|\/)users\/[^/]+\/generated\//i
const CHOSEN = /(^|\/)users\/[^/]+\/[^/]+\/frontCoverPortrait\.(jpg|webp|png)$/i

const pathOf = (url: string): string | null => (URL.canParse(url) ? new URL(url).pathname : null)

const isGeneratedPortraitUrl = (url: string) => GENERATED.test((pathOf(url) ?? url).replaceAll('\\', '/'))

const isUserPortraitFileUrl = (url: string) => CHOSEN.test(pathOf(url) ?? url.replace(/[?#].*$/s, ''))

export function isUserPortraitUrl(url: string | null | undefined): boolean {
  const text = url?.trim() ?? ''
  return isGeneratedPortraitUrl(text) || isUserPortraitFileUrl(text)
}
