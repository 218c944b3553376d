// Exchanges the save states that emulators write themselves. They wait in the queue of saves until the cloud has them, each
// in a slot of its own; one is downloaded when it is missing here or another computer has sent a newer one.
import { existsSync } from 'node:fs'
import { copyFile, mkdir, readdir, rm, stat } from 'node:fs/promises'
import { basename, dirname, join, resolve } from 'node:path'
import type { UserFile, UserFileState } from '../../../common/records'
import { utcTimeRead } from '../../../common/records/utcTimeRead'
import { apiListOrThrow } from '../../../common/serviceAnswer'
import { fileDownloadTo } from '../../files/fileDownload'
import { loggerGet } from '../../system/LoggerApi'
import type { EmulatorBase } from '../launchers/EmulatorBase'
import type { LauncherServices } from '../launchers/LauncherBase'
import { stateTimeOf } from './cloudStates'
import { downloadWait } from './downloadWait'
import type { ExchangeNote } from './ExchangeNotes'
import { gameSavePlace, gameSlotOf } from './gameSavePlace'
import { isStateFileName } from './isStateFileName'
import { renamedStatesFollow, stateNameHereGet } from './renamedStates'
import { isSameGame, type SavePlace } from './SavePlace'
import { TurnRefusedError } from './SavesExchange'
import { noteKeyOf, saveWarn } from './saveParts'
import { romNameOf, saveSetHash } from './saveSet'
import { STATES_LIMIT, stateDownload } from './stateDownload'
import { isWaitingId } from './WaitingSaves'

const log = (text: string) => loggerGet().info(`Cloud-sync: ${text}`)
const newestOf = (states: UserFileState[], name: string) =>
  states.filter(({ fileName }) => fileName === name).sort((a, b) => stateTimeOf(b) - stateTimeOf(a))[0]
/** The service's times have no milliseconds. */
const secondOf = (timeMs: number) => Math.floor(timeMs / 1000)
const hashOf = (path: string) => saveSetHash({ folder: dirname(path), names: [basename(path)] })

/** Who has started the game of a launcher: he may sign out before it ends. */
const players = new WeakMap<EmulatorBase, string>()

/**
 * Puts the player's newest states into the emulator's folder. The game also starts without them, so it throws only when
 * those of another player or game cannot be put away.
 */
export async function stateFilesDownload(launcher: EmulatorBase, services: LauncherServices, userFile: UserFile) {
  log(`state files download for file: ${basename(userFile.path)}`)
  const folder = launcher.dynamicPathGet('states')?.path
  const account = services.accounts.currentGet()
  if (!folder || !account) return
  players.set(launcher, account)
  try {
    await renamedStatesFollow(launcher, services, userFile, folder)
    const states = await statesList(launcher, services, userFile)
    const names = await stateNamesGet(launcher, services, userFile, folder)
    const absent = await absentNamesGet(launcher, services, userFile, folder)
    const places = [...names, ...absent].map((name) => statePlace(launcher, userFile, folder, name))
    const kept: string[] = []
    for (const place of places) if (!(await turnTake(services, place, account, states ?? []))) kept.push(place.key)
    if (!states) return
    const isWaiting = places.some((place) => services.saves.isUnsent(place))
    if (isWaiting) await services.saves.sendWait()
    const latest = isWaiting ? await statesList(launcher, services, userFile) : states
    const wanted = [...new Set((latest ?? []).map(({ fileName }) => fileName))].filter((name) => !kept.includes(name))
    const results = await Promise.allSettled(
      wanted.map((name) => stateEnsure(services, userFile, statePlace(launcher, userFile, folder, name), latest!)),
    )
    for (const result of results)
      if (result.status === 'rejected') log(`a state was not fetched: ${result.reason?.message}`)
    const missing = wanted.filter((name) => !existsSync(join(folder, name)))
    if (missing.length) services.saves.statesMissingTell(missing)
  } catch (error) {
    if (error instanceof TurnRefusedError) throw error
    loggerGet().warn(`Cloud-sync: the states were not fetched: ${(error as Error).message}`)
  }
}

/** Returns whether the cloud's state may take the place of the one that lies here. */
async function turnTake(services: LauncherServices, place: SavePlace, account: string, states: UserFileState[]) {
  const path = noteKeyOf(place)
  const changedAt = async () => (await stat(path).catch(() => null))?.mtimeMs
  const before = await changedAt()
  await noteEnsure(services, place, states)
  const isFree = await services.saves.turnTake(place, account)
  // The picture belongs to the state that lay here before.
  if ((await changedAt()) !== before) await thumbRemove(place)
  return isFree
}

/** The cloud's states of the game, under the names that they have here. Null when the service cannot be asked. */
async function statesList(
  launcher: EmulatorBase,
  { apiVantor, saves }: LauncherServices,
  userFile: UserFile,
): Promise<UserFileState[] | null> {
  try {
    const query = { os: launcher.os, limit: STATES_LIMIT, userFileId: userFile.id }
    const answer = await apiVantor.userFileStatesGet(query)
    const extensions = launcher.stateFileExtensionsGet()
    const states = apiListOrThrow<UserFileState>(answer, 'Could not list the save states.')
    const names = states.map(({ fileName }) => fileName).filter((name) => isStateFileName(name, extensions))
    const own = await saves.ownFilesPick([...new Set(names)], userFile)
    return states
      .filter(({ fileName }) => own.includes(fileName))
      .map((state) => ({ ...state, fileName: stateNameHereGet(state.fileName, userFile) }))
  } catch (error) {
    loggerGet().warn(`Cloud-sync: ${(error as Error).message}`)
    return null
  }
}

function statePlace(launcher: EmulatorBase, userFile: UserFile, folder: string, fileName: string): SavePlace {
  const thumbName = basename(launcher.stateFileThumbPathGet(join(folder, fileName))) || undefined
  const place = gameSavePlace(userFile, folder, { type: 'CARD', fileName, thumbName })
  const cloud = { ...gameSlotOf(userFile), type: 'STATE', fileName, os: launcher.os } as const
  return { ...place, key: fileName, title: fileName, cloud }
}

/**
 * Of a state that was never exchanged, the time of its file tells whether it is newer than the cloud's. All others are
 * compared by their content, because this computer's clock may be wrong.
 */
async function noteEnsure({ exchangeNotes }: LauncherServices, place: SavePlace, states: UserFileState[]) {
  const path = noteKeyOf(place)
  if (exchangeNotes.noteGet(path).hash !== undefined || !existsSync(path)) return
  const { mtime, mtimeMs } = await stat(path)
  const newest = newestOf(states, place.key)
  // The job before the launch has downloaded it, and has given it the time of the cloud's.
  if (newest && secondOf(stateTimeOf(newest)) === secondOf(mtimeMs))
    exchangeNotes.exchanged(path, newest.id, await hashOf(path), newest.createdAt)
  else exchangeNotes.exchanged(path, '', '', mtime.toISOString())
}

/** Downloads a state that is missing, or that has not changed since the last exchange while the cloud's is newer. */
async function stateEnsure(
  { exchangeNotes, saves, userDataFolder, apiBase }: LauncherServices,
  userFile: UserFile,
  place: SavePlace,
  states: UserFileState[],
) {
  const path = noteKeyOf(place)
  const newest = newestOf(states, place.key)!
  const note = exchangeNotes.noteGet(path)
  const isHere = existsSync(path)
  const isLeft = saves.isUnsent(place) || !(note.isInherited || isLater(newest, note, states))
  if (!isHere || (!isLeft && (await hashOf(path)) === note.hash)) {
    if (isHere) await replacedKeep(userDataFolder, userFile, path)
    await downloadWait(apiBase, (standstillMs) => stateDownload(newest, path, { standstillMs }))
    await thumbRemove(place)
    exchangeNotes.exchanged(path, newest.id, await hashOf(path), newest.createdAt)
  }
  const thumbPath = thumbPathOf(place)
  const isNewest = exchangeNotes.noteGet(path).saveId === newest.id
  const { urlThumb } = newest
  if (!urlThumb || !thumbPath || !isNewest || existsSync(thumbPath)) return
  await downloadWait(apiBase, (standstillMs) => fileDownloadTo(urlThumb, thumbPath, { standstillMs })).catch(
    (error: Error) => log(`no picture: ${error.message}`),
  )
}

/** Compares only times of the service, because this computer's clock may be wrong. */
function isLater(newest: UserFileState, { saveId, savedAt }: ExchangeNote, states: UserFileState[]): boolean {
  if (!saveId || newest.id === saveId) return false
  // The copy that was to be sent has given way to another computer's.
  if (isWaitingId(saveId)) return true
  const known = states.find(({ id }) => id === saveId)
  if (known) return stateTimeOf(newest) >= stateTimeOf(known)
  // The list may be from the moment before this computer's last upload.
  return savedAt !== undefined && stateTimeOf(newest) > utcTimeRead(savedAt).getTime()
}

/**
 * Keeps a copy, because another core may have made the new state. One copy is enough: the cloud has all earlier states.
 */
async function replacedKeep(userDataFolder: string, userFile: UserFile, path: string) {
  const folder = join(userDataFolder, 'kept-saves', userFile.systemCode, romNameOf(userFile), 'states')
  await mkdir(folder, { recursive: true })
  await copyFile(path, join(folder, basename(path)))
}

const thumbPathOf = ({ folder, format }: SavePlace) =>
  format.type === 'CARD' && format.thumbName ? join(folder, format.thumbName) : null

async function thumbRemove(place: SavePlace) {
  const path = thumbPathOf(place)
  if (path) await rm(path, { force: true })
}

async function stateNamesGet(launcher: EmulatorBase, { saves }: LauncherServices, userFile: UserFile, folder: string) {
  const romName = romNameOf(userFile)
  const extensions = launcher.stateFileExtensionsGet()
  const names = existsSync(folder) ? await readdir(folder) : []
  return saves.ownFilesPick(
    names.filter((name) => name.startsWith(`${romName}.`) && isStateFileName(name, extensions)),
    userFile,
  )
}

/**
 * States that were put away when another player or game had its turn, which has left none under their names. The folder
 * does not list them.
 */
async function absentNamesGet(
  launcher: EmulatorBase,
  { accounts, exchangeNotes, saves }: LauncherServices,
  userFile: UserFile,
  folder: string,
) {
  const begin = `${romNameOf(userFile)}.`
  const extensions = launcher.stateFileExtensionsGet()
  const names = exchangeNotes.entriesGet().flatMap(([path, { owner }]) => {
    const name = basename(path)
    const isState = dirname(path) === resolve(folder) && name.startsWith(begin) && isStateFileName(name, extensions)
    const isOwn = !owner || (accounts.isCurrent(owner.account) && isSameGame(owner.cloud, gameSlotOf(userFile)))
    return isState && !isOwn && !existsSync(path) ? name : []
  })
  return saves.ownFilesPick(names, userFile)
}

/** Queues the states that have changed, and sends them as far as the service takes them. */
export async function stateFilesUpload(launcher: EmulatorBase, services: LauncherServices, userFile: UserFile) {
  log(`state files upload for file: ${userFile.path}`)
  const { saves, apiBase, accounts } = services
  const account = players.get(launcher) ?? accounts.currentGet()
  const folder = launcher.dynamicPathGet('states')?.path
  const names = folder ? await stateNamesGet(launcher, services, userFile, folder) : []
  if (!folder || !names.length) return
  const places = names.map((name) => statePlace(launcher, userFile, folder, name))
  const queued = await statesQueue(services, places, (place) => changedQueue(services, place, account))
  const states = await statesList(launcher, services, userFile)
  const unlisted = places.filter((place) => states && !queued.includes(place) && !newestOf(states, place.key))
  queued.push(...(await statesQueue(services, unlisted, (place) => deletedQueue(services, place))))
  if (!queued.length) return
  await saves.send()
  const sent = queued.filter((place) => saves.isSent(place))
  log(`uploaded ${sent.length} of ${queued.length} state files`)
  if (sent.length) apiBase.toastSuccess(`Synced ${sent.length} state files`)
}

/** Returns those that were queued. One that cannot be copied does not hold up the others. */
async function statesQueue(
  { exchangeNotes }: LauncherServices,
  places: SavePlace[],
  queue: (place: SavePlace) => Promise<void>,
): Promise<SavePlace[]> {
  const saveIdOf = (place: SavePlace) => exchangeNotes.noteGet(noteKeyOf(place)).saveId
  const queued: SavePlace[] = []
  for (const place of places) {
    const before = saveIdOf(place)
    await queue(place).catch((error: Error) => saveWarn(`the state ${place.key} is not queued: ${error.message}`))
    if (saveIdOf(place) !== before && isWaitingId(saveIdOf(place) ?? '')) queued.push(place)
  }
  return queued
}

async function changedQueue(services: LauncherServices, place: SavePlace, account: string | null) {
  const { exchangeNotes, saves } = services
  await noteEnsure(services, place, [])
  const path = noteKeyOf(place)
  // A slot that was used for the first time.
  if (account && !exchangeNotes.noteGet(path).owner)
    exchangeNotes.ownerSet(path, { account, cloud: place.cloud, title: place.title })
  await saves.changesCopy(place)
}

/** A state that was deleted from the cloud is sent again, but not one of another player. */
async function deletedQueue({ apiVantor, exchangeNotes, saves }: LauncherServices, place: SavePlace) {
  if (exchangeNotes.noteGet(noteKeyOf(place)).isInherited || saves.isUnsent(place) || place.cloud.type !== 'STATE')
    return
  const { userFile, fileName, os } = place.cloud
  // A full list hides the states of slots that are seldom used.
  const answer = await apiVantor.userFileStatesGet({ userFileId: userFile.id, userFileName: fileName, os, limit: 1 })
  const isGone = !apiListOrThrow(answer, 'Could not list the save states.').length
  if (isGone) await saves.changesCopy(place, { isForced: true })
}
