import { readdir } from 'node:fs/promises'
import { join } from 'node:path'
import type { BiosCheckResult } from '../../common/channel/fileSystem'
import type { SystemCodeType } from '../../common/enumerations'
import { BIOS_REQUIREMENTS, type BiosFileRequirement } from '../../common/systems/biosRequirements'
import { loggerGet } from '../system/LoggerApi'
import { pathExists } from './folders/folderChecks'

/** Looks in the folder for every file that the system's emulators know; null for a system that needs none. */
export async function biosFilesCheck(biosPath: string, systemCode: SystemCodeType): Promise<BiosCheckResult | null> {
  const requirement = Object.hasOwn(BIOS_REQUIREMENTS, systemCode) && BIOS_REQUIREMENTS[systemCode]
  if (!requirement) {
    loggerGet().info(`No BIOS requirements defined for system: ${systemCode}`)
    return null
  }
  const names = await namesRead(biosPath)
  const files = await Promise.all(
    requirement.files.map(async (file) => {
      const { fileName, description, required } = file
      const foundAs = names && (await biosFileFind(biosPath, names, file))
      return {
        fileName,
        description,
        required,
        found: Boolean(foundAs),
        ...(foundAs && foundAs !== fileName && { foundAs }),
      }
    }),
  )
  const wanted = files.filter(({ required }) => required)
  return {
    systemCode,
    systemName: requirement.systemName,
    biosPath,
    files,
    allRequiredFound: wanted.every(({ found }) => found) && names !== null,
    totalFound: files.filter(({ found }) => found).length,
    totalRequired: wanted.length,
  }
}

/** Null where there is no folder. */
async function namesRead(biosPath: string): Promise<string[] | null> {
  if (!(await pathExists(biosPath))) {
    loggerGet().warn(`BIOS path does not exist: ${biosPath}`)
    return null
  }
  return readdir(biosPath).catch((error: Error) => {
    loggerGet().error(`Error reading BIOS directory ${biosPath}: ${error.message}`)
    return []
  })
}

/** The first of the file's possible names that exists in the folder, whose own entries are `names`. */
export async function biosFileFind(
  biosPath: string,
  names: string[],
  { fileName, alternateNames = [] }: Pick<BiosFileRequirement, 'fileName' | 'alternateNames'>,
): Promise<string | undefined> {
  for (const name of [fileName, ...alternateNames]) {
    const lowered = name.toLowerCase()
    const own = names.includes(name) ? name : names.find((entry) => entry.toLowerCase() === lowered)
    const found = own ?? name // A name with a folder in it is none of the entries.
    if (await pathExists(join(biosPath, found))) return found
  }
}
