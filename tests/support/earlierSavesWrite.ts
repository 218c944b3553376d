// Turns the book of saves back into the stores that the version before it had, so that a test can take them over again.
import { copyFileSync, existsSync, mkdirSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import Database from 'libsql'
import type { FolderNote, Save } from '../../core/launch/saves/SaveBook'

export function earlierSavesWrite(userDataFolder: string) {
  const at = (...names: string[]) => join(userDataFolder, ...names)
  if (!existsSync(at('saves.db'))) return
  const database = new Database(at('saves.db'))
  const rows = database.prepare('SELECT key, value FROM book').all() as { key: string; value: string }[]
  database.close()
  const rowsOf = <Row>(table: string) =>
    new Map(
      rows.flatMap(({ key, value }) =>
        key.startsWith(`${table}/`) ? [[key.slice(table.length + 1), JSON.parse(value) as Row]] : [],
      ),
    )
  const saves = rowsOf<Save>('save')
  const folders = rowsOf<FolderNote>('folder')
  const isLying = (save: Save) => [...folders.values()].some((note) => note.save === save.id)
  const idOf = (id: string | undefined) => {
    const save = saves.get(id ?? '')
    return save?.state === 'WAITING' ? `waiting:${save.id}` : save?.record?.id
  }
  const ownerOf = ({ account, place }: Pick<Save, 'account' | 'place'>) => {
    const { cloud, title, format } = place
    return { account, cloud, title, format }
  }

  const putAway: Save[] = []
  if (existsSync(at('save-contents'))) renameSync(at('save-contents'), at('waiting-saves'))
  for (const save of saves.values()) {
    const folder = at('waiting-saves', save.id)
    if (!existsSync(join(folder, 'content'))) continue
    if (save.state === 'WAITING') {
      const { state, parent, record, upload, ...facts } = save
      const base = idOf(parent)
      const basedAt = saves.get(parent ?? '')?.record?.createdAt
      writeFileSync(join(folder, 'save.json'), JSON.stringify({ ...facts, bases: base ? [base] : [], basedAt }))
      continue
    }
    // The save of a player or game that was not at its turn.
    if (save.state === 'SENT' && !isLying(save) && save.kind === 'RAW') {
      const names = [save.fileName!]
      mkdirSync(at('player-saves', save.id, 'files'), { recursive: true })
      copyFileSync(join(folder, 'content'), at('player-saves', save.id, 'files', names[0]!))
      writeFileSync(at('player-saves', save.id, 'save.json'), JSON.stringify({ names }))
      putAway.push(save)
    }
    rmSync(folder, { recursive: true })
  }

  const pathOf = ({ folder, key, format }: Save['place']) =>
    join(folder, format.type === 'WINDOW' ? format.gameName : key)
  const notes: Record<string, { owner: object; putAway?: object[] }> = {}
  for (const [, note] of folders) {
    const save = { saveId: idOf(note.save), savedAt: saves.get(note.save ?? '')?.record?.createdAt, hash: note.hash }
    // The exchange of the files was broken off.
    const isBroken = note.before && { hash: note.before.hash, isInherited: true, isLeaving: true }
    notes[pathOf(note.place)] = { ...save, ...isBroken, owner: ownerOf(note) }
  }
  for (const save of putAway) {
    const path = pathOf(save.place)
    const owner = ownerOf(save)
    const { id: saveId, createdAt: savedAt } = save.record!
    const others = notes[path]?.putAway ?? []
    notes[path] = { ...(notes[path] ?? { owner }), putAway: [...others, { owner, copy: save.id, saveId, savedAt }] }
  }
  writeFileSync(at('exchanged-saves.json'), JSON.stringify(notes))
  const unsent = [...folders.values()].flatMap(({ isOpen, place }) =>
    isOpen && place.cloud.type === 'GAME' ? [[place.cloud.userFile.id, {}]] : [],
  )
  writeFileSync(at('unsent-web-saves.json'), JSON.stringify(Object.fromEntries(unsent)))
  for (const name of ['saves.db', 'exchanged-settings.json']) rmSync(at(name), { force: true })
}
