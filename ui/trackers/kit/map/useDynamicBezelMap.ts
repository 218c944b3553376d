import { useEffect, useState } from 'react'
import type { DynamicBezelMap, Id } from '../../../../common/records'

/** A failed call and a game without a map are the same for a tracker: it draws none. */
async function mapGet(query: { gameId: Id; regionKey?: string }): Promise<DynamicBezelMap | null> {
  const answer = await ipc.apiVantor.dynamicBezelMapResolveGet(query).catch(() => null)
  return answer && 'id' in answer && answer.id ? (answer as DynamicBezelMap) : null
}

/** The map of the region; the game's general one where the region has none. */
export async function resolveDynamicBezelMap(gameId: Id, regionKey: string | null): Promise<DynamicBezelMap | null> {
  return ((regionKey || null) && (await mapGet({ gameId, regionKey: regionKey! }))) || mapGet({ gameId })
}

interface DynamicMapOptions {
  gameId: Id | null | undefined
  regionKey?: string | null
  enabled?: boolean
}

/** On the way into another region, the last map stays until the next one has come. */
export function useDynamicBezelMap({ gameId, regionKey = null, enabled = true }: DynamicMapOptions) {
  const [loaded, setLoaded] = useState<{ key: string; map: DynamicBezelMap | null }>()
  const key = enabled && gameId ? `${gameId} ${regionKey ?? ''}` : null
  useEffect(() => {
    if (key === null) return setLoaded(undefined)
    let isCurrent = true
    void resolveDynamicBezelMap(gameId!, regionKey).then((map) => isCurrent && setLoaded({ key, map }))
    return () => {
      isCurrent = false
    }
  }, [key, gameId, regionKey])
  return { map: (key !== null && loaded?.map) || null, loading: key !== null && loaded?.key !== key }
}
