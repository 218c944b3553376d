import { existsSync } from 'node:fs'
import type { ConfigRecord } from '../../../common/channel/fileSystem'
import { isRecord } from '../../../common/isRecord'
import type { FileSystemApi } from '../../files/FileSystemApi'
import { pathRenameSync } from '../../files/heldPaths'
import { loggerGet } from '../../system/LoggerApi'

type Values = Record<string, unknown>

const merged = (record: Values, values: Values): Values => {
  const result = { ...record }
  for (const [key, value] of Object.entries(values))
    result[key] = isRecord(value) ? merged(isRecord(record[key]) ? record[key] : {}, value) : value
  return result
}

/**
 * Sets some values of a settings file and touches no other line. `values` may also be computed from the present ones. A file
 * that cannot be read is set aside, never emptied.
 */
export async function configValuesSet(
  files: FileSystemApi,
  path: string,
  values: Values | ((present: Values) => Values),
): Promise<void> {
  const { exists, parsed, content } = await files.configFileRead(path)
  if (exists && content.trim() && !isRecord(parsed)) {
    loggerGet().warn(`${path} cannot be read and is set aside`)
    pathRenameSync(path, `${path}.damaged.${Date.now()}`)
  }
  const present = isRecord(parsed) ? parsed : {}
  const wanted = merged(present, typeof values === 'function' ? values(present) : values)
  if (existsSync(path) && JSON.stringify(wanted) === JSON.stringify(present)) return
  const { success, error } = await files.configFileSave(path, wanted as ConfigRecord)
  if (!success) throw new Error(error)
}
