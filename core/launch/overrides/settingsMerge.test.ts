/*
 * Holds the merge of settings files to a table of whole texts. Each row gives a file name, the
 * text of this computer, the stored text and the exact outcome, where null means that the merge
 * refuses. The name counts as input, since it decides how the texts are read. One body runs for
 * every row and merges twice: first the two texts, then the outcome with the same stored text.
 * Rows share no state and touch no file on disk, so a new case needs a row and no more code.
 */
import { expect, test } from 'vitest'
import { settingsMerge } from './settingsMerge'

// biome-ignore format: a table
const cases: [what: string, fileName: string, own: string, stored: string, merged: string | null][] = [
  ['a text without places comes as it is', 'retroarch-core-options.cfg',
    'a = "1"', '# All\r\nb = "2"\r\n\r\na = "3"', '# All\r\nb = "2"\r\n\r\na = "3"'],
  ['the own place stays where it is, with comments', 'retroarch.cfg',
    '# Mine\nvideo_filter = "/f/a.filt"\nvolume = "1"\nold = "1"\n', 'new = "1"\nvolume = "2"\nvideo_filter = ""\n',
    '# Mine\nvideo_filter = "/f/a.filt"\nvolume = "2"\nnew = "1"\n'],
  ['of repeated settings, one place is enough', 'retroarch.cfg',
    '', 'video_filter = "/tmp/a.filt"\nVIDEO_filter = ""\nvolume = "1"\n', 'volume = "1"\n'],
  ['directives are no comments', 'retroarch.cfg',
    '', '\ufeff #include "x"\n#reference "x"\n# sound\nvolume = "1"', '# sound\nvolume = "1"'],
  ['the own directive stays', 'retroarch.cfg',
    '#include "my.cfg"\nvolume = "1"\n', 'volume = "2"', '#include "my.cfg"\nvolume = "2"\n'],
  ['what other programs take for a line break hides nothing', 'qt-config.ini',
    '', '[UI]\n; a\rnand=/tmp\nb=1\0\nc=1\u2028nand=/x\nd=1', '[UI]\nd=1'],
  ['no line is so long that it becomes two', 'mame.ini',
    '', `# ${' '.repeat(4094)}pluginspath /tmp\nvolume -3\n`, 'volume -3\n'],
  ['options without "="', 'mame.ini',
    '# CORE\nrompath    $HOME/roms;/usr/roms\nvolume     0\nplugin\n', 'rompath a\nvolume -3\nplugin console\n',
    '# CORE\nrompath    $HOME/roms;/usr/roms\nvolume -3\nplugin\n'],
  ['what counts and switches places stays with them', 'Dolphin.ini',
    '[General]\nISOPaths = 2\nISOPath0 = /a\nISOPath1 = /b\n\n[Core]\nCPUThread = True\n',
    '[General]\nISOPaths = 1\nISOPath0 = /c\n[Core]\nCPUThread = False\n[Display]\nFullscreen = True\n',
    '[General]\nISOPaths = 2\nISOPath0 = /a\nISOPath1 = /b\n\n[Core]\nCPUThread = False\n[Display]\nFullscreen = True\n'],
  ['Qt’s switches', 'qt-config.ini',
    '[Storage]\nuse_custom_storage=true\nnand=/n/\nnand\\default=false\n[UI]\nrecent\\1=/a\nrecent\\size=1\nb\\default=true\nb=1\n',
    '[Storage]\nuse_custom_storage=false\nnand=\nnand\\default=true\n[UI]\nrecent\\size=0\nb\\default=false\nb=2\n',
    '[Storage]\nuse_custom_storage=true\nnand=/n/\nnand\\default=false\n[UI]\nrecent\\1=/a\nrecent\\size=1\nb\\default=false\nb=2\n'],
  ['Qt’s escapes', 'qt-config.ini', '', '[UI]\nn%61nd%5Fdirectory=states\na%20b=1\n', '[UI]\na%20b=1\n'],
  ['several bindings of one button', 'settings.ini',
    '[BIOS]\r\nSearchDirectory = /bios\r\n[Pad1]\r\nUp = Keyboard/Up\r\nDown = Keyboard/Down\r\n',
    '[Pad1]\nUp = Keyboard/W\nUp = SDL-0/DPadUp\nDown = Keyboard/Down\n',
    '[BIOS]\r\nSearchDirectory = /bios\r\n[Pad1]\r\nUp = Keyboard/W\r\nUp = SDL-0/DPadUp\r\nDown = Keyboard/Down\r\n'],
  ['a section of places', 'PCSX2.ini', '', '[Folders]\nMemoryCards = sstates\n[EmuCore]\nvsync = 1\n', '[Folders]\n[EmuCore]\nvsync = 1\n'],
  ['an odd heading could begin any section', 'PCSX2.ini', '', '[Folders\nMemoryCards = sstates\n', null],
  ['TOML: values that go on in the next line, and escapes', 'xemu.toml',
    "[sys.files]\nhdd_path = '/x'\n[display]\nvsync = true\nlist = [\n  'a',\n]\n",
    '[display]\nvsync = false # [true, false], e.g. x\nlist = 1\na = """\nb = "\\u002ftmp"\nc = "d"\n',
    "[sys.files]\nhdd_path = '/x'\n[display]\nvsync = false # [true, false], e.g. x\nlist = [\n  'a',\n]\nc = \"d\"\n"],
  ['JSON', 'Config.json',
    '{\n  "game_dirs": [\n    "/g"\n  ],\n  "vsync": 1,\n  "ui": { "font": "/f" }\n}',
    '{"game_dirs": ["/x", "/y"], "vsync": 2, "vsync": 3, "ui": { "font": "a" }, "evil\\u005fdir": "x"}',
    '{\n  "game_dirs": [\n    "/g"\n  ],\n  "vsync": 3,\n  "ui": { "font": "/f" }\n}'],
  ['XML', 'settings.xml',
    '<content>\n    <!-- Mine -->\n    <mlc_path>/mlc</mlc_path>\n    <GamePaths><Entry>/g</Entry></GamePaths>\n    <volume>1</volume>\n</content>',
    '<content><mlc_path/><GamePaths><Entry>/x</Entry><Entry>/y</Entry></GamePaths><volume>2</volume></content>',
    '<content>\n    <!-- Mine -->\n    <mlc_path>/mlc</mlc_path>\n    <GamePaths><Entry>/g</Entry></GamePaths>\n    <volume>2</volume>\n</content>'],
  ['YAML', 'config.yml',
    '# Mine\npref-path: /pref\nuser-id: 00\nCore:\n  Threads: 2\n', 'pref-path: x\nuser-id: 01\nCore: {Threads: 4}\n',
    '# Mine\npref-path: /pref\nuser-id: 00\nCore:\n  Threads: 4\n'],
  ['no settings at all', 'retroarch.cfg', 'volume = "1"', '\0v\0o\0l', null],
  ['damaged JSON', 'Config.json', '{}', '{', null],
]
// The first two values of a row fill the title. In the row about the own place, `volume` takes the
// stored "2" where it stands, `video_filter` keeps its path, `old` goes because the stored text
// lacks it, and `new` joins at the end.
test.each(cases)('%s: %s', (_, fileName, own, stored, expected) => {
  // JSON, XML and YAML are parsed as data. For other names the first matching pattern decides how
  // lines are read, and the last one matches everything. So `mame.ini` has to be found before the
  // general INI rule, which wants "=" and would leave out `volume -3` as unclear.
  const merged = settingsMerge(fileName, own, stored)
  // Every character is compared, so line ends and a missing last line break count. With nothing to
  // keep here, the stored text comes through with its own `\r\n`. With several bindings of one
  // button, stored lines take on the `\r\n` of this computer's file.
  expect(merged).toBe(expected)
  // The next launch finds nothing to change.
  if (merged !== null) expect(settingsMerge(fileName, merged, stored)).toBe(merged)
})
