import type { SystemCodeType } from '../../common/enumerations'
import type { System, SystemFile } from '../../common/records'
import { apiListOrThrow, type ServiceAnswer } from '../../common/serviceAnswer'
import { BIOS_REQUIREMENTS } from '../../common/systems/biosRequirements'
import type { JobServices } from '../jobs/executions/JobExecution'

/**
 * Puts the BIOS files of these systems into the folder, and fails when one is missing that games need. Returns how many
 * files were fetched and unpacked.
 */
export async function biosBootstrapForSupportedSystems(
  jobId: string,
  biosFolder: string,
  systemCodes: SystemCodeType[],
  services: JobServices,
): Promise<number> {
  const biosPath = biosFolder.trim()
  if (!biosPath) return 0
  const failures: Error[] = []
  let count = 0
  // One system after another, as all write into the same folder. The first failure is thrown after the last system.
  for (const systemCode of new Set(systemCodes))
    try {
      if (await isBiosNeeded(systemCode, services))
        count += await systemFilesPlace(jobId, biosPath, systemCode, services)
    } catch (error) {
      failures.push(error as Error)
    }
  if (failures.length) throw failures[0]
  return count
}

async function isBiosNeeded(systemCode: SystemCodeType, { vantor }: JobServices): Promise<boolean> {
  if (!BIOS_REQUIREMENTS[systemCode]) return false
  // When the service refuses, it is unknown whether the system needs BIOS files: fetch them.
  const { biosRequired, bios_required } = ((await vantor.systemGet(systemCode)) ?? {}) as Partial<System>
  const value: unknown = biosRequired ?? bios_required
  return value === undefined || Boolean(Number(value))
}

async function systemFilesPlace(
  jobId: string,
  biosPath: string,
  systemCode: SystemCodeType,
  { vantor, workers }: JobServices,
): Promise<number> {
  const answer = (await vantor.systemFilesGet(systemCode)) as ServiceAnswer<SystemFile[]>
  const files = apiListOrThrow(answer, `BIOS files of ${systemCode} are not known`)
  const {
    success,
    downloaded,
    extracted,
    missingRequired,
    error = '',
  } = await workers.launchPreflightBios({
    id: jobId,
    biosPath,
    systemFiles: files.map(({ id, url, file, fileExtension }) => ({ id, url, file, fileExtension })),
    requiredFiles: BIOS_REQUIREMENTS[systemCode]!.files.map(
      ({ fileName, required, alternateNames = [], noExtract }) => ({
        fileName,
        required,
        alternateNames,
        noExtract,
      }),
    ),
  })
  if (success) return downloaded + extracted
  const missing = missingRequired.length ? ` Missing: ${missingRequired.join(', ')}.` : ''
  throw new Error(`BIOS install failed for ${systemCode}.${missing} ${error}`.trim())
}
