// Where players find soundtracks. Set by an environment variable of the build.
const SITE_URL: string = import.meta.env.VITE_SOUNDTRACK_SITE_URL || 'https://downloads.khinsider.com'

export const SOUNDTRACK_SITE_NAME = 'Khinsider'
export const ALBUM_PAGE_EXAMPLE = `${SITE_URL}/game-soundtracks/album/super-mario-bros`

export function soundtrackSearchUrl(gameTitle: string | null | undefined): string {
  const title = gameTitle?.trim()
  return title ? `${SITE_URL}/search?search=${encodeURIComponent(title)}` : `${SITE_URL}/search`
}

export function isHttpUrl(text: string): boolean {
  return URL.canParse(text) && ['http:', 'https:'].includes(new URL(text).protocol)
}
