// Fills a book that begins anew, because there was none yet or because it could not be read: with the contents that lie
// beside it, and with what versions before the first release have kept in stores of their own.
import { createHash } from 'node:crypto'
import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { basename, dirname, join } from 'node:path'
import type { Id, Time } from '../../../common/records'
import { pathRemoveSync, pathRenameSync } from '../../files/heldPaths'
import { JsonFile } from '../../files/JsonFile'
import type { SettingsNotes } from '../overrides/SettingsNotes'
import { keptFolderOf } from './gameSavePlace'
import type { EarlierSaves, FolderNote, Save } from './SaveBook'
import type { SaveContents } from './SaveContents'
import { type CloudSlot, noteKeyOf, type SaveFormat, type SavePlace, slotKeyOf } from './SavePlace'
import { packInMemory } from './saveFiles'
import { saveLog, saveWarn } from './saveLog'

interface EarlierOwner {
  account: string
  cloud: CloudSlot
  title?: string
  format?: SaveFormat
}

interface EarlierNote {
  saveId?: string
  hash?: string
  savedAt?: Time
  owner: EarlierOwner
  isInherited?: boolean
  putAway?: { owner: EarlierOwner; copy: string; saveId?: string; savedAt?: Time }[]
}

/** A save that waited to be sent. Its bases are records of the cloud, or other waiting saves. */
interface EarlierSave extends Omit<Save, 'state' | 'upload'> {
  bases?: string[]
  basedAt?: Time
  upload?: Save['record']
}

const WAITING = 'waiting:'

/** The notes of settings were in one file with those of saves, and had its name. */
export function earlierNotesMove(from: string, to: string) {
  if (!existsSync(from) || existsSync(to)) return
  try {
    pathRenameSync(from, to)
  } catch (error) {
    saveWarn(`the notes of settings begin anew: ${(error as Error).message}`)
  }
}

export function earlierSavesRead(
  contents: SaveContents,
  settingsNotes: SettingsNotes,
  userDataFolder: string,
): EarlierSaves {
  const at = (name: string) => join(userDataFolder, name)
  if (existsSync(at('waiting-saves')) && !existsSync(at('save-contents')))
    pathRenameSync(at('waiting-saves'), at('save-contents'))
  const facts = contents.factsRead() as (Save | EarlierSave)[]
  const older = new Map<string, Save>()
  /** By its record in the cloud, or by the copy that waited. Those which wait no more sort before all others. */
  const idGet = (saveId: string, savedAt = new Date(0).toISOString(), account: string, place: SavePlace): string => {
    const waitingId = saveId.startsWith(WAITING) ? saveId.slice(WAITING.length) : null
    if (facts.some(({ id }) => id === waitingId)) return waitingId!
    const id = `000000000-${savedAt.replace(/\D/g, '')}-${waitingId ?? saveId}`
    const record = waitingId ? undefined : { id: saveId, createdAt: savedAt }
    const save = { id, account, place, hash: '', kind: 'RAW', fileName: null, state: 'SENT', record } as const
    if (!older.has(id)) older.set(id, save)
    return id
  }
  const saves = facts.flatMap((save): Save[] => {
    if ('state' in save) return [save]
    if (!save.place?.cloud) return []
    const { bases: [base] = [], basedAt, upload, ...rest } = save
    const parent = base && idGet(base, basedAt, save.account, save.place)
    return [{ ...rest, state: 'WAITING', parent, record: upload }]
  })

  const unsent = new JsonFile<Record<Id, object>>(at('unsent-web-saves.json'), () => ({})).value
  const notes = settingsNotes.earlierGet<EarlierNote>('owner')
  const folders = notes.flatMap(([path, note]): [string, FolderNote][] => {
    const { saveId, savedAt, hash, owner, isInherited, putAway = [] } = note
    for (const other of putAway) {
      const place = placeOf(path, other.owner)
      const id = place && idGet(other.saveId ?? WAITING + other.copy, other.savedAt, other.owner.account, place)
      const save = id && older.get(id)
      if (save) copyTake(contents, save, at(join('player-saves', other.copy)))
    }
    const place = placeOf(path, owner)
    if (!place) return []
    const save = saveId && !isInherited ? idGet(saveId, savedAt, owner.account, place) : undefined
    const lying = save && older.get(save)
    if (lying) lying.hash ||= lyingHashRead(place, hash)
    const isOpen = place.format.type === 'WINDOW' && slotKeyOf(place.cloud) in unsent ? true : undefined
    return [[noteKeyOf(place), { account: owner.account, place, save, hash, isOpen }]]
  })
  const known = [...older.values()].sort((a, b) => (a.id < b.id ? -1 : 1))
  // Each continues from the one before it, or they would count as rivals.
  const lastOfSlots = new Map<string, string>()
  for (const save of known) {
    save.parent = lastOfSlots.get(slotKeyOf(save.place.cloud))
    lastOfSlots.set(slotKeyOf(save.place.cloud), save.id)
  }
  // Contents that were taken over before the program was killed know no parent.
  known.push(...saves.filter(({ id }) => !older.has(id)))
  if (known.length) saveLog(`a new book of saves begins with ${known.length} saves and ${folders.length} folders`)
  return {
    saves: known,
    folders,
    finish: () => {
      settingsNotes.earlierRemove('owner')
      for (const name of ['player-saves', 'unsent-web-saves.json', 'cloud-findings.json', 'unanswered-uploads.json'])
        pathRemoveSync(at(name), { recursive: true, force: true })
    },
  }
}

/** Null when the note does not tell how the files are named. */
function placeOf(path: string, { cloud, title, format }: EarlierOwner): SavePlace | null {
  const fileName = basename(path)
  const named = format ?? (cloud.type === 'STATE' ? ({ type: 'CARD', fileName } as const) : null)
  if (!named) return null
  const keptFolder = cloud.type === 'CARD' ? join('emulators', fileName) : keptFolderOf(cloud.userFile)
  return { folder: dirname(path), key: fileName, title: title ?? fileName, format: named, cloud, keptFolder }
}

/** The hash of the content of a file whose note has another one, made also of its name. Empty for several files. */
function lyingHashRead({ folder, key }: SavePlace, noted?: string): string {
  const hashOf = (...parts: (string | Buffer)[]) =>
    parts.reduce((hash, part) => hash.update(part), createHash('sha1')).digest('hex')
  try {
    const entries = readdirSync(folder, { withFileTypes: true })
    for (const { name } of entries.filter((entry) => entry.isFile() && entry.name.startsWith(key))) {
      const bytes = readFileSync(join(folder, name))
      if (hashOf(`${name}\0`, bytes) === noted) return hashOf(bytes)
    }
  } catch (error) {
    saveWarn(`the saves of ${folder} cannot be read: ${(error as Error).message}`)
  }
  return ''
}

/** The save of a player who was not at his turn. */
function copyTake(contents: SaveContents, save: Save, folder: string) {
  try {
    const { names } = JSON.parse(readFileSync(join(folder, 'save.json'), 'utf8')) as { names: string[] }
    const files = names.map((fileName) => ({ fileName, bytes: readFileSync(join(folder, 'files', fileName)) }))
    const content = packInMemory(save.place, files)
    const hash = content.kind === 'RAW' ? createHash('sha1').update(content.bytes).digest('hex') : ''
    Object.assign(save, { kind: content.kind, fileName: content.fileName, hash })
    contents.writeBytes(save, content.bytes)
  } catch (error) {
    saveWarn(`a save that was put away cannot be taken over: ${(error as Error).message}`)
  }
}
