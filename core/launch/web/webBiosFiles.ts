// Chooses the BIOS files of a web core. The page downloads them from the service; BIOS folders on this computer are not
// used.
import type { SystemCodeType } from '../../../common/enumerations'
import type { LaunchSessionBiosFile, System, SystemFile } from '../../../common/records'
import { apiListOrThrow, isServiceFailure, type ServiceAnswer } from '../../../common/serviceAnswer'
import { BIOS_REQUIREMENTS, type BiosRequirement } from '../../../common/systems/biosRequirements'
import type { VantorApi } from '../../api/VantorApi'
import { loggerGet } from '../../system/LoggerApi'

/** Systems whose web cores start without a BIOS file. */
const SYSTEMS_WITHOUT: readonly SystemCodeType[] = ['PCE', 'SUPERGRAFX', 'WII', 'PSP']

const nameOf = (name: string) => name.trim().toLowerCase()
const isZip = ({ file, fileExtension }: SystemFile) =>
  nameOf(fileExtension ?? '') === 'zip' || nameOf(file).endsWith('.zip')

/** Throws when a BIOS file is missing that every game of the system needs. */
export async function webBiosFilesGet(
  apiVantor: Pick<VantorApi, 'systemGet' | 'systemFilesGet'>,
  systemCode: SystemCodeType,
): Promise<LaunchSessionBiosFile[]> {
  const requirement = BIOS_REQUIREMENTS[systemCode]
  if (!requirement || SYSTEMS_WITHOUT.includes(systemCode)) return []
  const [system, answer] = await Promise.all([apiVantor.systemGet(systemCode), apiVantor.systemFilesGet(systemCode)])
  if (!isBiosRequired(system)) return []
  const systemFiles = systemFilesOf(answer, requirement)
  const zips = systemFiles.filter(isZip)
  const missing: string[] = []
  const found = requirement.files
    .filter(({ fileName }) => !/[\\/]/.test(fileName))
    .flatMap(({ fileName, alternateNames = [], required, noExtract = false }) => {
      const names = [fileName, ...alternateNames].map(nameOf)
      const file = systemFiles.find((candidate) => names.includes(nameOf(candidate.file)))
      if (file?.url) return [{ fileName, fileContent: file.url, noExtract, required }]
      // One archive holds all BIOS files of the system.
      if (!noExtract && zips.length === 1 && zips[0].url)
        return [{ fileName: zips[0].file.trim() || 'bios.zip', fileContent: zips[0].url, noExtract: false, required }]
      if (required) missing.push(fileName)
      return []
    })
  // The message lists names only: the addresses are signed.
  const names = found.map(({ fileName }) => fileName).join(', ')
  loggerGet().info(
    `[WEB][bios] system=${systemCode} files=${names || '<none>'} missing=${missing.join(', ') || '<none>'}`,
  )
  if (missing.length) throw new Error(`Missing required BIOS files for ${systemCode}: ${missing.join(', ')}`)
  return found
}

/** Without an answer a game starts that needs none of the files. */
function systemFilesOf(answer: ServiceAnswer<SystemFile[]>, { systemCode, files }: BiosRequirement): SystemFile[] {
  try {
    return apiListOrThrow(answer, `The BIOS files for ${systemCode} could not be read`)
  } catch (error) {
    if (files.some(({ required }) => required)) throw error
    loggerGet().warn(`[WEB][bios] system=${systemCode} starts without: ${(error as Error).message}`)
    return []
  }
}

/** An unknown system may need BIOS files, so the answer is true when the service does not tell. */
function isBiosRequired(answer: ServiceAnswer<System>): boolean {
  const { biosRequired, bios_required } = (isServiceFailure(answer) ? null : answer) ?? {}
  const flags = [biosRequired, bios_required].filter((flag) => flag !== undefined)
  return flags.length === 0 || flags.some((flag) => Boolean(Number(flag)))
}
