// Finds the records of files whose system or MAME set is not supported. The files themselves are not read.
import type { UserFile } from '../../common/records'
import type { WorkerInput } from '../protocol/WorkerJobs'
import { mameSetCodeOf } from '../readers/mameSetCodes'

/** Letter case counts: MAME starts a set by its exact name. */
export function unsupportedSetsFind({ catalog, userFiles }: WorkerInput<'userFilesDeleteUnsupportedMame'>): UserFile[] {
  const codes = new Set(catalog.map(({ code }) => code))
  return userFiles.filter(({ path }) => !codes.has(mameSetCodeOf(path)))
}

export function unsupportedFilesFind(userFiles: UserFile[]): UserFile[] {
  return userFiles.filter(({ isSupported }) => !isSupported)
}
