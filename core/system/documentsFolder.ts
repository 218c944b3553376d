import { homedir } from 'node:os'
import { join } from 'node:path'
import { loggerGet } from './LoggerApi'
import { powerShellAsk } from './powerShellAsk'

let folder: string | null = null
let reading: Promise<void> | null = null

/** On Windows, OneDrive or the player may have moved it: `documentsFolderRead` has to be awaited once before. */
export const documentsFolderGet = (): string => folder ?? join(homedir(), 'Documents')

/** All who ask at the same time wait for one answer. After a failure, the next one asks Windows again. */
export async function documentsFolderRead(): Promise<void> {
  if (process.platform !== 'win32' || folder) return
  reading ??= windowsAsk().finally(() => {
    reading = null
  })
  await reading
}

async function windowsAsk() {
  try {
    folder = (await powerShellAsk("[Environment]::GetFolderPath('MyDocuments')")) || null
  } catch (error) {
    loggerGet().warn(`Windows does not tell where Documents is: ${(error as Error).message}`)
  }
}
