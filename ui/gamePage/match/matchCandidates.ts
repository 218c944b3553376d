import type { GameMatch, UserFileChanges } from '../../../common/channel'
import { SystemCodeType, UserFileMatchModeType, UserFileMatchSourceType } from '../../../common/enumerations'
import { fileNameOf } from '../../../common/fileNameOf'
import type { UserFile } from '../../../common/records'

/** What to search for first: the file's title, else its name without the extension. */
export function fileSearchQuery({ title, path }: Pick<UserFile, 'title' | 'path'>): string {
  if (title?.trim()) return title.trim()
  const name = fileNameOf(path?.trim() ?? '')
  return name.replace(/\.[^.]*$/, '') || name
}

const GENERIC_PC_NAME = /^(?:exe|game|setup|launcher|launch|start|play|application|app|x64|x86|win64|win32)[\s._-]*\d*$/

/** Names that say nothing about a PC game. The log counts how often players search with them. */
export function isGenericPcQuery(systemCode: string, query: string): boolean {
  const text = query.trim().toLowerCase()
  return systemCode === SystemCodeType.PC && (text.length <= 5 || GENERIC_PC_NAME.test(text))
}

const catalogOf = ({ targetData }: GameMatch): string => targetData?.matchCatalog?.toLowerCase() || 'vantor'

export const recordIdOf = ({ targetData, targetId }: GameMatch): string =>
  String(targetData?.catalogRecordId || targetId)

export const candidateKey = (candidate: GameMatch): string => `${catalogOf(candidate)}:${recordIdOf(candidate)}`

/** An exact title in our own catalogue leaves nothing to choose. */
export function candidatesShown(candidates: readonly GameMatch[]): GameMatch[] {
  const exact = candidates.filter((candidate) => catalogOf(candidate) === 'vantor' && candidate.score >= 100)
  return exact.length ? exact : [...candidates]
}

const outsideCatalogs: Record<string, UserFileChanges['catalogMatchSource']> = {
  igdb: 'IGDB',
  launchbox: 'LAUNCHBOX',
  steam: 'STEAM',
}

/** What is stored of a file when the player has picked its game. */
export function matchChanges(candidate: GameMatch): UserFileChanges {
  const catalog = catalogOf(candidate)
  const recordId = recordIdOf(candidate)
  return {
    ...(catalog === 'vantor'
      ? { gameId: recordId }
      : { catalogMatchSource: outsideCatalogs[catalog] ?? 'VANTOR', catalogMatchRecordId: recordId }),
    matchMode: UserFileMatchModeType.COMPLETE,
    matchSource: UserFileMatchSourceType.MANUAL_USER,
    matchPercent: 100,
  }
}
