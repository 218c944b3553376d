/** A link to a game or an achievement, as the site's pages hold them. */
export interface PageLink {
  kind: 'game' | 'achievement'
  id: number
  text: string
}

const ENTITIES: Record<string, string> = { amp: '&', lt: '<', gt: '>', quot: '"', apos: "'", nbsp: ' ' }

const textOf = (markup: string) =>
  markup
    .replace(/<[^<>]*>/g, ' ')
    .replace(/&(?:#(\d{1,6})|(\w{1,8}));/g, (whole, code, name) =>
      code ? String.fromCodePoint(Number(code)) : (ENTITIES[name] ?? whole),
    )
    .replace(/\s+/g, ' ')
    .trim()

/** All links to games and achievements in their order; a picture and its caption that lead to the same place are one. */
export function pageLinksRead(html: string): PageLink[] {
  const links: PageLink[] = []
  for (const piece of html.split(/<a(?=\s)/i).slice(1)) {
    const tagEnd = piece.indexOf('>')
    const address = /\shref\s*=\s*["']?([^"'\s>]*)/i.exec(piece.slice(0, tagEnd))?.[1] ?? ''
    const [, kind, id] = /^(?:https?:\/\/[^/]+)?\/(game|achievement)\/(\d{1,12})(?:[/?#-]|$)/i.exec(address) ?? []
    if (!kind) continue
    const end = piece.search(/<\/a\s*>/i)
    const text = textOf(piece.slice(tagEnd + 1, end < 0 ? undefined : end))
    const link: PageLink = { kind: kind.toLowerCase() as PageLink['kind'], id: Number(id), text }
    const last = links.at(-1)
    if (last?.kind === link.kind && last.id === link.id) last.text ||= text
    else links.push(link)
  }
  return links
}
