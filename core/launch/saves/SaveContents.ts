// The contents of the saves in the book: a folder for each, named by the save's id. What a full disk does not take is held
// in memory until the program ends.
import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { copyFile, mkdir, readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { fileReplace } from '../../files/fileReplace'
import { pathRemove, pathRemoveSync, pathRename } from '../../files/heldPaths'
import type { Save } from './SaveBook'
import type { PackedSave, SaveContent } from './saveFiles'
import { saveWarn } from './saveLog'

const FACTS = 'save.json'
const CONTENT = 'content'
const THUMB = 'thumb'
const UNFINISHED = '.part'

export class SaveContents {
  private readonly inMemory = new Map<string, SaveContent>()

  constructor(private readonly folder: string) {}

  /** Keeps a copy. The facts lie beside it: without the book, they tell whose it is. */
  async put(save: Save, content: SaveContent) {
    try {
      if ('bytes' in content) throw new Error('the disk has refused it already')
      await this.write(save, content)
    } catch (error) {
      saveWarn(`a save of ${save.place.title} is held in memory: ${(error as Error).message}`)
      const { kind, fileName } = content
      const bytes = 'bytes' in content ? content.bytes : await readFile(content.path)
      this.inMemory.set(save.id, { kind, fileName, bytes })
    }
  }

  /** As `put`, for a save that must not get lost. Throws when the disk does not take it. */
  async write(save: Save, { path, thumbPath }: PackedSave) {
    const folder = join(this.folder, save.id)
    const unfinished = folder + UNFINISHED
    try {
      await mkdir(unfinished, { recursive: true })
      await copyFile(path, join(unfinished, CONTENT))
      if (thumbPath) await copyFile(thumbPath, join(unfinished, THUMB))
      fileReplace(join(unfinished, FACTS), JSON.stringify(save))
      await pathRemove(folder, { recursive: true, force: true })
      await pathRename(unfinished, folder)
    } catch (error) {
      await pathRemove(unfinished, { recursive: true, force: true })
      throw error
    }
  }

  /** As `write`, for a start of the program that takes over the saves of versions before the first release. */
  writeBytes(save: Save, bytes: Uint8Array) {
    const folder = join(this.folder, save.id)
    fileReplace(join(folder, CONTENT), bytes)
    fileReplace(join(folder, FACTS), JSON.stringify(save))
  }

  /** The facts alone, as they are now. */
  factsWrite(save: Save) {
    try {
      fileReplace(join(this.folder, save.id, FACTS), JSON.stringify(save))
    } catch (error) {
      saveWarn(`the facts of a save of ${save.place.title} are not written: ${(error as Error).message}`)
    }
  }

  isOnDisk({ id }: Pick<Save, 'id'>): boolean {
    return existsSync(join(this.folder, id, CONTENT))
  }

  get({ id, kind, fileName }: Save): SaveContent | null {
    if (!this.isOnDisk({ id })) return this.inMemory.get(id) ?? null
    const thumbPath = join(this.folder, id, THUMB)
    return { kind, fileName, path: join(this.folder, id, CONTENT), ...(existsSync(thumbPath) && { thumbPath }) }
  }

  remove({ id }: Pick<Save, 'id'>) {
    this.inMemory.delete(id)
    const folder = join(this.folder, id)
    if (existsSync(folder)) pathRemoveSync(folder, { recursive: true, force: true })
  }

  /** The facts that lie beside the contents, the oldest first. Content that cannot be read is skipped, not deleted. */
  factsRead(): unknown[] {
    const names = existsSync(this.folder) ? readdirSync(this.folder).sort() : []
    return names.flatMap((name) => {
      if (name.endsWith(UNFINISHED)) return []
      try {
        return [JSON.parse(readFileSync(join(this.folder, name, FACTS), 'utf8'))]
      } catch (error) {
        saveWarn(`a copied save cannot be read: ${name}: ${(error as Error).message}`)
        return []
      }
    })
  }
}
