import type { Page } from '../../common/records'
import { apiListOrThrow, type ServiceAnswer } from '../../common/serviceAnswer'
import { loggerGet } from '../system/LoggerApi'
import { FileBytes } from './fileBody'

/** The newest save of a list, or null when the service has none. Throws when the service failed. */
export function latestSaveOf<Save>(answer: ServiceAnswer<Page<Save>>): Save | null {
  return apiListOrThrow<Save>(answer, 'Could not look up the latest save.')[0] ?? null
}

/** The save as base64, or its file. Null when there is none; the reason is logged. */
export function saveBytesGet(
  { saveBase64, savePath }: { saveBase64?: string; savePath?: string },
  operation: string,
): string | FileBytes | null {
  try {
    if (saveBase64) return saveBase64
    if (savePath) return new FileBytes(savePath)
    throw new Error('Either savePath or saveBase64 must be provided')
  } catch (error) {
    loggerGet().error(`${operation} error: ${error}`)
    return null
  }
}
