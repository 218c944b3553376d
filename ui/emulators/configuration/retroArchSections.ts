// Sorts the 1500 keys of RetroArch's settings file into the sections of its menu, by the first words of each key.

export interface RetroArchSection {
  id: string
  label: string
  keyPrefixes: string[]
}

const row = (id: string, label: string, keyPrefixes: string): RetroArchSection => ({
  id,
  label,
  keyPrefixes: keyPrefixes.split(' '),
})

export const RETROARCH_CONFIG_SECTIONS: readonly RetroArchSection[] = [
  row('accessibility', 'Accessibility', 'accessibility'),
  row('ai_service', 'AI service', 'ai_service'),
  row('audio', 'Audio', 'audio microphone midi'),
  row(
    'video',
    'Video',
    'video vulkan crt_switch crt_video custom_viewport d3d10 d3d11 d3d12 flicker_filter vrr gamma_correction monitor current_resolution hdr',
  ),
  row('input', 'Input', 'input joypad keyboard_gamepad'),
  row(
    'menu',
    'Menu & UI',
    'content_show menu ozone xmb rgui materialui settings_show quick_menu menu_show playlist_show kiosk_mode ui_companion ui_menubar desktop_menu notification_show fps_show fps_update framecount_show',
  ),
  row('netplay', 'Netplay', 'netplay'),
  row('network', 'Network', 'network wifi webdav cloud_sync'),
  row('cheevos', 'RetroAchievements', 'cheevos'),
  row('cheats', 'Cheats', 'cheat_database apply_cheats'),
  row('recording', 'Recording & replay', 'recording record replay stdin'),
  row('streaming', 'Streaming', 'twitch facebook youtube facebook_stream ffmpeg'),
  row(
    'core',
    'Core & Libretro',
    'core_assets core_info core_option core_options core_set core_suggest core_updater libretro game_specific global_core_options filter_by_current_core builtin_imageviewer builtin_mediaplayer',
  ),
  row(
    'content',
    'Content & playlists',
    'content_database content_favorites content_history content_image content_music content_runtime content_video playlist history_list',
  ),
  row('savefiles', 'Saves & states', 'savestate savefile savefiles rewind run_ahead preemptive'),
  row(
    'paths',
    'Paths & assets',
    'assets_directory bundle_assets cache_directory dynamic_wallpapers screenshot screenshots thumbnails systemfiles',
  ),
  row('overlays', 'Overlays', 'overlay'),
  row('camera', 'Camera', 'camera'),
  row('bluetooth', 'Bluetooth', 'bluetooth'),
  row('driver_switch', 'Driver switch', 'driver_switch'),
  row('logging', 'Logging', 'log frontend_log log_to'),
  row('system', 'System', 'system check_firmware gamemode suspend vibrate location led discord'),
  row(
    'misc_gui',
    'Misc GUI',
    'aspect_ratio auto_overrides auto_remaps auto_shaders auto_screenshot autosave apply_cheats_after_toggle config_save desktop filter_by fastforward frame_time initial_disk memory pause perfcnt quit scan slowmotion soft sort statistics threaded user show_hidden_files',
  ),
  { id: 'general', label: 'General', keyPrefixes: [] },
]

const SECTION_BY_PREFIX = new Map(
  RETROARCH_CONFIG_SECTIONS.flatMap(({ id, keyPrefixes }) => keyPrefixes.map((prefix) => [prefix, id] as const)),
)

/** The longest matching prefix decides: "apply_cheats_after_toggle" does not belong to the cheats. */
export function retroArchSectionOf(key: string): string {
  for (let end = key.length; end > 0; end = key.lastIndexOf('_', end - 1)) {
    const id = SECTION_BY_PREFIX.get(key.slice(0, end))
    if (id) return id
  }
  return 'general'
}
