// Players of one computer share the folders of its emulators. While one of them plays, the save that another one left
// there is kept here, so that each continues from his own save even without a connection. The same goes for two games of
// one file name.
import { createHash } from 'node:crypto'
import { existsSync, readFileSync, renameSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import { fileReplace } from '../../files/fileReplace'
import { loggerGet } from '../../system/LoggerApi'
import type { ExchangeNote } from './ExchangeNotes'
import { type SaveSet, saveSetCopy } from './saveSet'

export interface PlayerSave {
  files: SaveSet
  note: Pick<ExchangeNote, 'saveId' | 'hash' | 'savedAt'>
}

const FACTS = 'save.json'

export class PlayerSaves {
  constructor(private readonly folder: string) {}

  /** `slot` is the game's slot in the player's cloud, which no other account has. */
  copyNameOf(noteKey: string, slot: string): string {
    return createHash('sha1').update(`${slot}\0${noteKey}`).digest('hex')
  }

  async put(copyName: string, { files, note }: PlayerSave) {
    const folder = join(this.folder, copyName)
    const unfinished = `${folder}.part`
    rmSync(unfinished, { recursive: true, force: true })
    await saveSetCopy(files, join(unfinished, 'files'))
    fileReplace(join(unfinished, FACTS), JSON.stringify({ names: files.names, note }))
    rmSync(folder, { recursive: true, force: true })
    renameSync(unfinished, folder)
  }

  get(copyName: string): PlayerSave | null {
    const folder = join(this.folder, copyName)
    const facts = join(folder, FACTS)
    if (!existsSync(facts)) return null
    try {
      const { names, note } = JSON.parse(readFileSync(facts, 'utf8'))
      return { files: { folder: join(folder, 'files'), names }, note }
    } catch (error) {
      // The player's save still comes from the cloud.
      loggerGet().warn(`[SaveSync] the player's own save in ${folder} cannot be read: ${(error as Error).message}`)
      return null
    }
  }

  remove(copyName: string) {
    rmSync(join(this.folder, copyName), { recursive: true, force: true })
  }
}
