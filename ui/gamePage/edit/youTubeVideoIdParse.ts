const HOSTS_WITH_QUERY = ['youtube.com', 'm.youtube.com']

/** The id of a film on the video site, from a watch address or a short link; null for anything else. */
export function youTubeVideoIdParse(text: string): string | null {
  const trimmed = text.trim()
  const address = /^https?:\/\//i.test(trimmed) ? trimmed : `https://${trimmed}`
  if (!trimmed || !URL.canParse(address)) return null
  const url = new URL(address)
  const host = url.hostname.toLowerCase().replace(/^www\./, '')
  const id =
    host === 'youtu.be'
      ? url.pathname.split('/').find(Boolean)
      : HOSTS_WITH_QUERY.includes(host)
        ? url.searchParams.get('v')
        : null
  return id && /^[\w-]{11}$/.test(id) ? id : null
}
