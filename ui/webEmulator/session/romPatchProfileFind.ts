import type { UserFile } from '../../../common/records'
import { serviceAnswerOrThrow } from '../../../common/serviceAnswer'
import { delay } from '../runtime/delay'
import type { RomPatchProfile } from '../runtime/romPatching'

/** By RetroAchievements id. */
export type RomPatchProfiles = Partial<Record<number, RomPatchProfile>>

const LOOKUP_LIMIT_MS = 5000

/**
 * The patch profile of the file's game. Null for most games, and when the service does not tell in time which game it is:
 * the game then starts unpatched.
 */
export async function romPatchProfileFind(
  profiles: RomPatchProfiles,
  { fileHash, systemCode }: Pick<UserFile, 'fileHash' | 'systemCode'>,
): Promise<RomPatchProfile | null> {
  if (!fileHash || !Object.values(profiles).some((profile) => profile?.systemCode === systemCode)) return null
  const raGameIdGet = async () => serviceAnswerOrThrow(await ipc.apiVantor.raHashLookup(fileHash))?.raGame?.raGameId
  try {
    const raGameId = await Promise.race([raGameIdGet(), delay(LOOKUP_LIMIT_MS)])
    return (typeof raGameId === 'number' && profiles[raGameId]) || null
  } catch (error) {
    console.warn('[WebSession] The game of the file is not known, so its ROM is not patched:', error)
    return null
  }
}
