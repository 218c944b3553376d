// The service's records name the programs that PLAY starts, and whoever can change a record could have anything started. So
// this computer notes, in a file that only its user can read, what was installed, registered or saved here, and asks the
// player before it starts anything else.
import { statSync } from 'node:fs'
import { dirname, isAbsolute, join } from 'node:path'
import type { ProgramQuestion } from '../../../common/channel/emulator'
import type { BaseApi } from '../../api/BaseApi'
import { isPathBelow } from '../../files/folders/pathInside'
import { JsonFile } from '../../files/JsonFile'
import { loggerGet } from '../../system/LoggerApi'
import { saveFolderOf, saveFolderUse } from './programUses'

const EARLIER_SAVES = 'saves of earlier versions'

interface KnownProgramsParts {
  apiBase: Pick<BaseApi, 'eventSend'>
  userDataFolder: string
  /** The local service brings games and emulators of its own. */
  hasLocalService?: boolean
}

export class KnownPrograms {
  private readonly notes: JsonFile<string[]>
  private question: (ProgramQuestion & { answer(isAllowed: boolean): void }) | null = null

  constructor(private readonly parts: KnownProgramsParts) {
    this.notes = new JsonFile(join(parts.userDataFolder, 'known-programs.json'), () => [], 0o600)
  }

  /** What was installed, registered or saved on this computer. */
  know(uses: string[]) {
    const known = new Set(this.notes.value)
    const added = uses.filter((use) => !known.has(use))
    if (!added.length) return
    try {
      this.notes.set([...known, ...new Set(added)])
    } catch (error) {
      // The list still counts in memory. After the next start of Vantor, the player is asked once more.
      loggerGet().warn(`Known programs cannot be stored: ${(error as Error).message}`)
    }
  }

  /** Versions before this list had folders of saves asked nobody about them. Those that they have used count as allowed. */
  earlierSaveFoldersKnow(foldersGet: () => string[]) {
    if (!this.notes.value.includes(EARLIER_SAVES)) this.know([EARLIER_SAVES, ...foldersGet().map(saveFolderUse)])
  }

  has(use: string): boolean {
    if (this.notes.value.includes(use)) return true
    const saveFolder = saveFolderOf(use)
    if (saveFolder)
      return this.notes.value.map(saveFolderOf).some((known) => known !== null && isPathBelow(known, saveFolder))
    if (!isAbsolute(use)) return false
    return isPathBelow(join(this.parts.userDataFolder, 'emulators'), use) || this.isOfLocalService(use)
  }

  /** Asks the player when something of it is not known here. Returns whether all of it may be started. */
  async confirm(uses: string[]): Promise<boolean> {
    const unknown = [...new Set(uses)].filter((use) => !this.has(use))
    if (!unknown.length) return true
    this.question?.answer(false)
    const isAllowed = await new Promise<boolean>((answer) => {
      this.question = { id: crypto.randomUUID(), uses: unknown, answer }
      this.questionTell()
    })
    if (isAllowed) this.know(unknown)
    loggerGet().info(`The player ${isAllowed ? 'allows' : 'does not allow'}: ${unknown.join(', ')}`)
    return isAllowed
  }

  questionGet(): ProgramQuestion | null {
    return this.question && { id: this.question.id, uses: this.question.uses }
  }

  questionAnswer(questionId: string, isAllowed: boolean) {
    if (this.question?.id !== questionId) return
    const { answer } = this.question
    this.question = null
    this.questionTell()
    answer(isAllowed)
  }

  private questionTell() {
    this.parts.apiBase.eventSend('programQuestion', this.questionGet())
  }

  /** Whether the file lies among the games and emulators that this user's local service has made. */
  private isOfLocalService(path: string): boolean {
    if (!this.parts.hasLocalService) return false
    const isOwn = (file: string) => statSync(file, { throwIfNoEntry: false })?.uid === (process.getuid?.() ?? 0)
    for (let folder = dirname(path); folder !== dirname(folder); folder = dirname(folder))
      if (/[\\/](emulators|games)$/.test(folder) && isOwn(join(dirname(folder), 'service.db'))) return isOwn(path)
    return false
  }
}
