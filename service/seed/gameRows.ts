/// <reference types="vite/types/importMeta.d.ts" />
import type { SystemCodeType } from '../../common/enumerations'

// One file for each system, built into the service. Tab separated: title, year, developer, publisher, genre, flags. The
// flag `alias` holds further names that files of the game go by, with `|` between them. A row whose title or year was
// corrected names what stood there first in the flag `formerly`, as `Title|Year`: the game stays the same one.
// `collections` names those that hold the game although their rule does not find it, and `screenshots` is how many it has.
const tables = import.meta.glob<string>('../data/games/*.tsv', { query: '?raw', import: 'default', eager: true })

export interface GameRow {
  systemCode: SystemCodeType
  title: string
  year: number | null
  developer: string | null
  publisher: string | null
  genre: string | null
  flags: Record<string, string>
}

export function gameRowsRead(): GameRow[] {
  return Object.entries(tables).flatMap(([path, text]) => {
    const systemCode = path.split('/').at(-1)!.replace('.tsv', '') as SystemCodeType
    return text.split(/\r?\n/).flatMap((line) => {
      const [title, year, developer, publisher, genre, flags] = line.split('\t')
      if (!title) return []
      return {
        systemCode,
        title,
        year: Number(year) || null,
        developer: developer || null,
        publisher: publisher || null,
        genre: genre || null,
        flags: Object.fromEntries((flags || '').split(';').flatMap((flag) => (flag ? [flag.split('=')] : []))),
      }
    })
  })
}
