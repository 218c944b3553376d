import { coreFileWrite } from '../../state/files/coreFiles'
import { downloadOffer } from '../../state/files/downloadOffer'
import { jsonFileCreate } from './jsonFileCreate'

/**
 * Longer texts go to the core as files: the request channel needs a tenth of a second for each megabyte, and the game
 * would stop meanwhile.
 */
const TEXT_LENGTH_MAX = 64 * 1024

/** Returns the path at which the core has stored the file; null in a plain browser, which offers it as a download. */
export async function saveTraceFile(fileName: string, content: object): Promise<string | null> {
  const file = await jsonFileCreate(content)
  if (!ipc.ramTrace) {
    downloadOffer(fileName, file)
    return null
  }
  const text = file.size > TEXT_LENGTH_MAX ? { path: await coreFileWrite(file) } : await file.text()
  return (await ipc.ramTrace.writeToProjectTmp(fileName, text)).path
}
