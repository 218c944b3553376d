// Finds the player's copies of the game files that challenges were made with.
import { challengeRomHashes, romHashClean } from '../../../common/challenges/romHashes'
import type { SystemCodeType } from '../../../common/enumerations'
import type { Challenge, ChallengeSet, Id, UserFile } from '../../../common/records'
import { serviceAnswerOrThrow } from '../../../common/serviceAnswer'
import { accountGuard, accountStoreRegister } from '../account/accountStores'
import { userGameLoad } from '../gameDetails/gameRecords'
import { orderUserFiles } from '../games/orderUserFiles'
import { ipcErrorMessage } from '../loader/channelErrors'
import { keyedLoaderCreate } from '../loader/keyedLoader'
import { uiLogAdd } from '../log/uiLog'

/** A game file that a challenge needs. */
export interface ChallengeRom {
  gameId: Id
  systemCode: SystemCodeType
  /** The hash of the very file, then those of other revisions of the game. */
  hashes: string[]
}

interface ChallengeRomFile {
  /** Null: no file on this computer is the one that is needed. */
  userFileId: Id | null
  /** There is another revision of the game. It plays no challenge, as the starting state would not fit. */
  isWrongRevision: boolean
}

export const challengeRomOf = (challenge: Challenge): ChallengeRom => ({
  gameId: challenge.gameId,
  systemCode: challenge.systemCode,
  hashes: challengeRomHashes(challenge),
})

const userGameLoader = keyedLoaderCreate('[ChallengeFileResolver] Game not loaded', userGameLoad)

/** The file on this computer that plays the challenges of a ROM. */
export const challengeRomFileLoader = keyedLoaderCreate(
  '[ChallengeFileResolver] Files not looked up',
  async ({ gameId, systemCode, hashes }: ChallengeRom): Promise<ChallengeRomFile> => {
    // Asks anew, for the player may have added the file since, but once for all that ask at the same time.
    const userGame = await userGameLoader.load(gameId, { maxAgeMs: 0 })
    const files = orderUserFiles(userGame?.userFiles, userGame?.defaultUserFileId)
    const fileHashes = await Promise.all(files.map((file) => userFileHashOnce(file, systemCode)))
    const file = files[fileHashes.findIndex((hash) => hash !== null && hash === hashes[0])]
    const isWrongRevision = !file && fileHashes.some((hash) => hash !== null && hashes.includes(hash))
    return { userFileId: file?.id ?? null, isWrongRevision }
  },
)

/** Hashes that were worked out here, by file id. One that could not be is tried again. */
const hashesHeld = new Map<Id, Promise<string | null>>()
accountStoreRegister(() => hashesHeld.clear())

function userFileHashOnce(file: UserFile, systemCode: SystemCodeType): Promise<string | null> {
  const known = romHashClean(file.fileHash)
  if (known || !file.path) return Promise.resolve(known || null)
  const held = hashesHeld.get(file.id)
  if (held) return held
  const hash = userFileHash(file, systemCode)
  hashesHeld.set(file.id, hash)
  void hash.then((found) => {
    if (found === null && hashesHeld.get(file.id) === hash) hashesHeld.delete(file.id)
  })
  return hash
}

async function userFileHash({ id, path }: UserFile, systemCode: SystemCodeType): Promise<string | null> {
  const isCurrentAccount = accountGuard()
  const failureLog = (step: string, reason: string) =>
    uiLogAdd('error', `[ChallengeFileResolver] ${step} failed fileId=${id}: ${reason}`)
  try {
    const answer = await ipc.apiRetroAchieve.hashFile(path, systemCode)
    if (answer.error) failureLog('hash', answer.error)
    const fileHash = romHashClean(answer.hash)
    if (!fileHash) return null
    if (isCurrentAccount())
      userFileHashStore(id, fileHash).catch((error) => failureLog('hash persistence', ipcErrorMessage(error)))
    return fileHash
  } catch (error) {
    failureLog('hash', ipcErrorMessage(error))
    return null
  }
}

async function userFileHashStore(userFileId: Id, fileHash: string): Promise<void> {
  serviceAnswerOrThrow(await ipc.apiVantor.userFileUpdate(userFileId, { fileHash }))
}

type ChallengeSetFiles = Pick<ChallengeSet, 'romHashToUserFileId' | 'missingRomHashes' | 'wrongRevisionRomHashes'>

/** What the files found mean for a set. Undefined while one of its ROMs has not been looked for. */
export function challengeSetFiles(
  challenges: Challenge[],
  fileOf: (rom: ChallengeRom) => ChallengeRomFile | undefined,
): ChallengeSetFiles | undefined {
  const romHashToUserFileId: Record<string, Id> = {}
  const missing = new Set<string>()
  const wrongRevision = new Set<string>()
  for (const challenge of challenges) {
    const rom = challengeRomOf(challenge)
    const file = fileOf(rom)
    if (!file) return undefined
    const hash = romHashClean(challenge.romHash)
    if (file.userFileId) romHashToUserFileId[hash] = file.userFileId
    else missing.add(hash)
    if (file.isWrongRevision) wrongRevision.add(hash)
  }
  const isMissing = (hash: string) => !(hash in romHashToUserFileId)
  return {
    romHashToUserFileId,
    missingRomHashes: [...missing].filter(isMissing),
    wrongRevisionRomHashes: [...wrongRevision].filter(isMissing),
  }
}
