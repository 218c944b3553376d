import type { UsageEvent } from '../records'
import type { ServiceAnswer } from '../service/failure'

export interface BaseCalls {
  computerNameGet(): Promise<string>
  eventCreate(event: UsageEvent): Promise<ServiceAnswer<unknown>>
}
