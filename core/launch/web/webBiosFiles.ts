// Which BIOS files a web core gets. The page downloads them from the service, so the player's own folders play no part.
import type { SystemCodeType } from '../../../common/enumerations'
import type { LaunchSessionBiosFile, System, SystemFile } from '../../../common/records'
import { apiListOrThrow, isServiceFailure, type ServiceAnswer } from '../../../common/serviceAnswer'
import { BIOS_REQUIREMENTS } from '../../../common/systems/biosRequirements'
import type { VantorApi } from '../../api/VantorApi'
import { loggerGet } from '../../system/LoggerApi'

/** Games on cards need no BIOS; the others bring what they need themselves. */
const SYSTEMS_WITHOUT: readonly SystemCodeType[] = ['PCE', 'SUPERGRAFX', 'WII', 'PSP']

const nameOf = (name: string) => name.trim().toLowerCase()
const isZip = ({ file, fileExtension }: SystemFile) =>
  nameOf(fileExtension ?? '') === 'zip' || nameOf(file).endsWith('.zip')

/** Raises an error when a file is missing that no game of the system starts without. */
export async function webBiosFilesGet(
  apiVantor: Pick<VantorApi, 'systemGet' | 'systemFilesGet'>,
  systemCode: SystemCodeType,
): Promise<LaunchSessionBiosFile[]> {
  const requirement = BIOS_REQUIREMENTS[systemCode]
  if (!requirement || SYSTEMS_WITHOUT.includes(systemCode)) return []
  const [system, answer] = await Promise.all([apiVantor.systemGet(systemCode), apiVantor.systemFilesGet(systemCode)])
  if (!isBiosRequired(system)) return []
  const systemFiles = apiListOrThrow(answer, `The BIOS files for ${systemCode} could not be read`)
  const zips = systemFiles.filter(isZip)
  const missing: string[] = []
  const found = requirement.files
    .filter(({ fileName }) => !/[\\/]/.test(fileName))
    .flatMap(({ fileName, alternateNames = [], required, noExtract = false }) => {
      const names = [fileName, ...alternateNames].map(nameOf)
      const file = systemFiles.find((candidate) => names.includes(nameOf(candidate.file)))
      if (file?.url) return [{ fileName, fileContent: file.url, noExtract }]
      // A single archive holds them all.
      if (!noExtract && zips.length === 1 && zips[0].url)
        return [{ fileName: zips[0].file.trim() || 'bios.zip', fileContent: zips[0].url, noExtract: false }]
      if (required) missing.push(fileName)
      return []
    })
  // Names only: the addresses are signed.
  const names = found.map(({ fileName }) => fileName).join(', ')
  loggerGet().info(
    `[WEB][bios] system=${systemCode} files=${names || '<none>'} missing=${missing.join(', ') || '<none>'}`,
  )
  if (missing.length) throw new Error(`Missing required BIOS files for ${systemCode}: ${missing.join(', ')}`)
  return found
}

/** A system that could not be read, or says nothing, may need them. */
function isBiosRequired(answer: ServiceAnswer<System>): boolean {
  const system = isServiceFailure(answer) ? null : answer
  const flag = system?.biosRequired !== undefined ? system.biosRequired : system?.bios_required
  return flag === undefined || Boolean(Number(flag))
}
