import { utimes } from 'node:fs/promises'
import type { UserFileState } from '../../../common/records'
import { utcTimeRead } from '../../../common/records/utcTimeRead'
import { fileDownloadTo } from '../../files/fileDownload'

/**
 * Every saving of a slot makes another entry in the cloud, and those of all slots are listed together: in a short list,
 * one slot that is used often would hide the others.
 */
export const STATES_LIMIT = 100

/** The file gets the time of the cloud's state, or it would count as newer and go up again after play. */
export async function stateDownload(
  { urlState, createdAt }: Pick<UserFileState, 'urlState' | 'createdAt'>,
  path: string,
  options?: { standstillMs?: number },
) {
  await fileDownloadTo(urlState, path, options)
  const time = utcTimeRead(createdAt)
  if (!Number.isNaN(time.getTime())) await utimes(path, time, time)
}
