// What the cloud has told about saves, for later decisions: which slots it has found empty, and whose content it lacks.
import type { Id } from '../../../common/records'
import { JsonFile } from '../../files/JsonFile'
import { saveWarn } from './saveParts'

interface Findings {
  /** Slots for which the cloud had no save when it was last asked. */
  emptySlots: string[]
  /** When the content of a save was first missing, in milliseconds since 1970. */
  missingSince: Record<Id, number>
}

const LIST_MAX = 2000
/** A storage that repairs itself needs less. */
const MISSING_FOR_GOOD_MS = 600_000

export class CloudFindings {
  private readonly findings: JsonFile<Findings>

  constructor(path: string) {
    this.findings = new JsonFile(path, () => ({ emptySlots: [], missingSince: {} }))
  }

  isEmpty(slot: string): boolean {
    return this.findings.value.emptySlots.includes(slot)
  }

  emptyNote(slot: string, isEmpty: boolean) {
    if (this.isEmpty(slot) === isEmpty) return
    const others = this.findings.value.emptySlots.filter((other) => other !== slot)
    this.store({ emptySlots: isEmpty ? [...others, slot].slice(-LIST_MAX) : others })
  }

  /** Whether the content of the save was missing ten minutes ago already, and has not come since. */
  isMissingForGood(saveId: Id): boolean {
    const since = this.findings.value.missingSince[saveId]
    return since !== undefined && Date.now() - since >= MISSING_FOR_GOOD_MS
  }

  missingNote(saveId: Id, isMissing: boolean) {
    const { [saveId]: since, ...others } = this.findings.value.missingSince
    if ((since !== undefined) === isMissing) return
    const missing = Object.entries(others).slice(1 - LIST_MAX)
    this.store({ missingSince: Object.fromEntries(isMissing ? [...missing, [saveId, Date.now()]] : missing) })
  }

  /** On a full disk the findings count until the program ends. */
  private store(changes: Partial<Findings>) {
    try {
      this.findings.set({ ...this.findings.value, ...changes })
    } catch (error) {
      saveWarn(`what the cloud has told cannot be noted: ${(error as Error).message}`)
    }
  }
}
