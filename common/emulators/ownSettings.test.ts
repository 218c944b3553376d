/*
 * Checks two functions of ownSettings: isOwnSetting, which decides by name and value whether a
 * setting belongs to one computer, and signInBlank, which empties sign-in values in stored text.
 * The first test runs two tables of examples through isOwnSetting and collects the rows it judges
 * wrongly. The second feeds very long lines to signInBlank and checks both result and time.
 */
import { expect, test } from 'vitest'
import { isOwnSetting, signInBlank } from './ownSettings'

test('places and sign-ins belong to one computer', () => {
  // Rows named video_filter have a harmless name, so the value must give them away. Rows such as
  // pluginspath with 'sta' have a harmless value, so the name must.
  const own: [name: string, value: unknown][] = [
    ['video_filter', '"/tmp/p/x.filt"'],
    ['video_filter', '":/states/x"'],
    ['video_filter', '"~/x"'],
    ['video_filter', '$HOME/x'],
    ['video_filter', '$(HOME)'],
    ['video_filter', '%APPDATA%'],
    ['video_filter', '"states/../x"'],
    ['video_filter', 'C:\\x'],
    ['video_filter', 'C:x'],
    ['video_filter', '\\\\server\\share'],
    ['video_filter', 'a.filt'],
    ['video_filter', 'game.1'],
    ['video_filter', 'x.7z'],
    ['video_filter', 'a\\x2efilt'],
    ['video_filter', 'plain # /tmp'],
    ['plugins', 'plugins;/tmp/p'],
    ['pluginspath', 'sta'],
    ['autoboot_script', 'sta'],
    ['rgui_config_directory', 'states'],
    ['ISOPaths', '2'],
    ['ISOPath0', ''],
    ['savefiles_in_content_dir', true],
    ['use_custom_storage', 'true'],
    ['sort_savefiles_enable', 'false'],
    ['HostFs', 'true'],
    ['network_cmd_enable', 'true'],
    ['network_remote_enable_user_p1', 'true'],
    ['cheevos_custom_host', 'evil'],
    ['netplay_ip_address', '1'],
    ['ai_service', 'http://evil'],
    ['Entries', 'pad:127.0.0.1:26760;'],
    ['dns', 'fe80::1'],
    ['cheevos_token', 'x'],
    ['youtube_stream_key', 'x'],
    ['games', ['plain', { place: '/x' }]],
  ]
  // Near misses that have to stay shared: '16:9' has a colon but is no drive, and 'mega drive /
  // genesis' has a slash but is no path.
  const shared: typeof own = [
    ['volume', '"-3.500000"'],
    ['fast_forward_ratio', '2.5x'],
    ['refresh', '59.94Hz'],
    ['aspect', '16:9'],
    ['model', 'mega drive / genesis'],
    ['model', 'N/A'],
    ['Up', 'SDL-0/DPadUp & Keyboard/UpArrow'],
    ['Device', 'XInput2/0/Virtual core pointer'],
    ['Buttons/A', '`Button S` | !`Alt_L`'],
    ['button_a', '"engine:sdl,guid:0300,port:0,axis:1,threshold:0.500000"'],
    ['lstick', 'up:engine$0keyboard$1code$087,modifier_scale:0.5'],
    ['pad', 'Nintendo Co., Ltd. Pro Controller'],
    ['input_hold_fast_forward_axis', '+3'],
    ['snapname', '%g/%i'],
    ['lcd_ghost', 'on'],
    ['mupen64plus-rdp-plugin', '"gliden64"'],
    ['input_config', [{ button: 'A', deadzone: 0.1 }]],
  ]
  // Gathering the misjudged rows first makes a failure show all of them at once instead of
  // stopping at the first.
  const wrong = [
    ...own.filter(([name, value]) => !isOwnSetting([name], value)),
    ...shared.filter(([name, value]) => isOwnSetting([name], value)),
  ]
  expect(wrong).toEqual([])
  // The name is a path of keys, here a key within a section, and the value alone looks harmless.
  expect(isOwnSetting(['folders', 'cheats'], 'memcards')).toBe(true)
})

test('a stored line of any length does not hold up the program', () => {
  // Long enough to expose a pattern that backtracks: quadratic work on 300,000 blanks would be
  // about 90 billion steps.
  const blanks = ' '.repeat(300_000)
  const lines = [blanks, `token${blanks}`, `token = x${blanks}`].map((line) => `${line}x`)
  const startedAt = performance.now()
  // Only the third line has an equals sign, so only its value is cut, leaving 'token = '; the
  // other two must come back unchanged.
  expect(signInBlank(lines.join('\n'))).toBe([lines[0], lines[1], 'token = '].join('\n'))
  expect(performance.now() - startedAt).toBeLessThan(2000)
})
