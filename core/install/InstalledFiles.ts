// Cores may lie among the player's own: in his RetroArch, or in a folder that several emulators share. So this computer
// notes which files Vantor has put there, and replaces and deletes no others.
import { existsSync, readFileSync } from 'node:fs'
import { join, resolve } from 'node:path'
import { fileHash } from '../files/fileHash'
import { fileReplace } from '../files/fileReplace'

/** The hashes of all that Vantor has put at a path: the player may have replaced it since. */
type Notes = Record<string, string[]>

export class InstalledFiles {
  private readonly notesPath: string

  constructor(userDataFolder: string) {
    this.notesPath = join(userDataFolder, 'installed-files.json')
  }

  /** Whether the file is one that Vantor has put there. */
  async has(path: string): Promise<boolean> {
    const hashes = this.notesRead()[resolve(path)]
    return hashes !== undefined && existsSync(path) && hashes.includes(await fileHash(path))
  }

  /** Whether Vantor has ever put a file there. */
  isNoted(path: string): boolean {
    return resolve(path) in this.notesRead()
  }

  /** Call it before the content gets to its path: the program may be killed on the way. */
  async note(path: string, contentPath = path) {
    const hash = await fileHash(contentPath)
    const notes = this.notesRead()
    const others = (notes[resolve(path)] ?? []).filter((other) => other !== hash)
    this.notesWrite({ ...notes, [resolve(path)]: [...others, hash] })
  }

  forget(path: string) {
    const { [resolve(path)]: _gone, ...notes } = this.notesRead()
    this.notesWrite(notes)
  }

  /** Read each time, as jobs write them in a thread of their own. */
  private notesRead(): Notes {
    try {
      return (JSON.parse(readFileSync(this.notesPath, 'utf8')) as Notes | null) ?? {}
    } catch (error) {
      // Without notes, or with damaged ones, every file counts as the player's.
      if ((error as NodeJS.ErrnoException).code === 'ENOENT' || error instanceof SyntaxError) return {}
      throw error
    }
  }

  private notesWrite(notes: Notes) {
    fileReplace(this.notesPath, JSON.stringify(notes))
  }
}
