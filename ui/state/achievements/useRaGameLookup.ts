import type { RaLookup } from '../../../common/records'
import { keyedLoaderCreate } from '../loader/keyedLoader'
import { useLoaded } from '../loader/useLoaded'
import { raAnswerOrThrow } from './raAnswer'

type LookupKey = { hash: string } | { raGameId: number }

const NOT_FOUND: RaLookup = { pendingHydration: false, raGame: null, achievements: [] }
const LOOKUP_FAILED = 'Could not load RetroAchievements game lookup.'
/** Longer than usual, because the service has to read the whole game from the RetroAchievements site first. */
const HYDRATION_LIMIT_MS = 60_000
const ONCE = { maxAgeMs: Number.POSITIVE_INFINITY }

/** What RetroAchievements knows of a game. */
export const raGameLookupLoader = keyedLoaderCreate('[RaGameLookup] Not looked up', async (key: LookupKey) => {
  const request = 'hash' in key ? ipc.apiVantor.raHashLookup(key.hash) : ipc.apiVantor.raGameLookup(key.raGameId)
  return (await raAnswerOrThrow(request, LOOKUP_FAILED)) ?? NOT_FOUND
})

/** The same lookup after the service has fetched missing data from the RetroAchievements site. */
const hydrationLoader = keyedLoaderCreate('[RaGameLookup] Not completed', async (key: LookupKey) => {
  const request = 'hash' in key ? ipc.apiVantor.raHashHydrate(key.hash) : ipc.apiVantor.raGameHydrate(key.raGameId)
  return (await raAnswerOrThrow(request, LOOKUP_FAILED, HYDRATION_LIMIT_MS))?.payload ?? null
})

export interface RaGameLookup {
  /** Missing until the service has answered. Its `raGame` is null when RetroAchievements does not know the game. */
  data?: RaLookup
  isLoading: boolean
  /** The service is still fetching the rest of the data. */
  isHydrating: boolean
}

/**
 * The RetroAchievements game of a game file: by the file's hash, else by the id that the catalogue has for the game.
 */
export function useRaGameLookup(romHash: string | null | undefined, raGameId?: number | null): RaGameLookup {
  const byHash = useLookup(romHash ? { hash: romHash } : null)
  const isIdNeeded = !romHash || (byHash.data && !byHash.data.raGame)
  const byId = useLookup(raGameId && isIdNeeded ? { raGameId } : null)
  return {
    data: byHash.data?.raGame ? byHash.data : (byId.data ?? byHash.data),
    isLoading: byHash.isLoading || byId.isLoading,
    isHydrating: byHash.isHydrating || byId.isHydrating,
  }
}

function useLookup(key: LookupKey | null): RaGameLookup {
  const { value, error } = useLoaded(raGameLookupLoader, key, ONCE)
  const isAnswered = value !== undefined || error !== undefined
  const { value: complete, isLoading: isHydrating } = useLoaded(
    hydrationLoader,
    value?.pendingHydration ? key : null,
    ONCE,
  )
  const data = key && isAnswered ? (complete ?? value ?? NOT_FOUND) : undefined
  return { data, isLoading: key !== null && !isAnswered, isHydrating }
}

/** A RetroAchievements id from whatever an address or a record holds; null when it is none. */
export function raGameIdParse(value: unknown): number | null {
  const raGameId = Number(value ?? 0)
  return Number.isFinite(raGameId) && raGameId > 0 ? raGameId : null
}
