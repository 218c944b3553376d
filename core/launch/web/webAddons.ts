// Additions to the core's settings and files that only some launches need: a shader, an overlay for light guns, cheats.
import { existsSync } from 'node:fs'
import { join } from 'node:path'
import type { RetroarchConfig, RetroarchCoreConfig, WebEmulatorAddons } from '../../../common/records'
import { CORE_HOME } from './coreHome'
import type { WebCheats } from './webCheats'
import { isLightGunBuiltIn, type WebInputProfile } from './webInputProfile'

/** What one addition contributes to the launch. */
export interface WebAddon {
  retroarchConfig?: RetroarchConfig
  retroarchCoreConfig?: RetroarchCoreConfig
  /** Core options that the cheat panel switches. */
  cheatCoreConfig?: RetroarchCoreConfig
  vfsHydrate?: WebEmulatorAddons['vfsHydrate']
  vfsInlineWrites?: WebEmulatorAddons['vfsInlineWrites']
  cheatFiles?: WebEmulatorAddons['cheatFiles']
  cheatsUnavailableInHardcore?: true
}

const SHADERS_FOLDER = `${CORE_HOME}/bundle/shaders/shaders_glsl`
const SHADER = 'scalefx/scalefx.glslp'
const SHADER_FILES = [SHADER, ...[0, 1, 2, 3, 4].map((pass) => `scalefx/shaders/scalefx-pass${pass}.glsl`)]
const SHADER_PRESET = `${CORE_HOME}/userdata/config/global.glslp`

/** The shader's files are not ours, and a build may come without them. */
export const hasScaleFx = (resourcesFolder: string): boolean =>
  SHADER_FILES.every((file) => existsSync(join(resourcesFolder, 'shaders', 'glsl-shaders', file)))

/** The shader that smooths the edges of pixels. */
export function shaderAddon(resourcesFolder: string): WebAddon {
  if (!hasScaleFx(resourcesFolder)) return {}
  return {
    retroarchConfig: { video_shader_enable: true, video_smooth: false, video_shader: SHADER_PRESET },
    vfsHydrate: SHADER_FILES.map((file) => ({
      httpPath: `/static/shaders/glsl-shaders/${file}`,
      fsPath: `${SHADERS_FOLDER}/${file}`,
    })),
    vfsInlineWrites: [{ fsPath: SHADER_PRESET, content: `#reference "${SHADERS_FOLDER}/${SHADER}"\n` }],
  }
}

const OVERLAYS_FOLDER = `${CORE_HOME}/userdata/overlays`
const POINTER_OVERLAY = `${OVERLAYS_FOLDER}/pointer-bridge/pointer-bridge`

/** An invisible overlay over the whole picture. It passes the pointer to cores that cannot read it as a light gun. */
const pointerBridge = {
  retroarchConfig: {
    input_overlay_enable: true,
    input_overlay_pointer_enable: true,
    input_overlay_enable_autopreferred: false,
    input_overlay: `${POINTER_OVERLAY}.cfg`,
    overlay_directory: OVERLAYS_FOLDER,
    input_overlay_opacity: 0,
    input_overlay_hide_when_gamepad_connected: false,
  },
  vfsHydrate: [{ httpPath: '/static/overlays/pointer-bridge/pointer-bridge.png', fsPath: `${POINTER_OVERLAY}.png` }],
  vfsInlineWrites: [
    {
      fsPath: `${POINTER_OVERLAY}.cfg`,
      content: [
        'overlays = 1',
        'overlay0_overlay = pointer-bridge.png',
        'overlay0_full_screen = true',
        'overlay0_descs = 0',
        '',
      ].join('\n'),
    },
  ],
}

export const inputProfileAddon = (profile: WebInputProfile, wasmPath: string): WebAddon => {
  const { retroarchConfig, coreOptions, requiresPointerBridge } = profile
  if (!requiresPointerBridge || isLightGunBuiltIn(wasmPath))
    return { retroarchConfig, retroarchCoreConfig: coreOptions }
  return {
    ...pointerBridge,
    retroarchConfig: { ...retroarchConfig, ...pointerBridge.retroarchConfig },
    retroarchCoreConfig: coreOptions,
  }
}

export const cheatsAddon = ({ files, retroarchConfig, retroarchCoreConfig, cheatFiles }: WebCheats): WebAddon => ({
  retroarchConfig,
  cheatCoreConfig: retroarchCoreConfig,
  vfsInlineWrites: files,
  cheatFiles,
})

/** Undefined when there is nothing to add. */
export function webEmulatorAddonsCreate(addons: WebAddon[]): WebEmulatorAddons | undefined {
  const merged: WebEmulatorAddons = {
    retroarchConfig: Object.assign({}, ...addons.map(({ retroarchConfig }) => retroarchConfig)),
    retroarchCoreConfig: Object.assign(
      {},
      ...addons.flatMap(({ retroarchCoreConfig, cheatCoreConfig }) => [retroarchCoreConfig, cheatCoreConfig]),
    ),
    vfsHydrate: addons.flatMap(({ vfsHydrate }) => vfsHydrate ?? []),
    vfsInlineWrites: addons.flatMap(({ vfsInlineWrites }) => vfsInlineWrites ?? []),
    cheatFiles: addons.flatMap(({ cheatFiles }) => cheatFiles ?? []),
    ...(addons.some(({ cheatsUnavailableInHardcore }) => cheatsUnavailableInHardcore) && {
      cheatsUnavailableInHardcore: true,
    }),
  }
  const filled = Object.entries(merged).filter(([, value]) => value === true || Object.keys(value).length)
  return filled.length ? Object.fromEntries(filled) : undefined
}
