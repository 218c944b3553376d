// Writes a game's cheats as files that the web core reads: RetroArch's .cht for consoles, FBNeo's INI for arcade games.
import { RegionType, SystemCodeType } from '../../../common/enumerations'
import type {
  GameCheat,
  GameCheatEntry,
  LaunchSessionCheatFile,
  RetroarchConfig,
  RetroarchCoreConfig,
  UserFile,
  WebEmulatorAddons,
} from '../../../common/records'
import { serviceAnswerOrThrow } from '../../../common/serviceAnswer'
import type { VantorApi } from '../../api/VantorApi'
import { loggerGet } from '../../system/LoggerApi'
import { CORE_HOME } from './coreHome'

/**
 * What one launch's cheats add. cheatsAddon hands `files` on as inline writes and
 * `retroarchCoreConfig` as the core options of the cheat panel, which webEmulatorAddonsCreate
 * merges together with the other core options.
 */
export interface WebCheats {
  files: NonNullable<WebEmulatorAddons['vfsInlineWrites']>
  retroarchConfig: RetroarchConfig
  retroarchCoreConfig: RetroarchCoreConfig
  /** The cheats as the cheat panel lists them. */
  cheatFiles: LaunchSessionCheatFile[]
}

/**
 * Both cheat paths in the configuration and the console files start from this folder, so they have
 * to change together.
 */
const CHEATS_FOLDER = `${CORE_HOME}/userdata/cheats`
const NATIVE_FOLDER = 'fbneo/cheats'
/**
 * The `importSource` of sets that carry FBNeo's own INI text. These sets never become numbered
 * console files, and only their entries can get a core option key.
 */
const FBNEO_SOURCE = 'FBNEO_INI'

/**
 * Null, undefined and blank text all become the empty string, so callers need a single check.
 */
const textOf = (text: string | null | undefined) => text?.trim() ?? ''
/**
 * A set without `entries` compares undefined with 0, which is false, so it counts only when it has
 * ready .cht text.
 */
const hasCheats = ({ launchChtContent, entries }: GameCheat) => textOf(launchChtContent) !== '' || entries?.length > 0

/** Failures are only logged: a game also starts without its cheats. */
export async function cheatSetsGet(
  apiVantor: Pick<VantorApi, 'gameCheatForLaunchGet'>,
  { gameId, systemCode, region }: UserFile,
): Promise<GameCheat[]> {
  // Console cheats fit only one region's release. Arcade cheats are chosen by the game's file name.
  if (!gameId || (systemCode !== SystemCodeType.MAME && (!region || region === RegionType.UNKNOWN))) return []
  try {
    // Inside the try, since a failure that the service reports as an answer throws here and then
    // ends like a rejected call: logged, with an empty list.
    const answer = serviceAnswerOrThrow(await apiVantor.gameCheatForLaunchGet({ gameId, systemCode, region }))
    // A set may hold nothing but raw INI text. hasCheats would drop it, yet arcadeFilesCreate
    // needs exactly that text.
    return Array.isArray(answer) ? answer.filter((set) => hasCheats(set) || textOf(set.rawCheatSource) !== '') : []
  } catch (error) {
    const about = `gameId=${gameId} system=${systemCode}`
    loggerGet().warn(`[WEB][cheats] failed to resolve launch cheats ${about}: ${(error as Error).message}`)
    return []
  }
}

/** Null when no cheat fits the core. `gameName` is the game file's name without its extension. */
export function webCheatsCreate(
  sets: GameCheat[],
  isArcade: boolean,
  gameName: string,
  coreTitle: string,
  systemDirectory: unknown,
): WebCheats | null {
  // The two formats share no files: arcade games get one INI text, console games one .cht file for
  // each usable set and one more under the core's title.
  const files = isArcade
    ? arcadeFilesCreate(sets, gameName, systemDirectory)
    : consoleFilesCreate(sets, gameName, coreTitle)
  // The files decide, not the sets. An arcade game whose sets have entries but no raw FBNeo source
  // gets null here, and so no cheat list for the panel either.
  if (!files.length) return null
  return {
    files,
    retroarchConfig: {
      cheat_database_path: CHEATS_FOLDER,
      cheat_settings_path: `${CHEATS_FOLDER}/vantor`,
      cheat_enable: true,
      apply_cheats_after_load: true,
    },
    retroarchCoreConfig: isArcade ? { 'fbneo-cheat': 'enabled', 'fbneo-cheats': 'enabled' } : {},
    cheatFiles: isArcade
      ? sets.map((set) => cheatFileCreate(set, gameName)).filter(({ entries }) => entries.length)
      : [],
  }
}

/**
 * Writes each usable set that is not an FBNeo one under its own title, then repeats the first
 * usable set, whatever its source, under the core's title and the game's name.
 */
function consoleFilesCreate(sets: GameCheat[], gameName: string, coreTitle: string): WebCheats['files'] {
  const usable = sets.filter(hasCheats)
  const counts = new Map<string, number>()
  const files = usable
    .filter(({ importSource }) => importSource !== FBNEO_SOURCE)
    .map((set) => {
      const name = fileNameOf(set.title)
      // Equal titles would overwrite each other. Two sets named "Infinite Lives" become "Infinite
      // Lives.cht" and "Infinite Lives_2.cht". Names are counted after cleaning, so titles that
      // differ only in removed characters are told apart, too.
      const count = (counts.get(name) ?? 0) + 1
      counts.set(name, count)
      const fsPath = `${CHEATS_FOLDER}/vantor/${name}${count > 1 ? `_${count}` : ''}.cht`
      return { fsPath, content: chtTextOf(set) }
    })
  // RetroArch loads a cheat file with the game's name by itself.
  const folder = coreTitle.trim()
  // Without a core title there is no folder to put the file in, and without a usable set there is
  // no `usable[0]`.
  if (folder && usable.length)
    files.push({ fsPath: `${CHEATS_FOLDER}/${folder}/${gameName}.cht`, content: chtTextOf(usable[0]) })
  return files
}

function arcadeFilesCreate(sets: GameCheat[], gameName: string, systemDirectory: unknown): WebCheats['files'] {
  // The first FBNeo set with raw text wins; the text of later ones is not merged in.
  const source = sets.find((set) => set.importSource === FBNEO_SOURCE && textOf(set.rawCheatSource))?.rawCheatSource
  if (!source) return []
  // The configured system folder may be the same as the fixed one. The Set then leaves one folder,
  // so the file is written once.
  const folders = new Set([systemDirectoryOf(systemDirectory), `${CORE_HOME}/userdata/system`])
  return [...folders].map((folder) => ({
    fsPath: `${folder}/${NATIVE_FOLDER}/${gameName}.ini`,
    content: `${source.trim()}\n`,
  }))
}

/**
 * Accepts the setting as it stands in a configuration, with or without quotes. The quotes go
 * first, because a closing quote would hide the slashes at the end: `"/data/system/"` becomes
 * /data/system. An empty value, or one of slashes alone, falls back to the core's own system
 * folder.
 */
function systemDirectoryOf(value: unknown): string {
  const path = String(value ?? '')
    .trim()
    .replace(/^["']/, '')
    .replace(/["']$/, '')
    .trim()
  return path.replace(/\/+$/, '') || `${CORE_HOME}/system`
}

/**
 * Removes characters that file names cannot hold on common systems, slashes among them, so a title
 * cannot lead into another folder. "Lives: 9/9" becomes "Lives 99", and a title with nothing left
 * becomes "game".
 */
const fileNameOf = (title: string) =>
  title
    .replace(/[\\/:*?"<>|]/g, '')
    .replace(/\s+/g, ' ')
    .trim() || 'game'

/**
 * Ready text from the service wins over the entries. Without it `entries` must be there, which
 * holds since callers pass only sets that hasCheats has accepted.
 */
function chtTextOf({ launchChtContent, entries }: GameCheat): string {
  const ready = textOf(launchChtContent)
  if (ready) return `${ready}\n`
  // The keys are numbered by position in the list, not by the entry's own `index`. They run from 0
  // without gaps, matching the count in the `cheats` line.
  const lines = entries.flatMap((entry, index) =>
    Object.entries(chtEntryOf(entry, index)).map(([key, value]) => `cheat${index}_${key} = ${quoted(value)}`),
  )
  return [...lines, `cheats = ${quoted(String(entries.length))}`, ''].join('\n')
}

/**
 * Backslashes are doubled before the quotes are escaped. The other way round, the backslash added
 * before a quote would be doubled as well and the quote would end the value early.
 */
const quoted = (text: string) => `"${text.replaceAll('\\', '\\\\').replaceAll('"', '\\"')}"`

/**
 * A code that memoryValueOf can read gets the memory fields as well; any other keeps just its
 * description, code and switch. Only a literal true in `enabledDefault` turns a cheat on.
 */
function chtEntryOf({ description, code, enabledDefault }: GameCheatEntry, index: number): Record<string, string> {
  const entry = { desc: description || `Cheat ${index + 1}`, code, enable: String(enabledDefault === true) }
  const memory = memoryValueOf(code)
  if (!memory) return entry
  return {
    ...entry,
    address: String(memory.address),
    value: String(memory.value),
    handler: '1',
    cheat_type: '1',
    // RetroArch's code for the size: 3 is 8 bits, 4 is 16 bits.
    memory_search_size: memory.value > 255 ? '4' : '3',
    big_endian: 'false',
    address_bit_position: '255',
  }
}

/**
 * An FBNeo cheat is a list of processor, address and value. RetroArch's cheat files hold one address, so the first
 * counts.
 */
function memoryValueOf(code: string): { address: number; value: number } | null {
  const pieces = code.split(',').map((piece) => piece.trim())
  // Empty pieces are dropped first, since Number('') is 0 and a comma at the end would add a false
  // number. Number also reads hexadecimal text such as 0x63.
  const numbers = pieces.filter(Boolean).map(Number)
  // Moves in steps of three and needs a full group. "0,0xFF8000,0x63" gives address 16744448 and
  // value 99, while a code without commas has one piece and ends in null.
  for (let at = 0; at + 2 < numbers.length; at += 3) {
    const group = numbers.slice(at, at + 3)
    if (!group.every(Number.isFinite)) continue
    // The processor number is skipped. Negative numbers become 0 and fractions are cut off.
    const [, address, value] = group.map((number) => Math.max(0, Math.trunc(number)))
    return { address, value }
  }
  return null
}

/** For arcade games, the core has one option for each cheat. */
function cheatFileCreate({ id, title, importSource, entries }: GameCheat, gameName: string): LaunchSessionCheatFile {
  // Only FBNeo sets are switched through core options; the mode tells the panel which kind it has.
  const isOption = importSource === FBNEO_SOURCE
  return {
    id,
    title: title.trim() || 'Cheats',
    mode: isOption ? 'fbneo_core_option' : 'retroarch_cht',
    entries: (entries ?? []).flatMap((entry, position) => {
      // Entries with neither description nor code are left out. `position` still counts them, so
      // the fallback index of later entries does not shift.
      const [description, code] = [textOf(entry.description), textOf(entry.code)]
      if (!description && !code) return []
      // The key needs both a whole block index and a name. Block 2 of the game sf2 with the name
      // Infinite_Time gives fbneo-cheat-2-sf2-Infinite_Time. Otherwise the entry is listed without
      // a key.
      const name = textOf(entry.fbneoOptionNameSanitized)
      const on = textOf(entry.fbneoOptionValueEnabled)
      const off = textOf(entry.fbneoOptionValueDisabled)
      return {
        index: Number.isInteger(entry.index) ? entry.index : position,
        description,
        code,
        enabledDefault: entry.enabledDefault === true,
        ...(isOption &&
          Number.isInteger(entry.fbneoBlockIndex) &&
          name && { coreOptionKey: `fbneo-cheat-${entry.fbneoBlockIndex}-${gameName}-${name}` }),
        ...(on && { coreOptionValueEnabled: on }),
        ...(off && { coreOptionValueDisabled: off }),
      }
    }),
  }
}
