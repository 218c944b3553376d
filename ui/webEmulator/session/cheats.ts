// Reads a session's cheats: RetroArch's cheat files, or cheats that are core options.
import { fileNameOf } from '../../../common/fileNameOf'
import type { LaunchSession, LaunchSessionCheatFile } from '../../../common/records'
import { coreCommandSend } from '../memory/coreMemory'
import type { Corvane } from '../runtime/Corvane'
import { RuntimeFileSystem } from '../runtime/RuntimeFileSystem'
import type { CheatEntry, CheatFile } from './WebEmulatorSession'

const CHEATS_FOLDER = `${RuntimeFileSystem.userdataDirectory}/cheats/vantor/`
const TRUE_WORDS = ['1', 'true', 'yes', 'on', 'enabled']

export function cheatFilesGet({ web: { webEmulatorAddons = {} } }: LaunchSession): CheatFile[] {
  const { cheatFiles = [], vfsInlineWrites = [] } = webEmulatorAddons
  const given = cheatFiles.map(givenRead).filter(({ entries }) => entries.length)
  if (given.length) return given
  return vfsInlineWrites
    .filter(({ fsPath }) => fsPath.includes(CHEATS_FOLDER))
    .flatMap(({ fsPath, content }) => cheatFileParse(fsPath, content) ?? [])
}

function givenRead({ id, title, mode, entries }: LaunchSessionCheatFile): CheatFile {
  return {
    id,
    title: title.trim() || 'Cheats',
    fsPath: '',
    mode,
    entries: entries
      .map((entry) => ({ ...entry, enabled: entry.enabledDefault }))
      // A cheat without a file can only be switched by a core option.
      .filter(({ coreOptionKey, description, code }) => coreOptionKey && (description || code)),
  }
}

/** Null when the file has no cheats. */
export function cheatFileParse(path: string, content: string): CheatFile | null {
  const entries = new Map<number, CheatEntry>()
  for (const line of content.split(/\r?\n/)) {
    const [, number, field, quoted] = /^\s*cheat(\d+)_(desc|code|enable)\s*=\s*(.*?)\s*$/i.exec(line) ?? []
    if (number === undefined || quoted === undefined) continue
    const index = Number(number)
    const entry = entries.get(index) ?? emptyEntry(index)
    entries.set(index, entry)
    const value = quoted
      .replace(/^(["'])(.*)\1$/, '$2')
      .replace(/\\(["\\])/g, '$1')
      .trim()
    if (field!.toLowerCase() === 'desc') entry.description = value || entry.description
    else if (field!.toLowerCase() === 'code') entry.code = value
    else entry.enabled = entry.enabledDefault = TRUE_WORDS.includes(value.toLowerCase())
  }
  if (!entries.size) return null
  const title = fileNameOf(path).replace(/\.(cht|ini)$/i, '')
  return {
    id: path,
    title: title || 'Cheats',
    fsPath: path,
    mode: 'retroarch_cht',
    entries: [...entries.values()].sort((a, b) => a.index - b.index),
  }
}

const emptyEntry = (index: number): CheatEntry => ({
  index,
  description: `Cheat ${index + 1}`,
  code: '',
  enabled: false,
  enabledDefault: false,
})

/** Loading a file makes the core forget the previous one and its enabled cheats. */
export function cheatFileLoad(corvane: Corvane, { mode, fsPath }: CheatFile) {
  if (mode === 'retroarch_cht') coreCommandSend(corvane.getEmscriptenModule(), `LOAD_CHEAT_FILE ${fsPath}`)
}

/** Returns whether the core supports it. */
export function cheatSwitch(corvane: Corvane, entry: CheatEntry): boolean {
  const module = corvane.getEmscriptenModule()
  const { coreOptionKey, coreOptionValueEnabled, coreOptionValueDisabled } = entry
  if (coreOptionKey) {
    const value = entry.enabled
      ? (coreOptionValueDisabled ?? '0 - Disabled')
      : (coreOptionValueEnabled ?? '1 - Enabled')
    coreCommandSend(module, `SET_CORE_OPTION ${coreOptionKey} "${value.replace(/["\\]/g, '\\$&')}"`)
    return true
  }
  if (!module._cmd_cheat_toggle_index || !module._cmd_cheat_apply_cheats) return false
  module._cmd_cheat_toggle_index(1, entry.index)
  return true
}
