import pLimit from 'p-limit'
import type { ServiceOf } from '../../common/channel/ChannelCalls'
import type { RetroAchieveCalls, RomHashAnswer } from '../../common/channel/retroAchieve'
import type { SystemCodeType } from '../../common/enumerations'
import type { WorkerInput, WorkerResult } from '../../workers/protocol/WorkerJobs'
import { RA_HASH_ENABLED_SYSTEMS, SYSTEM_TO_RA_CONSOLE } from '../../workers/readers/raConsoles'
import { loggerGet } from '../system/LoggerApi'

// Each hash takes a worker thread and holds the whole game in memory, and a screen may ask for a hundred at once.
const HASHES_AT_ONCE = 2

/** The hash of a single game file, for screens that look for the one a challenge was made with. */
export class RetroAchieveApi implements ServiceOf<RetroAchieveCalls> {
  private readonly limit = pLimit(HASHES_AT_ONCE)

  constructor(
    private readonly romFileHash: (input: WorkerInput<'romFileHash'>) => Promise<WorkerResult<'romFileHash'>>,
  ) {}

  async hashFile(path: string, systemCode: SystemCodeType): Promise<RomHashAnswer> {
    const raConsoleId = SYSTEM_TO_RA_CONSOLE[systemCode]
    if (!raConsoleId) {
      return { hash: null, raConsoleId: null, error: `No RA console mapping for system: ${systemCode}` }
    }
    try {
      const { hash, error } = await this.limit(() => this.romFileHash({ path, systemCode }))
      if (error) throw new Error(error)
      loggerGet().info(`[RA Hash] ${systemCode} (console ${raConsoleId}) | ${path} => ${hash}`)
      return { hash, raConsoleId }
    } catch (error) {
      const { message } = error as Error
      loggerGet().error(`[RA Hash] Error hashing ${path}: ${message}`)
      return { hash: null, raConsoleId, error: message }
    }
  }

  supportedSystems(): SystemCodeType[] {
    return Object.keys(SYSTEM_TO_RA_CONSOLE) as SystemCodeType[]
  }

  /** Whether the system's files get their hash while their folder is scanned. */
  isSupported(systemCode: SystemCodeType): boolean {
    return RA_HASH_ENABLED_SYSTEMS.has(systemCode)
  }
}
