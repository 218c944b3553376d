// The options of a launch with all files loaded and all settings merged with the defaults.
import type { CorePadsGet } from './corePads'
import { type FileContent, LaunchFile, type Resolvable, valueResolve } from './LaunchFile'
import { setImmediateShimRemove } from './setImmediateShim'

export type RetroarchConfig = Record<string, string | number | boolean | undefined>

export interface LaunchProgress {
  phase: 'corvane' | 'emulator'
  stage: string
  /** From 0 to 100. */
  progress: number
  message: string
}

/**
 * One file, several or none. `filesOf` turns each of these into a list.
 */
type Files = Resolvable<FileContent | FileContent[] | null | undefined>

/**
 * What a caller gives for a launch. `launchOptionsResolve` loads the files and fills in what is
 * missing.
 */
export interface CorvaneOptions {
  element: HTMLCanvasElement
  /**
   * Laid over a black background and pixelated rendering, so it can replace both.
   */
  style?: Partial<CSSStyleDeclaration>
  size?: 'auto' | { width: number; height: number }
  /**
   * The name also names the two files: `name.js` and `name.wasm`.
   */
  core: { name: string; js: Resolvable<FileContent>; wasm: Resolvable<FileContent> }
  rom?: Files
  bios?: Files
  shader?: Files
  sram?: Resolvable<FileContent | null | undefined>
  /** A save state that the core loads at its start. */
  state?: Resolvable<FileContent | null | undefined>
  /**
   * 'srm' when it is missing.
   */
  sramType?: string
  /**
   * Laid over `retroarchConfigDefaults` key by key. A key given as undefined still replaces its
   * default.
   */
  retroarchConfig?: RetroarchConfig
  /**
   * Has no defaults; it is only copied.
   */
  retroarchCoreConfig?: RetroarchConfig
  emscriptenModule?: Record<string, unknown>
  /** The page's gamepads when it is missing. */
  padsGet?: CorePadsGet
  /**
   * Handed to each file that is loaded, and looked at by `launchAbortCheck`.
   */
  signal?: AbortSignal
  /** Whether the core gets keys wherever the focus is. */
  respondToGlobalEvents?: boolean
  waitForInteraction?(start: { done(): void }): void
  onProgress?(progress: LaunchProgress): void | Promise<void>
}

/** RetroArch hotkeys that are unbound because the program uses the same keys. */
const UNBOUND_HOTKEYS = [
  'audio_mute',
  'cheat_index_minus',
  'cheat_index_plus',
  'cheat_toggle',
  'desktop_menu_toggle',
  'exit_emulator',
  'fps_toggle',
  'frame_advance',
  'game_focus_toggle',
  'grab_mouse_toggle',
  'hold_fast_forward',
  'hold_slowmotion',
  'load_state',
  'netplay_game_watch',
  'netplay_player_chat',
  'pause_toggle',
  'reset',
  'rewind',
  'save_state',
  'screenshot',
  'shader_next',
  'shader_prev',
  'shader_toggle',
  'state_slot_decrease',
  'state_slot_increase',
  'toggle_fast_forward',
  'toggle_fullscreen',
  'volume_down',
  'volume_up',
]

/**
 * The two computed parts give `input_player1_analog_dpad_mode: 1` up to player 4, and entries such
 * as `input_reset: 'nul'`, the value that `keyCodeOf` reads as no key. The caller's settings are
 * spread after these, so a caller can bind a hotkey again.
 */
const retroarchConfigDefaults: RetroarchConfig = {
  menu_driver: 'rgui',
  menu_navigation_browser_filter_supported_extensions_enable: false,
  notification_show_when_menu_is_alive: true,
  savestate_auto_load: true,
  savestate_thumbnail_enable: true,
  stdin_cmd_enable: true,
  video_shader_enable: true,
  ...Object.fromEntries([1, 2, 3, 4].map((player) => [`input_player${player}_analog_dpad_mode`, 1])),
  ...Object.fromEntries(UNBOUND_HOTKEYS.map((name) => [`input_${name}`, 'nul'])),
}

/** Throws when the launch was aborted. Call it after every wait. */
export function launchAbortCheck(signal: AbortSignal | undefined) {
  if (!signal?.aborted) return
  // The shim sits on the global object and would outlive the launch. Removing it does nothing when
  // it was not installed.
  setImmediateShimRemove()
  throw new Error('Launch aborted')
}

/**
 * The result of `launchOptionsResolve`. A kind of file that was not given is an empty list here,
 * or null for `sram` and `state`, so later steps need not tell undefined from null.
 */
export interface LaunchOptions
  extends Pick<CorvaneOptions, 'element' | 'style' | 'signal' | 'waitForInteraction' | 'onProgress'> {
  size: 'auto' | { width: number; height: number }
  core: { name: string; js: LaunchFile; wasm: LaunchFile }
  rom: LaunchFile[]
  bios: LaunchFile[]
  shader: LaunchFile[]
  sram: LaunchFile | null
  state: LaunchFile | null
  sramType: string
  retroarchConfig: RetroarchConfig
  retroarchCoreConfig: RetroarchConfig
  emscriptenModule: Record<string, unknown>
  padsGet: CorePadsGet
  respondToGlobalEvents: boolean
}

/**
 * Loads all files side by side, then merges the settings. It rejects as soon as one file fails,
 * and when the signal was aborted by the time everything is there.
 */
export async function launchOptionsResolve(options: CorvaneOptions): Promise<LaunchOptions> {
  const { element, signal, core, style } = options
  // Changes the caller's own element, before the first wait.
  element.id = 'canvas'
  const fileOf = (raw: Resolvable<FileContent | null | undefined>, name?: string) =>
    LaunchFile.create({ raw, name, signal })
  const filesOf = async (given: Files) => {
    // Resolved first, because only the content shows whether it is one file or a list.
    const content = await valueResolve(given as Resolvable<FileContent | FileContent[] | null | undefined>)
    // Null and undefined give an empty list, a single file a list of one.
    const list = Array.isArray(content) ? content : content ? [content] : []
    // Keeps the order in which the files were given, whichever is ready first.
    return Promise.all(list.map((file) => fileOf(file)))
  }
  const optionalFileOf = async (given: CorvaneOptions['sram']) => {
    const content = await valueResolve(given as Resolvable<FileContent | null | undefined>)
    // No `LaunchFile` is made for missing content, so null remains the sign that there is no such
    // file.
    return content ? fileOf(content) : null
  }
  // The names on the left follow the order of the calls below; a new file has to be added at the
  // same place in both.
  const [js, wasm, rom, bios, shader, sram, state] = await Promise.all([
    fileOf(core.js, `${core.name}.js`),
    fileOf(core.wasm, `${core.name}.wasm`),
    filesOf(options.rom),
    filesOf(options.bios),
    filesOf(options.shader),
    optionalFileOf(options.sram),
    optionalFileOf(options.state),
  ])
  // An abort does not have to make the loading fail, so it is checked once more before the options
  // are handed out.
  launchAbortCheck(signal)
  return {
    element,
    signal,
    style: { backgroundColor: 'black', imageRendering: 'pixelated', ...style },
    size: options.size ?? 'auto',
    core: { name: core.name, js, wasm },
    rom,
    bios,
    shader,
    sram,
    state,
    sramType: options.sramType ?? 'srm',
    retroarchConfig: { ...retroarchConfigDefaults, ...options.retroarchConfig },
    retroarchCoreConfig: { ...options.retroarchCoreConfig },
    emscriptenModule: options.emscriptenModule ?? {},
    padsGet: options.padsGet ?? (() => navigator.getGamepads?.() ?? []),
    respondToGlobalEvents: options.respondToGlobalEvents ?? true,
    waitForInteraction: options.waitForInteraction,
    onProgress: options.onProgress,
  }
}
