/*
 * Goes through the system files one after the other, lets `systemFilePlace` download or unpack
 * each, and adds up its counts. Then it looks for every required file and reports the progress of
 * that check. Missing files end up in the result, while a failed download or archive rejects the
 * whole job.
 */
import { readdir } from 'node:fs/promises'
import { biosFileFind } from '../../core/files/biosFilesCheck'
import { systemFilePlace } from '../../core/launch/bios/systemFilePlace'
import { logger } from '../protocol/logger'
import { percentSenderCreate } from '../protocol/progressSender'
import type { BiosPreflightInput, BiosPreflightResult, BiosWantedFile } from '../protocol/WorkerJobs'

/** Downloads a system's BIOS files into the folder, and checks whether all required ones are there. */
export async function biosFilesEnsure(input: BiosPreflightInput): Promise<BiosPreflightResult> {
  const { id, biosPath, systemFiles, requiredFiles } = input
  const needed = requiredFiles.filter(({ required }) => required)
  const isMissing = async (file: BiosWantedFile) => {
    // The folder is read anew each time, because placing a file changes it. One that cannot be
    // read counts as empty.
    const names = await readdir(biosPath).catch(() => [])
    return !(await biosFileFind(biosPath, names, file))
  }
  const isAnyMissing = async () => (await Promise.all(needed.map(isMissing))).includes(true)

  let [downloaded, extracted] = [0, 0]
  for (const file of systemFiles) {
    const placed = await systemFilePlace(file, {
      biosPath,
      wantedFiles: requiredFiles,
      isUnpackedAgain: isAnyMissing,
      onProgress: (stage, percent) => percentSenderCreate(id, stage)(percent),
    })
    downloaded += placed.downloaded
    extracted += placed.extracted
    if (placed.extracted) logger.info(`[launchPreflightBios] extracted zip file="${file.file}"`)
  }

  const missingRequired: string[] = []
  const percentSend = percentSenderCreate(id, 'verify')
  const total = needed.length
  // Without required files the loop below never runs, so the end is reported here, which also
  // avoids dividing by 0.
  if (!total) percentSend(100, { current: 0, total })
  for (const [index, file] of needed.entries()) {
    if (await isMissing(file)) missingRequired.push(file.fileName)
    const current = index + 1
    // Three files give 33, 67 and 100.
    percentSend(Math.round((current / total) * 100), { current, total })
  }
  const error = missingRequired.length ? `Missing required BIOS files: ${missingRequired.join(', ')}` : undefined
  return { success: !error, downloaded, extracted, missingRequired, error }
}
