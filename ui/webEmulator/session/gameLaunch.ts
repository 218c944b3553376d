// Launches a file of the player's library.
import { OsType } from '../../../common/enumerations'
import type { Id, LaunchSession, LaunchSessionWeb, RetroarchConfig, UserFile, UserGame } from '../../../common/records'
import { serviceAnswerOrThrow } from '../../../common/serviceAnswer'
import type { PadRead } from '../../input/GamepadPoller'
import { emulatorsExpect } from '../../state/emulators/emulatorsLoad'
import { useUserEmulatorStore } from '../../state/emulators/UserEmulatorStore'
import { Corvane } from '../runtime/Corvane'
import { RuntimeFileSystem } from '../runtime/RuntimeFileSystem'
import type { ChallengeRom, LaunchKind } from './challengeLaunch'
import { controllerPortsGet, joypadConfigGet, remapFileRewrite } from './controllerPorts'
import { coreEndWatch } from './coreEndWatch'
import { coreOptionsGet } from './coreOptions'
import { coreOutputRead } from './coreOutput'
import { GameSaves } from './GameSaves'
import { gamePadsGet } from './gamePads'
import { biosFilesGet, fileAddress, fileFetch, GAME_FILE_MISSING, romFilesGet } from './launchFiles'
import { type RomPatchProfiles, romPatchSearchStart } from './romPatchSearch'
import { trackerSessionStart } from './trackerDataSync'

const CORE_MISSING = 'The emulator for this game could not be loaded. Install it again from the emulators page.'

export interface GameToLaunch {
  userGame: UserGame
  userFileId: Id
  /** The core draws on it. Each launch needs a new canvas. */
  canvas: HTMLCanvasElement | null
  romPatchProfiles: RomPatchProfiles
  kind: LaunchKind
  /** Only a challenge asks for a certain one. */
  rom: ChallengeRom
  signal: AbortSignal
  /** Whether the player's own music plays. */
  isMusicHeard(): boolean
  padsRead(): PadRead[]
  progressSet(progress: number, label: string): void
  /** The running core has ended by itself: it has crashed, or the player has quit in its own menu. */
  onCoreEnd(hasCrashed: boolean): void
}

export interface LaunchedGame {
  corvane: Corvane
  session: LaunchSession
  userFile: UserFile
  /** Null in a challenge, which neither gets the player's saves nor writes any. */
  saves: GameSaves | null
  coreOptionsAtStart: Record<string, string>
  /** The core's .wasm file. */
  coreBinary: Uint8Array<ArrayBuffer>
}

/** Throws an error whose text the player can read. */
export async function gameLaunch({
  userGame,
  userFileId,
  canvas,
  romPatchProfiles,
  kind,
  rom: romWanted,
  signal,
  isMusicHeard,
  padsRead,
  progressSet,
  onCoreEnd,
}: GameToLaunch): Promise<LaunchedGame> {
  progressSet(10, 'Resolving game and launcher...')
  if (!canvas) throw new Error('Game canvas not found')
  const userFile = await kind.fileFind(userGame, userFileId, romWanted)
  if (!userFile) throw new Error(GAME_FILE_MISSING)
  await emulatorsExpect()
  const launcher = useUserEmulatorStore.getState()[kind.launcherGet](userFile)
  if (!launcher) throw new Error(`No launcher resolved for ${userFile.systemCode}`)
  if (launcher.os !== OsType.WEB) throw new Error(`Resolved launcher is not WEB for ${userFile.systemCode}`)
  // Not awaited: the game starts without the trackers' data.
  if (kind.hasTrackers) void trackerSessionStart(userFile.id)

  progressSet(20, 'Preparing launch session...')
  const patchSearchStarted = romPatchSearchStart(romPatchProfiles, userFile)
  const session = kind.sessionChange(await ipc.apiEmulator.webLaunchSessionPrepare(userFile, launcher))
  const { web } = session
  const savesTaken = kind.hasSaves ? savesFileGet(web, userGame, userFile).then((file) => GameSaves.take(file)) : null
  // Handles an error that occurs before the promise is awaited below.
  savesTaken?.catch(() => {})

  // RetroAchievements can ban players who earn points in a changed game.
  const patchSearch = isHardcore(web) ? null : patchSearchStarted
  progressSet(35, 'Mounting game files...')
  await ipc.apiExpressServer.staticRouteAdd(web.romStaticPath, web.romDirectoryPath)
  progressSet(45, 'Mounting emulator core...')
  await ipc.apiExpressServer.staticRouteAdd(web.coreStaticPath, web.coreDirectoryPath)
  const base = await ipc.apiExpressServer.staticBaseGet()

  progressSet(55, 'Loading emulator...')
  const coreFile = (name: string) => fileFetch(fileAddress(base, web.coreStaticPath, name), CORE_MISSING, signal)
  const [coreScript, coreBinary, ports, rom, bios, saves] = await Promise.all([
    coreFile(web.coreJsFile),
    coreFile(web.coreWasmFile),
    controllerPortsGet(),
    romFilesGet(web, base, signal, patchSearch),
    biosFilesGet(web.biosFiles, signal),
    savesTaken,
  ])
  signal.throwIfAborted()
  canvas.style.cursor = web.hideMouseCursor ? 'none' : ''

  progressSet(60, 'Loading game data...')
  const print = coreOutputRead()
  let isRunning = false
  const endWatch = coreEndWatch(signal, (hasCrashed) => {
    if (!isRunning) return
    isRunning = false
    if (hasCrashed) saves?.crashNote()
    // Not at once: the core is still in the middle of a call.
    queueMicrotask(() => onCoreEnd(hasCrashed))
  })
  const corvane = await Corvane.prepare({
    element: canvas,
    core: { name: web.coreKey, js: coreScript, wasm: coreBinary },
    rom,
    bios,
    retroarchConfig: {
      ...web.retroarchConfig,
      ...sessionConfig(web),
      // Otherwise the game is heard over the player's music until the launch has finished.
      audio_mute_enable: isMusicHeard(),
      ...kind.retroarchConfig,
      ...joypadConfigGet(web, ports),
    },
    retroarchCoreConfig: web.retroarchCoreConfig,
    emscriptenModule: { print, printErr: print, ...endWatch },
    padsGet: () => gamePadsGet(padsRead(), ports),
    signal,
  })
  try {
    const files = corvane.getEmulator().fs
    for (const { dirName, fileName, content } of web.remapFiles)
      await files.writeFile(
        `${RuntimeFileSystem.configDirectory}/remaps/${dirName}/${fileName}`,
        new Blob([remapFileRewrite(content, ports)]),
      )
    await addonFilesWrite(files, web, base, signal)
    saves?.place(corvane)
    signal.throwIfAborted()
    await corvane.start()
    isRunning = true
    if (kind.startsPaused) corvane.pause()
    signal.throwIfAborted()
    return { corvane, session, userFile, saves, coreOptionsAtStart: coreOptionsGet(corvane), coreBinary }
  } catch (error) {
    corvane.exit()
    throw error
  }
}

const isHardcore = ({ retroarchConfig }: LaunchSessionWeb) => retroarchConfig.cheevos_hardcore_mode_enable === true

/** Rewinding is not allowed in hardcore mode. */
const sessionConfig = (web: LaunchSessionWeb): RetroarchConfig => ({
  rewind_enable: !isHardcore(web),
  rewind_granularity: 1,
  savestate_thumbnail_enable: true,
  log_verbosity: false,
})

/** All discs of a set share the save of the first one. */
async function savesFileGet({ multiDisc }: LaunchSessionWeb, userGame: UserGame, userFile: UserFile) {
  const id = multiDisc?.entries[0]?.userFileId ?? userFile.id
  const held = [userFile, ...userGame.userFiles].find((file) => file.id === id)
  return held ?? serviceAnswerOrThrow(await ipc.apiVantor.userFileGet(id))
}

/** Writes shaders, cheats and overlays into the core's file system. */
async function addonFilesWrite(files: RuntimeFileSystem, web: LaunchSessionWeb, base: string, signal: AbortSignal) {
  const { vfsHydrate = [], vfsInlineWrites = [] } = web.webEmulatorAddons ?? {}
  const fetched = await Promise.all(
    vfsHydrate.map(async ({ httpPath, fsPath }) => {
      const address = fileAddress(base, '', httpPath)
      const content = await fileFetch(address, `A part of the emulator could not be read: ${httpPath}`, signal)
      return { fsPath, content }
    }),
  )
  for (const { fsPath, content } of fetched) await files.writeFile(fsPath, content)
  for (const { fsPath, content } of vfsInlineWrites) await files.writeFile(fsPath, new Blob([content]))
}
