// A challenge is played on the very ROM that it was made with, and everybody gets the same game: no cheats, no
// patches, no achievements and no way back in time.
import { romHashClean } from '../../../common/challenges/romHashes'
import type { Id, LaunchSession, RetroarchConfig, UserFile, UserGame } from '../../../common/records'

/** The ROM that a challenge wants, as the address names it. */
export interface ChallengeRom {
  romHash: string | null
  raGameId: number | null
}

/** All that a launch does in another way when it is for a challenge. */
export interface LaunchKind {
  isChallenge: boolean
  /** The file to run, if the player has it. */
  fileFind(userGame: UserGame, fileId: Id, rom: ChallengeRom): Promise<UserFile | undefined>
  /** The player may have chosen another emulator for the file, but a challenge always runs in the window. */
  launcherGet: 'getLauncherForUserFile' | 'getWebLauncherForUserFile'
  sessionChange(session: LaunchSession): LaunchSession
  /** Goes over the settings of the launch. */
  retroarchConfig: RetroarchConfig
  /** The game gets the player's saves and states, and writes them. */
  hasSaves: boolean
  /** Trackers keep their data of the game. */
  hasTrackers: boolean
  /** Before the core draws its first picture: the player sees nothing but the challenge's own start. */
  startsPaused: boolean
}

const CHALLENGE_ROM_MISSING = 'No file on this computer matches the challenge ROM.'

/** The core starts silent: the challenge turns the sound on when its first run begins. */
const CHALLENGE_CONFIG: RetroarchConfig = {
  cheevos_enable: false,
  cheevos_hardcore_mode_enable: false,
  rewind_enable: false,
  replay_auto_index: false,
  replay_slot: 0,
  savestate_auto_load: false,
  savestate_auto_save: false,
  cheat_enable: false,
  apply_cheats_after_load: false,
  input_menu_toggle: 'nul',
  audio_volume: -80,
}
const CHEATS_FOLDER = '/cheats/'

/** The player's file that holds the ROM: the routed one if it fits, else another file of the same game. */
export async function challengeFileFind(
  { userFiles, systemCode }: UserGame,
  fileId: Id,
  rom: ChallengeRom,
): Promise<UserFile | undefined> {
  const routed = userFiles.find(({ id }) => id === fileId)
  if (!rom.romHash) return routed
  const files = routed ? [routed, ...userFiles] : userFiles
  const fileWith = (hashes: string[]) =>
    files.find(({ fileHash }) => fileHash && hashes.includes(romHashClean(fileHash)))
  const exact = fileWith([romHashClean(rom.romHash)])
  if (exact) return exact

  const accepted = [romHashClean(rom.romHash), ...(await otherHashesGet(rom))]
  const found = fileWith(accepted)
  if (found) return found
  // The service may not know the file's hash yet.
  const hash = routed?.path ? romHashClean((await ipc.apiRetroAchieve.hashFile(routed.path, systemCode)).hash) : ''
  if (!routed || !accepted.includes(hash)) throw new Error(CHALLENGE_ROM_MISSING)
  return { ...routed, fileHash: hash }
}

/** Hashes of other files that hold the same ROM. */
async function otherHashesGet({ romHash, raGameId }: ChallengeRom): Promise<string[]> {
  try {
    const query = { ...(romHash && { romHash }), ...(raGameId && { raGameId }) }
    return (await ipc.apiChallenges.romHashesGet(query)).hashes.map(romHashClean).filter(Boolean)
  } catch (error) {
    console.warn('[Challenge] Other hashes of the ROM are not known:', error)
    return []
  }
}

/** The launch without the player's cheats and patches. */
function challengeSessionOf(session: LaunchSession): LaunchSession {
  const { vfsHydrate, vfsInlineWrites = [] } = session.web.webEmulatorAddons ?? {}
  return {
    ...session,
    web: {
      ...session.web,
      webEmulatorAddons: {
        vfsHydrate,
        vfsInlineWrites: vfsInlineWrites.filter(({ fsPath }) => !fsPath.includes(CHEATS_FOLDER)),
      },
    },
  }
}

export const PLAYER_LAUNCH: LaunchKind = {
  isChallenge: false,
  fileFind: async ({ userFiles }, fileId) => userFiles.find(({ id }) => id === fileId),
  launcherGet: 'getLauncherForUserFile',
  sessionChange: (session) => session,
  retroarchConfig: {},
  hasSaves: true,
  hasTrackers: true,
  startsPaused: false,
}

export const CHALLENGE_LAUNCH: LaunchKind = {
  isChallenge: true,
  fileFind: challengeFileFind,
  launcherGet: 'getWebLauncherForUserFile',
  sessionChange: challengeSessionOf,
  retroarchConfig: CHALLENGE_CONFIG,
  hasSaves: false,
  hasTrackers: false,
  startsPaused: true,
}
