// Builds the RetroArch configuration and core options of a web launch: the program's defaults, then the player's
// changes.

import { isOwnSetting } from '../../../common/emulators/ownSettings'
import { OsType, type SystemCodeType } from '../../../common/enumerations'
import { isRecord } from '../../../common/isRecord'
import type {
  LauncherDescriptor,
  RetroarchConfig,
  RetroarchCoreConfig,
  UserEmulatorFileOverride,
} from '../../../common/records'
import { WEB_PREFS_FILE_NAME } from '../../../common/records/webPrefs'
import { apiListOrThrow } from '../../../common/serviceAnswer'
import type { VantorApi } from '../../api/VantorApi'
import { IniText } from '../../files/configFiles/IniText'
import type { LocalStorageApi } from '../../stores/LocalStorageApi'
import { buildSettingsGet } from '../../system/buildSettings'
import { loggerGet } from '../../system/LoggerApi'
import { overrideOf } from '../overrides/configOverridesSync'

/**
 * The lowest layer of the configuration. A key in the player's stored retroarch.cfg replaces the
 * one here; keys that are not stored there keep these values.
 */
const CONFIG: RetroarchConfig = {
  video_force_aspect: false,
  video_scale_integer: false,
  video_smooth: false,
  video_frame_delay: 0,
  audio_sync: true,
  video_vsync: true,
  audio_latency: 64,
  input_remap_binds_enable: true,
  input_hold_fast_forward_axis: '-3',
  input_rewind_axis: '+3',
  savestate_thumbnail_enable: true,
  global_core_options: true,
}
/**
 * Looked up by system first and core key second, because one core serves several systems:
 * genesis_plus_gx gets the border option for SMS but the two save memory options for SEGACD. The
 * inner keys must be spelled as coreKeyNormalize returns them, without `_libretro`.
 */
const CORE_CONFIGS: Partial<Record<SystemCodeType, Record<string, RetroarchCoreConfig>>> = {
  NES: { fceumm: { fceumm_palette: 'default' } },
  SMS: { genesis_plus_gx: { genesis_plus_gx_left_border: 'left border' } },
  SEGACD: {
    genesis_plus_gx: { genesis_plus_gx_system_bram: 'per game', genesis_plus_gx_cart_bram: 'per game' },
  },
  PS1: {
    pcsx_rearmed: {
      pcsx_rearmed_bios: 'auto',
      pcsx_rearmed_memcard2: 'disabled',
      pcsx_rearmed_region: 'auto',
    },
  },
}

/**
 * Both switches are optional. They are absent when nothing is stored or the stored text cannot be
 * read.
 */
export interface WebPrefs {
  scaleFx?: boolean
  retroAchievementsHardcore?: boolean
}

/**
 * The three parts come from three stored files of the same emulator, and each falls back on its
 * own when its file is absent.
 */
export interface WebConfig {
  retroarchConfig: RetroarchConfig
  retroarchCoreConfig: RetroarchCoreConfig
  webPrefs: WebPrefs
}

/** Never throws: without the player's stored settings, the game starts with the defaults. */
export async function webConfigGet(
  apiVantor: Pick<VantorApi, 'userEmulatorFileOverridesGet'>,
  { id: userEmulatorId }: LauncherDescriptor,
  coreId: string,
  coreKey: string,
  systemCode: SystemCodeType,
): Promise<WebConfig> {
  // Stays empty when the request fails, so the code below runs the same way and yields the
  // defaults.
  let overrides: UserEmulatorFileOverride[] = []
  try {
    const answer = await apiVantor.userEmulatorFileOverridesGet({ userEmulatorId, os: OsType.WEB })
    // Turns a failure answer into an exception, so it takes the same path as a rejected call.
    overrides = apiListOrThrow(answer, 'no answer')
  } catch (error) {
    loggerGet().warn(`user_emulator_files web config sync skipped: ${(error as Error).message}`)
  }
  // A file without a stored override reads as empty text.
  const storedOf = (fileName: string) => overrideOf(overrides, fileName, coreId)?.content ?? ''
  // Reads a stored file into key and value pairs. Nested values are dropped, and so are settings
  // that isOwnSetting claims, which therefore cannot replace a default.
  const entriesOf = (fileName: string) =>
    Object.entries(new IniText(storedOf(fileName)).recordGet())
      .filter(isSetting)
      .filter(([key, value]) => !isOwnSetting([key], value))
  // Later spreads win, so the order of the lines is what lets the player's values override the
  // defaults. A stored `video_smooth = "true"` ends as the boolean true in place of false. Core
  // options stay text, because String turns a boolean true into 'true'. A system or core without
  // defaults spreads undefined, which adds nothing.
  return {
    retroarchConfig: {
      ...CONFIG,
      ...Object.fromEntries(entriesOf('retroarch.cfg').map(([key, value]) => [key, valueRead(value)])),
    },
    retroarchCoreConfig: {
      ...CORE_CONFIGS[systemCode]?.[coreKey],
      ...Object.fromEntries(entriesOf('retroarch-core-options.cfg').map(([key, value]) => [key, String(value)])),
    },
    webPrefs: webPrefsRead(storedOf(WEB_PREFS_FILE_NAME)),
  }
}

/**
 * Narrows the type for the code after it. Null has the type 'object' as well, so it is filtered
 * out together with sections.
 */
const isSetting = (entry: [string, unknown]): entry is [string, string | boolean] => typeof entry[1] !== 'object'

/**
 * Gives stored text the kinds of values that the defaults above use: booleans, numbers and text.
 */
function valueRead(value: string | boolean): boolean | number | string {
  if (typeof value === 'boolean') return value
  const text = value.trim()
  if (/^(true|false)$/i.test(text)) return text.toLowerCase() === 'true'
  // Only plain decimal numbers are converted: "64" becomes 64 and "-0.5" becomes -0.5. "+3", "1e3"
  // and empty text stay text; Number would turn the last into 0.
  return /^-?\d+(\.\d+)?$/.test(text) ? Number(text) : text
}

/**
 * Empty text is read as an empty object and does not reach the catch. Valid JSON that isRecord
 * rejects also gives no preferences.
 */
function webPrefsRead(text: string): WebPrefs {
  try {
    const prefs: unknown = JSON.parse(text || '{}')
    return isRecord(prefs) ? prefs : {}
  } catch {
    return {} // The stored text is no JSON.
  }
}

/** The core signs in to RetroAchievements by itself, with these settings. */
export function retroAchievementsConfigGet(apiLocalStorage: Pick<LocalStorageApi, 'credentialsGet'>): RetroarchConfig {
  // The defaults cover missing fields, and the `??` covers a player who has stored no account at
  // all.
  const { username = '', password = '' } = apiLocalStorage.credentialsGet().retroAchievements ?? {}
  // Both values must have something besides spaces. With only one of them no cheevos setting is
  // returned, not even the switch that enables them. The log tells which is present, not what it
  // holds.
  if (!username.trim() || !password.trim()) {
    const has = `username present: ${!!username.trim()}, password present: ${!!password.trim()}`
    loggerGet().info(`[RA][cfg] no RA credentials found in local store — cheevos_* will NOT be applied (${has})`)
    return {}
  }
  loggerGet().info(`[RA][cfg] RA credentials applied for ${username.trim()}`)
  // Only the host names are compared, so a different path or port alone adds no custom host. When
  // one is added, it is the whole address. The URL constructor throws on text it cannot parse, and
  // nothing here catches that.
  const { retroAchievementsHost, retroAchievementsUrl } = buildSettingsGet()
  return {
    cheevos_enable: true,
    // Cores know the official host. Only another one has to be named.
    ...(new URL(retroAchievementsUrl).hostname !== retroAchievementsHost && {
      cheevos_custom_host: retroAchievementsUrl,
    }),
    cheevos_username: username.trim(),
    cheevos_password: password.trim(),
    cheevos_richpresence_enable: true,
    cheevos_visibility_unlock: true,
    cheevos_visibility_mastery: true,
    cheevos_visibility_lboard_start: true,
    cheevos_visibility_lboard_submit: true,
    cheevos_visibility_lboard_trackers: true,
  }
}
