// Input profiles of single games, such as light guns, and the button layout of a core.
import { existsSync, readFileSync } from 'node:fs'
import { GameInputProfileType, type SystemCodeType } from '../../../common/enumerations'
import type { LaunchSessionRemapFile, RetroarchCoreConfig, UserFile, UserGame } from '../../../common/records'
import { serviceAnswerOrThrow } from '../../../common/serviceAnswer'
import type { VantorApi } from '../../api/VantorApi'
import { loggerGet } from '../../system/LoggerApi'

export interface WebInputProfile {
  inputProfile: GameInputProfileType
  retroarchConfig: Record<string, number>
  coreOptions: RetroarchCoreConfig
  /** The pointer needs an overlay to reach the core, unless the core's web build reads a light gun by itself. */
  requiresPointerBridge: boolean
}

// RetroArch's device numbers: a joypad, a mouse, and three kinds of light gun.
const PAD = 1
const MOUSE = 258
const GUN = 260
const GUN_2 = 516
const GUN_3 = 772

type LightGunRow = [GameInputProfileType, SystemCodeType, coreKey: string, devices: number[], RetroarchCoreConfig]

const GENESIS_GUN = { genesis_plus_gx_gun_input: 'lightgun', genesis_plus_gx_gun_cursor: 'enabled' }
const FCEUMM_GUN = { fceumm_zapper_mode: 'lightgun', fceumm_show_crosshair: 'enabled' }
const NESTOPIA_GUN = { nestopia_zapper_device: 'lightgun', nestopia_zapper_crosshair: 'enabled' }
const SNES_JUSTIFIER = { snes9x_lightgun_mode: 'Lightgun', snes9x_justifier_crosshair: 'enabled' }
const PS1_GUN = { pcsx_rearmed_multitap1: 'disabled', pcsx_rearmed_multitap2: 'disabled' }
const PS1_GUNCON = {
  ...PS1_GUN,
  pcsx_rearmed_gunconadjustratiox: '1.000000',
  pcsx_rearmed_gunconadjustratioy: '1.000000',
}

const LIGHT_GUNS: readonly LightGunRow[] = [
  [
    'SMS_LIGHT_PHASER',
    'SMS',
    'genesis_plus_gx',
    [GUN, PAD],
    { ...GENESIS_GUN, genesis_plus_gx_left_border: 'disabled' },
  ],
  ['MD_MENACER', 'GENESIS', 'genesis_plus_gx', [GUN_2, PAD], GENESIS_GUN],
  ['MD_JUSTIFIER', 'GENESIS', 'genesis_plus_gx', [GUN_3, PAD], GENESIS_GUN],
  ['NES_ZAPPER', 'NES', 'fceumm', [PAD, MOUSE], FCEUMM_GUN],
  ['NES_ZAPPER_VS', 'NES', 'fceumm', [MOUSE, PAD], FCEUMM_GUN],
  ['NES_ZAPPER', 'NES', 'nestopia', [PAD, GUN], NESTOPIA_GUN],
  ['NES_ZAPPER_VS', 'NES', 'nestopia', [GUN, PAD], NESTOPIA_GUN],
  [
    'SNES_SUPER_SCOPE',
    'SNES',
    'snes9x',
    [PAD, GUN],
    { snes9x_lightgun_mode: 'Lightgun', snes9x_superscope_crosshair: 'enabled' },
  ],
  ['SNES_JUSTIFIER', 'SNES', 'snes9x', [PAD, GUN_2], SNES_JUSTIFIER],
  ['SNES_JUSTIFIER_DUAL', 'SNES', 'snes9x', [PAD, GUN_2, GUN_3], SNES_JUSTIFIER],
  ['PS1_GUNCON', 'PS1', 'pcsx_rearmed', [GUN, PAD], PS1_GUNCON],
  ['PS1_KONAMI_GUN', 'PS1', 'pcsx_rearmed', [GUN_2, PAD], PS1_GUN],
]

/** The folders in which RetroArch looks for a core's remap files: one for each name that the core has had. */
const REMAP_FOLDERS: Record<string, readonly string[] | undefined> = {
  fceumm: ['FCE Ultra', 'FCEUmm'],
  snes9x: ['Snes9x'],
  mgba: ['mGBA'],
  gambatte: ['Gambatte'],
  genesis_plus_gx: ['Genesis Plus GX'],
  mednafen_pce_fast: ['Beetle PCE FAST', 'Beetle PCE Fast'],
  mednafen_supergrafx: ['Beetle SuperGrafx', 'Beetle SGX'],
  parallel_n64: ['ParaLLEl N64'],
  pcsx_rearmed: ['PCSX-ReARMed'],
  melonDS: ['melonDS'],
}

// In the order of RetroArch's joypad buttons: each button is mapped to itself, the stick presses to nothing.
const BUTTONS = ['b', 'y', 'select', 'start', 'up', 'down', 'left', 'right', 'a', 'x', 'l', 'r', 'l2', 'r2']
const REMAP_DEFAULT = {
  ...Object.fromEntries(BUTTONS.map((button, id) => [`input_player1_btn_${button}`, id])),
  input_player1_btn_l3: -1,
  input_player1_btn_r3: -1,
}
const REMAP_FCEUMM = {
  input_player1_btn_l2: -1,
  input_player1_btn_r2: -1,
  input_player1_l2_axis: -1,
  input_player1_r2_axis: -1,
}

/** Null for the usual controllers, and for a device that the core does not support. */
export async function webInputProfileGet(
  apiVantor: Pick<VantorApi, 'userGameGet'>,
  { game, gameId, systemCode }: UserFile,
  coreKey: string,
): Promise<WebInputProfile | null> {
  const userGame = gameId ? await userGameRead(apiVantor, gameId) : null
  const inputProfile = userGame?.inputProfileOverride ?? userGame?.game?.inputProfile ?? game?.inputProfile
  if (inputProfile === GameInputProfileType.STANDARD_CONTROLLER)
    return { inputProfile, retroarchConfig: devicesOf([PAD, PAD, PAD]), coreOptions: {}, requiresPointerBridge: false }
  const row = LIGHT_GUNS.find(
    ([type, system, core]) => type === inputProfile && system === systemCode && core === coreKey,
  )
  if (!row) return null
  const [type, , , devices, coreOptions] = row
  return { inputProfile: type, retroarchConfig: devicesOf(devices), coreOptions, requiresPointerBridge: true }
}

async function userGameRead(apiVantor: Pick<VantorApi, 'userGameGet'>, gameId: string): Promise<UserGame | null> {
  try {
    return serviceAnswerOrThrow(await apiVantor.userGameGet(gameId))
  } catch {
    return null // The game's record in the file then tells its input profile.
  }
}

const devicesOf = (devices: number[]) =>
  Object.fromEntries(devices.map((device, index) => [`input_libretro_device_p${index + 1}`, device]))

/** Whether the core's web build reads the pointer as a light gun. A file beside the core says so. */
export function isLightGunBuiltIn(wasmPath: string): boolean {
  const path = wasmPath.replace(/\.wasm$/i, '.capabilities.json')
  if (path === wasmPath || !existsSync(path)) return false
  try {
    return JSON.parse(readFileSync(path, 'utf8'))?.rwebinputLightgun === true
  } catch (error) {
    const { message } = error as Error
    loggerGet().warn(`[WEB][lightgun] invalid core capabilities manifest path=${path}: ${message}`)
    return false
  }
}

export function webRemapFilesGet(coreKey: string, profile: WebInputProfile | null): LaunchSessionRemapFile[] {
  const layers = [REMAP_DEFAULT, coreKey === 'fceumm' ? REMAP_FCEUMM : {}, profile?.retroarchConfig ?? {}]
  const content = Object.entries(Object.assign({}, ...layers) as Record<string, number>)
    .map(([key, value]) => `${key} = "${value}"`)
    .join('\n')
  return (REMAP_FOLDERS[coreKey] ?? []).map((name) => ({ dirName: name, fileName: `${name}.rmp`, content }))
}
