import { CACHE, type Content } from '../http/contentSend'
import type { StoredTrack } from '../store/communityKinds'
import { tuneCreate } from './tuneCreate'

/** How many rendered tracks are cached: browsers request a track in many small ranges. */
const KEPT = 6
const kept = new Map<string, Buffer>()

export function trackSound({ id, duration }: StoredTrack): Content {
  const bytes = kept.get(id) ?? tuneCreate(id, duration)
  kept.delete(id)
  kept.set(id, bytes)
  if (kept.size > KEPT) kept.delete(kept.keys().next().value!)
  return { bytes, mime: 'audio/wav', headers: CACHE }
}
