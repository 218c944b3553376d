import { coreFileWrite } from '../../state/files/coreFiles'
import { jsonFileMake } from './jsonFileMake'

/** Longer texts travel as files: the channel takes a tenth of a second for a megabyte, and the game would wait for it. */
const TEXT_LENGTH_MAX = 64 * 1024

/** Answers where the core has put the file; null where there is no core, and the browser offers it as a download. */
export async function saveTraceFile(fileName: string, content: object): Promise<string | null> {
  const file = await jsonFileMake(content)
  if (!ipc.ramTrace) {
    downloadOffer(fileName, file)
    return null
  }
  const text = file.size > TEXT_LENGTH_MAX ? { path: await coreFileWrite(file) } : await file.text()
  return (await ipc.ramTrace.writeToProjectTmp(fileName, text)).path
}

function downloadOffer(fileName: string, file: Blob) {
  const link = document.createElement('a')
  link.href = URL.createObjectURL(file)
  link.download = fileName
  link.click()
  URL.revokeObjectURL(link.href)
}
