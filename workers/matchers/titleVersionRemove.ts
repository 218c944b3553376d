export const TAGS = /\([^)]*\)|\[[^\]]*\]/g
/** "Disc 2 of 3", "CD1", "v1.1", "Rev 2": these tell the files of one game apart, and are no part of its title. */
export const DISC_OR_VERSION =
  /(?<![a-z])(?:(?:dis[ck]|cd|dvd|ver|version|rev|revision)[ .#-]*|v\.?)\d+(?:\.\d+)*(?: of \d+)?/g
const REVISION_LETTER = /\brev(?:ision)?[ .]*[a-z]$/

/** Removes the version from "Star Quest v1.1 (1991)(Maker)(US)", where it stands outside the brackets. */
export function titleVersionRemove(title: string): string {
  const text = title.toLowerCase().replace(TAGS, ' ').trim()
  const version = text.match(DISC_OR_VERSION)?.at(-1) ?? REVISION_LETTER.exec(text)?.[0]
  return version && text.endsWith(version) ? text.slice(0, -version.length) : text
}
