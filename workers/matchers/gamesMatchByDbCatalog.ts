import { type SystemCodeType, UserFileMatchSourceType } from '../../common/enumerations'
import type { CatalogDbRow, UserFile } from '../../common/records'
import type { WorkerInput } from '../protocol/WorkerJobs'
import { titleCatalogCreate, titleMatchGet } from './catalogTitleMatcher'
import { filesWithoutGame, matchComplete, matchesGet, matchFailed, matchResultsProcess, SORT_SCORE } from './matchers'

const NON_BASE_WORDS = /\b(dlc|update|patch|bonus\s*content|add[- ]?on)\b/

/**
 * Matches games whose files carry an id (PS3, PS Vita, Wii, Wii U, Switch). Files without an id are matched by title.
 */
export function gamesMatchByDbCatalog(input: WorkerInput<'systemGamesMatchByDbCatalog'>) {
  const { system, catalogDb, catalogTitle, userFiles } = input
  const entries = new Map<string, CatalogDbRow>()
  for (const entry of catalogDb) if (entry.code) entries.set(codeOf(system.code, entry.code), entry)
  const titleCatalog = titleCatalogCreate(catalogTitle)

  const matches = matchesGet('systemGamesMatchByDbCatalog', filesWithoutGame(userFiles), (file) => {
    if (system.code === 'SWITCH' && switchNonBaseContentDetect(file)) return matchFailed(file)
    if (!file.catalogId) return titleMatchGet(titleCatalog, file, ({ gameId, title }) => ({ gameId, title }))
    const entry = catalogMatchGet(system.code, entries, file.catalogId)
    if (!entry) return matchFailed(file)
    return matchComplete(file, {
      gameId: entry.gameId,
      title: entry.title,
      matchSource: UserFileMatchSourceType.AUTO_DB_CATALOG,
      sortScore: entry.parentCode ? SORT_SCORE.NEW_WITH_PARENT : SORT_SCORE.NEW,
    })
  })
  return matchResultsProcess(userFiles, matches)
}

const codeOf = (systemCode: SystemCodeType, code: string) => (systemCode === 'WIIU' ? code.trim().toUpperCase() : code)

function catalogMatchGet(systemCode: SystemCodeType, entries: Map<string, CatalogDbRow>, catalogId: string) {
  const code = codeOf(systemCode, catalogId)
  // The last two characters of a Wii game's id name its publisher, and some catalogues leave them out.
  return entries.get(code) ?? (systemCode === 'WII' ? entries.get(code.slice(0, 4)) : undefined)
}

/** Updates and add-ons are no games. Their title ids end in other digits than the 000 of the game itself. */
function switchNonBaseContentDetect({ catalogId, title, path }: UserFile): boolean {
  if (!catalogId) return NON_BASE_WORDS.test(`${title ?? ''} ${path}`.toLowerCase())
  const titleId = catalogId.trim().toUpperCase()
  return /^[0-9A-F]{16}$/.test(titleId) && !titleId.endsWith('000')
}
