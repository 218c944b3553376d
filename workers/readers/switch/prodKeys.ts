// The player's own key file, without which no Switch game can be recognised by its content. It is only ever read:
// nothing of it is stored, logged or sent.
import { constants } from 'node:fs'
import { access } from 'node:fs/promises'
import { homedir } from 'node:os'
import { dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { logger } from '../../protocol/logger'
import { BinaryFile } from '../BinaryFile'

export interface ProdKeysEnvironment {
  environment?: NodeJS.ProcessEnv
  home?: string
  workingFolder?: string
}

const KEY_FILE_LIMIT = 1024 * 1024
const HEADER_KEY_LINE = /^header_key[ \t]*=[ \t]*([\da-fA-F]{64})[ \t]*$/m

// The parent of the program's folder. The relative path is the same from this file and from the built worker.
const PROGRAM_PARENT = join(dirname(fileURLToPath(import.meta.url)), '../../../..')

export function prodKeysCandidatePaths(
  preferredPath: string | null,
  { environment = process.env, home = homedir(), workingFolder = process.cwd() }: ProdKeysEnvironment = {},
): string[] {
  const homeFolder = environment.USERPROFILE || environment.HOME || home
  const appData = environment.APPDATA || join(homeFolder, 'AppData', 'Roaming')
  const inEmulator = (folder: string) => ['Ryujinx', 'ryujinx'].map((name) => join(folder, name, 'system', 'prod.keys'))
  return [
    preferredPath ?? '',
    environment.SWITCH_PROD_KEYS_PATH ?? '',
    ...inEmulator(appData),
    ...inEmulator(join(homeFolder, '.config')),
    inEmulator(join(homeFolder, 'Library', 'Application Support'))[0],
    ...[PROGRAM_PARENT, workingFolder, dirname(workingFolder)].map((folder) =>
      join(folder, 'resources', 'prod', 'prod.keys'),
    ),
    join(homeFolder, '.switch', 'prod.keys'),
    join(workingFolder, 'prod.keys'),
    join(workingFolder, 'temp', 'prod.keys'),
  ].filter(Boolean)
}

export async function prodKeysPathFind(paths: readonly string[]): Promise<string | null> {
  for (const path of paths) {
    const isReadable = await access(path, constants.R_OK).then(
      () => true,
      () => false,
    )
    if (isReadable) return path
  }
  logger.warn(`[SwitchReader] prod.keys not found in candidates: ${paths.join(' | ')}`)
  return null
}

/** The key of the archives' headers: 16 bytes for the data, 16 for the tweak. */
export async function headerKeyRead(prodKeysPath: string): Promise<Buffer | null> {
  try {
    const bytes = await BinaryFile.use(prodKeysPath, (file) => file.bytesRead(0, file.size, KEY_FILE_LIMIT))
    const digits = HEADER_KEY_LINE.exec(bytes.toString('utf8'))?.[1]
    if (digits) return Buffer.from(digits, 'hex')
    logger.warn('[SwitchReader] header_key not found in prod.keys')
  } catch (error) {
    logger.warn(`[SwitchReader] prod.keys cannot be read: ${(error as Error).message}`)
  }
  return null
}
