import type { UserFile } from '../../../common/records'
import { serviceAnswerOrThrow } from '../../../common/serviceAnswer'
import { delay } from '../runtime/delay'
import type { RomPatchProfile } from '../runtime/romPatching'

/** By RetroAchievements id. */
export type RomPatchProfiles = Partial<Record<number, RomPatchProfile>>

export interface RomPatchSearch {
  /** All profiles of the file's console. */
  candidates: RomPatchProfile[]
  /** The one of the file's game. Null when it has none, or when the service does not tell in time which game it is. */
  found: Promise<RomPatchProfile | null>
}

/** Null for a file that no profile can be found for. */
export function romPatchSearchStart(
  profiles: RomPatchProfiles,
  { fileHash, systemCode }: Pick<UserFile, 'fileHash' | 'systemCode'>,
): RomPatchSearch | null {
  const candidates = Object.values(profiles).flatMap((profile) => (profile?.systemCode === systemCode ? [profile] : []))
  return fileHash && candidates.length ? { candidates, found: romPatchProfileFind(profiles, fileHash) } : null
}

const LOOKUP_LIMIT_MS = 4000
/** After a look-up in vain, the next ones of this time are short: the player waits for his game. */
const SILENCE_KNOWN_MS = 60_000
const SILENT_LIMIT_MS = 300
let silentUntil = 0

async function romPatchProfileFind(profiles: RomPatchProfiles, fileHash: string): Promise<RomPatchProfile | null> {
  const lookup = async () => serviceAnswerOrThrow(await ipc.apiVantor.raHashLookup(fileHash))?.raGame?.raGameId ?? null
  const isSilent = Date.now() < silentUntil
  try {
    const raGameId = await Promise.race([lookup(), delay(isSilent ? SILENT_LIMIT_MS : LOOKUP_LIMIT_MS)])
    if (raGameId !== undefined) silentUntil = 0
    else if (!isSilent) silentUntil = Date.now() + SILENCE_KNOWN_MS
    return (typeof raGameId === 'number' && profiles[raGameId]) || null
  } catch (error) {
    console.warn('[WebSession] The game of the file is not known, so its ROM is not patched:', error)
    return null
  }
}
