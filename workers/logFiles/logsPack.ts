import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { gzip } from 'node:zlib'

/** Packs both log files into one compressed text, each below a line with its name. */
export async function logsPack(appDataPath: string): Promise<Uint8Array<ArrayBuffer>> {
  const parts = [
    ...(await logRead(appDataPath, 'error.log', '')),
    ...(await logRead(appDataPath, 'combined.log', '\n')),
  ]
  return promisify(gzip)(Buffer.concat(parts))
}

/** Returns an empty text when the log file does not exist. */
async function logRead(appDataPath: string, name: string, before: string): Promise<Buffer[]> {
  try {
    return [Buffer.from(`${before}=== ${name} ===\n`), await readFile(join(appDataPath, 'logs', name))]
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === 'ENOENT') return []
    throw error
  }
}
