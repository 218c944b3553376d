import type { UserGamePreferences } from '../../../common/channel'
import { type GameInputProfileType, RegionType, SystemCodeType } from '../../../common/enumerations'
import { isRecord } from '../../../common/isRecord'
import type { Game, Id, UserFile, UserGame } from '../../../common/records'
import { type EmulatorCommandsForm, emulatorCommandsForm, emulatorCommandsNormalize } from './emulatorCommands'

/** A file as the form holds it. */
export interface UserFileRow extends Pick<UserFile, 'id' | 'path' | 'systemCode' | 'region'> {
  title: string
  version: string
  overrideUserEmulatorId: Id | null
  emulatorCommands: EmulatorCommandsForm
}

/** All that the player changes and then saves together. */
export interface GameSettings {
  title: string
  titleSort: string
  inputProfileOverride: GameInputProfileType | null
  /** The file that starts without a question. */
  defaultUserFileId: Id | null
  userFiles: UserFileRow[]
}

export const userFileRowsBuild = (userFiles: readonly UserFile[] | undefined, platform: string): UserFileRow[] =>
  (userFiles ?? []).map((file) => ({
    id: file.id,
    title: file.title ?? '',
    version: file.version ?? '',
    path: file.path ?? '',
    systemCode: file.systemCode,
    emulatorCommands: emulatorCommandsForm(file, platform),
    region: file.region || RegionType.UNKNOWN,
    overrideUserEmulatorId: file.overrideUserEmulatorId ?? null,
  }))

const titleSortOf = ({ titleSort, title }: Game): string => titleSort || title || ''

export const gameSettingsOf = (game: Game, userGame: UserGame | null, platform: string): GameSettings => ({
  title: userGame?.title?.trim() ? userGame.title : (game.title ?? ''),
  titleSort: userGame?.titleSort?.trim() ? userGame.titleSort : titleSortOf(game),
  inputProfileOverride: userGame?.inputProfileOverride ?? null,
  defaultUserFileId: userGame?.defaultUserFileId ?? null,
  userFiles: userFileRowsBuild(userGame?.userFiles, platform),
})

/** Null leaves the catalogue's title in force. */
function ownText(text: string, ofCatalog: string): string | null {
  const own = text.trim()
  return own && own !== ofCatalog.trim() ? own : null
}

/** What the service is sent when the player saves. */
export const gameSettingsChanges = (settings: GameSettings, game: Game) => ({
  preferences: {
    title: ownText(settings.title, game.title ?? ''),
    titleSort: ownText(settings.titleSort, titleSortOf(game)),
    defaultUserFileId: settings.defaultUserFileId,
    inputProfileOverride: settings.inputProfileOverride,
  } satisfies UserGamePreferences,
  files: settings.userFiles.map(
    ({ id, title, version, emulatorCommands, systemCode, region, overrideUserEmulatorId }) => ({
      id,
      title: title.trim(),
      version: version || null,
      emulatorCommands: emulatorCommandsNormalize(emulatorCommands, systemCode),
      region: region || RegionType.UNKNOWN,
      overrideUserEmulatorId: overrideUserEmulatorId || null,
      // The emulator's own choice of a core holds for all its files.
      overrideUserEmulatorCoreId: null,
    }),
  ),
})

/** Why the settings cannot be saved yet, or null. */
export function gameSettingsMissing({ userFiles }: GameSettings): string | null {
  if (userFiles.some(({ title }) => !title.trim())) return 'Every game file needs a display title.'
  const isCommandMissing = ({ systemCode, emulatorCommands }: UserFileRow) =>
    systemCode === SystemCodeType.FMTOWNS && !emulatorCommands.cmdFile.trim()
  return userFiles.some(isCommandMissing) ? 'Every FM Towns file needs a command file.' : null
}

/**
 * The settings as the service has them now, with everything that the player has changed since `before`: a new cover, say,
 * brings a new record of the game, and must not take away a title that he is typing.
 */
export function gameSettingsMerge(now: GameSettings, before: GameSettings, typed: GameSettings): GameSettings {
  const rowOf = ({ userFiles }: GameSettings, id: Id) => userFiles.find((row) => row.id === id)
  return {
    ...changesKeep(now, before, typed),
    userFiles: now.userFiles.map((row) => changesKeep(row, rowOf(before, row.id), rowOf(typed, row.id))),
  }
}

function changesKeep<Value>(now: Value, before: Value | undefined, typed: Value | undefined): Value {
  if (before === undefined || typed === undefined) return now
  if (!isRecord(now) || !isRecord(before) || !isRecord(typed)) return Object.is(before, typed) ? now : typed
  return Object.fromEntries(
    Object.keys(now).map((name) => [name, changesKeep(now[name], before[name], typed[name])]),
  ) as Value
}
