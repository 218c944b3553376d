import { JobStatus, JobType } from '../../../common/enumerations'
import type { Job } from '../../../common/records'

const WORD_BY_STAGE: Readonly<Record<string, string | undefined>> = {
  download: 'Downloading',
  extract: 'Extracting',
  matching: 'Matching',
  scanning: 'Scanning',
  verify: 'Verifying',
}

const WORD_BY_TYPE: Partial<Record<JobType, string>> = {
  [JobType.EMULATOR_INSTALL]: 'Installing',
  [JobType.EMULATOR_CORE_INSTALL]: 'Installing',
  [JobType.EMULATOR_UNINSTALL]: 'Uninstalling',
  [JobType.EMULATOR_CORE_UNINSTALL]: 'Uninstalling',
  [JobType.SYSTEM_GAMES_MATCH]: 'Matching',
  [JobType.SYSTEM_GAMES_SCAN]: 'Scanning',
  [JobType.GAME_RELATED_GENERATE]: 'Generating',
}

export function progressStageText(stage: string | undefined): string | undefined {
  const name = stage?.toLowerCase() ?? ''
  return Object.hasOwn(WORD_BY_STAGE, name) ? WORD_BY_STAGE[name] : undefined
}

export function jobStatusText({ status, type }: Pick<Job, 'status' | 'type'>, stage?: string): string {
  if (status !== JobStatus.RUNNING) return 'Queued'
  return progressStageText(stage) ?? WORD_BY_TYPE[type] ?? 'Processing'
}

/** What the job is about: a system, an emulator or a game. */
export function jobContextLabel({ systemCode, options = {} }: Pick<Job, 'systemCode' | 'options'>): string | undefined {
  const { core, emulator, userEmulator, userEmulatorCore, gameTitle, gameId } = options
  const labels = [
    systemCode,
    core?.title,
    emulator?.title,
    userEmulator?.emulator?.title,
    userEmulatorCore?.emulatorCore?.title,
    gameTitle,
    gameId,
  ]
  return labels.find((label) => label) ?? undefined
}
