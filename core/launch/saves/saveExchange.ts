// Saves follow the player: before play the newest one comes from the cloud, after play this computer's goes up. Progress
// is never replaced by something older. Changed only here, the local save stays and goes up; changed only in the cloud, or
// missing here, the cloud's comes; changed on both sides, the cloud's comes and the local one is kept as a copy.
import { copyFile, mkdir, mkdtemp, rename, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { dirname, join, resolve } from 'node:path'
import { isServiceFailure } from '../../../common/serviceAnswer'
import { loggerGet } from '../../system/LoggerApi'
import type { LauncherServices } from '../launchers/LauncherBase'
import { hasContent, type SaveSet, saveSetCopy, saveSetHash } from './saveSet'

/** One save that this computer and the cloud exchange. */
export interface SaveTarget<CloudSave extends { id: string; urlSave: string }> {
  /** What tells it from the other saves in its folder. */
  key: string
  /** In the log. */
  name: string
  /** Where copies are kept, below the program's own data. */
  keptFolder: string
  /** Null when the emulator keeps no save that can be found; an empty list of names when there is none yet. */
  localFind(): Promise<SaveSet | null>
  /** Raises when the service does not say whether there is one. `others` were found to hold nothing of this emulator. */
  latestGet(others: readonly string[]): Promise<CloudSave | null>
  /** Puts the files of the cloud's save into the folder, which is empty. */
  cloudFetch(cloud: CloudSave, folder: string): Promise<SaveSet>
  /** Sends the files; the folder beside them is free to pack them in. */
  send(save: SaveSet, folder: string): Promise<unknown>
  /** No game starts unless the cloud says what it has: what goes wrong is raised. */
  isCloudNeeded?: boolean
  /** Nothing else lies in the folder: a save from the cloud replaces all that is there. */
  isFolderOwn?: boolean
}

/**
 * The note belongs to the place on the disk. Another emulator or core of the same game may still have an old save, and
 * two players of one computer share the emulator's: what one of them has exchanged tells what lies there for the other.
 */
const noteKeyOf = ({ key }: { key: string }, { folder }: SaveSet) => join(resolve(folder), key)

const log = (text: string) => loggerGet().info(`[SaveSync] ${text}`)
const warn = (text: string) => loggerGet().warn(`[SaveSync] ${text}`)

/**
 * The computer's own save stays, and the game starts with it, whenever the cloud cannot be asked. Answers whether it had to
 * make room for another computer's; a copy is kept.
 */
export async function saveExchangeBefore<CloudSave extends { id: string; urlSave: string }>(
  target: SaveTarget<CloudSave>,
  services: LauncherServices,
): Promise<boolean> {
  let isKeptAsCopy = false
  const local = await target.localFind()
  if (!local) return false
  const { exchangeNotes } = services
  const noteKey = noteKeyOf(target, local)
  // A game that now begins anew, because the cloud's save cannot be fetched either, must not count as progress on it.
  if (!local.names.length) exchangeNotes.lineageEnd(noteKey)
  const note = exchangeNotes.noteGet(noteKey)
  const cloud = await target.latestGet(note.others ?? []).catch((error: Error) => {
    if (target.isCloudNeeded) throw error
    log(`the cloud save of ${target.name} is out of reach: ${error.message}`)
    return undefined
  })
  if (cloud === undefined) return false
  const hash = local.names.length ? await saveSetHash(local) : null
  const isChangedHere = hash !== null && hash !== note.hash
  const localSend = async () => {
    if (hash !== null) await saveSend(target, services, local, hash).catch((error: Error) => warn(error.message))
  }
  if (!cloud?.urlSave || cloud.id === note.saveId) {
    if (isChangedHere) await localSend()
    return false
  }
  const isForeign = await temporaryFolderUse(async (folder) => {
    const incoming = await target.cloudFetch(cloud, folder).catch((error: Error) => {
      if (target.isCloudNeeded) throw error
      warn(`the cloud save of ${target.name} did not arrive: ${error.message}`)
      // Nothing is lost: what the player saves now does not go up before the cloud's save has been here.
      services.apiBase.toastError('Your cloud save could not be loaded. It stays in the cloud.')
      return null
    })
    if (!incoming) return false
    if (!incoming.names.length) return true
    const incomingHash = await saveSetHash(incoming)
    // The newest cloud save came from this computer, which has gone on since: only the answer to the upload was lost.
    if (hash !== null && hash !== incomingHash && note.sent?.includes(incomingHash)) {
      exchangeNotes.exchanged(noteKey, cloud.id, incomingHash)
      await localSend()
      return false
    }
    // Files that are here, but not known as this game's, may hold progress of which there is no copy.
    const isTaken = incoming.names.some((name) => !local.names.includes(name) && hasContent(join(local.folder, name)))
    if (hash !== incomingHash && !isTaken) {
      if (isChangedHere) await localKeep(target, services, local)
      isKeptAsCopy = isChangedHere
      await saveSetReplace(incoming, local.folder)
      const old = target.isFolderOwn ? local.names.filter((name) => !incoming.names.includes(name)) : []
      for (const name of old) await rm(join(local.folder, name), { force: true })
      log(`took the cloud save of ${target.name}`)
    }
    const after = await target.localFind()
    if (after?.names.length) exchangeNotes.exchanged(noteKey, cloud.id, await saveSetHash(after))
    return false
  })
  if (!isForeign) return isKeptAsCopy
  log(`the cloud save ${cloud.id} of ${target.name} is another emulator's`)
  exchangeNotes.otherFound(noteKey, cloud.id)
  return saveExchangeBefore(target, services)
}

/** Whether the cloud lacks what lies here. */
export async function isSaveWaiting<CloudSave extends { id: string; urlSave: string }>(
  target: SaveTarget<CloudSave>,
  { exchangeNotes }: LauncherServices,
): Promise<boolean> {
  const local = await target.localFind()
  return !!local?.names.length && (await saveSetHash(local)) !== exchangeNotes.noteGet(noteKeyOf(target, local)).hash
}

/** Answers whether a save was sent. */
export async function saveExchangeAfter<CloudSave extends { id: string; urlSave: string }>(
  target: SaveTarget<CloudSave>,
  services: LauncherServices,
): Promise<boolean> {
  const local = await target.localFind()
  if (!local?.names.length) return false
  const note = services.exchangeNotes.noteGet(noteKeyOf(target, local))
  const hash = await saveSetHash(local)
  if (hash === note.hash) return false
  const cloud = await target.latestGet(note.others ?? [])
  // Another computer has saved since this game was started, or the cloud was out of reach then. The next launch takes that
  // save and keeps a copy of this one; sent now, this one would take its place.
  if (cloud && cloud.id !== note.saveId) {
    log(`the cloud has a newer save of ${target.name}`)
    return false
  }
  return saveSend(target, services, local, hash)
}

/** What cannot be sent stays here and goes up with the next launch. */
async function saveSend<CloudSave extends { id: string; urlSave: string }>(
  target: SaveTarget<CloudSave>,
  { exchangeNotes }: LauncherServices,
  local: SaveSet,
  hash: string,
): Promise<boolean> {
  const noteKey = noteKeyOf(target, local)
  exchangeNotes.uploadBegins(noteKey, hash)
  return temporaryFolderUse(async (folder) => {
    const copies = { folder: join(folder, 'saves'), names: local.names }
    // The emulator may still write, or the player start the game again: what is sent is what the hash was made of.
    await saveSetCopy(local, copies.folder)
    if ((await saveSetHash(copies)) !== hash) return false
    const answer = (await target.send(copies, folder)) as { id?: string } | null
    if (isServiceFailure(answer) || !answer?.id) {
      warn(`the save of ${target.name} was not taken and goes up later`)
      return false
    }
    exchangeNotes.exchanged(noteKey, answer.id, hash)
    log(`sent the save of ${target.name}`)
    return true
  })
}

/** Each file is complete at every moment, so that an end of the program in between leaves no half save. */
async function saveSetReplace({ folder, names }: SaveSet, targetFolder: string) {
  for (const name of names) {
    const path = join(targetFolder, name)
    await mkdir(dirname(path), { recursive: true })
    await copyFile(join(folder, name), `${path}.part`)
    await rename(`${path}.part`, path)
  }
}

async function localKeep({ keptFolder }: { keptFolder: string }, { userDataFolder }: LauncherServices, local: SaveSet) {
  const time = new Date().toISOString().replace(/[:.]/g, '-')
  const folder = join(userDataFolder, 'kept-saves', keptFolder, time)
  await saveSetCopy(local, folder)
  log(`the save was changed here and on another computer; this computer's is kept in ${folder}`)
}

async function temporaryFolderUse<Result>(use: (folder: string) => Promise<Result>): Promise<Result> {
  const parent = join(tmpdir(), 'vantor', 'save-file-sync')
  await mkdir(parent, { recursive: true })
  const folder = await mkdtemp(join(parent, 'save-'))
  try {
    return await use(folder)
  } finally {
    await rm(folder, { recursive: true, force: true })
  }
}
