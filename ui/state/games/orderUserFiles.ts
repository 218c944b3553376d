import type { UserFile } from '../../../common/records'

const regionRanks: Partial<Record<string, number>> = { US: 1, JP: 2, EU: 3 }
const regionRankLast = 4

/** Files that lack the field come last. */
function compareOptional<T extends string | number>(left: T | null | undefined, right: T | null | undefined): number {
  const [isLeftMissing, isRightMissing] = [left ?? null, right ?? null].map((value) => value === null)
  if (isLeftMissing || isRightMissing) return Number(isLeftMissing) - Number(isRightMissing)
  return left! < right! ? -1 : left! > right! ? 1 : 0
}

/** The order in which the files of a game are offered: the default one first, then by region, version and disc. */
export function orderUserFiles<File extends Pick<UserFile, 'id' | 'region' | 'version' | 'discNumber'>>(
  files: readonly File[] | null | undefined,
  defaultUserFileId?: string | null,
): File[] {
  const regionRank = (file: File) => regionRanks[file.region] ?? regionRankLast
  const sorted = [...(files ?? [])].sort(
    (left, right) =>
      regionRank(left) - regionRank(right) ||
      compareOptional(left.version, right.version) ||
      compareOptional(left.discNumber, right.discNumber),
  )
  const defaultFile = defaultUserFileId ? sorted.find((file) => file.id === defaultUserFileId) : undefined
  return defaultFile ? [defaultFile, ...sorted.filter((file) => file !== defaultFile)] : sorted
}
