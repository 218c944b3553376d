import type { UsageEvent } from '../records'
import type { ServiceAnswer } from '../serviceAnswer'

export interface BaseCalls {
  computerNameGet(): Promise<string>
  eventCreate(event: UsageEvent): Promise<ServiceAnswer<unknown>>
}
