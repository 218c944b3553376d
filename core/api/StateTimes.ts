// When the states in the cloud were taken, by this computer's clock. The service's clock can be minutes away from it, and
// the automatic states on this computer have only the local time.
import { join } from 'node:path'
import type { Id } from '../../common/records'
import { StoreFile } from '../stores/StoreFile'
import { loggerGet } from '../system/LoggerApi'

/** Older ones are far from everything that they are compared with: the service's time does for them. */
const KEPT_MAX = 1000

export class StateTimes {
  private readonly file: StoreFile

  constructor(userDataFolder: string) {
    this.file = new StoreFile(join(userDataFolder, 'state-times.json'))
  }

  /** Never throws: the state itself has been stored. */
  note(stateId: Id, time: number) {
    const times = new Map(this.file.keys.map((id) => [id, this.timeOf(id) ?? 0]))
    const kept = [...times.set(stateId, time)].sort(([, one], [, other]) => other - one).slice(0, KEPT_MAX)
    try {
      this.file.setAll(Object.fromEntries(kept))
    } catch (error) {
      loggerGet().warn(`The time of a save state cannot be noted: ${(error as Error).message}`)
    }
  }

  timeOf(stateId: Id): number | undefined {
    const time = this.file.get(stateId)
    return typeof time === 'number' ? time : undefined
  }
}
