// Names by which a PC game is told apart from launchers, installers and libraries beside it. All are in lower case.

/** The extensions of PC games when the service lists none. */
export const DEFAULT_GAME_EXTENSIONS = ['exe']

/** Folders whose names contain one of these hold no games. */
export const SKIP_FOLDERS = [
  'directx',
  'redist',
  'redistributables',
  '_commonredist',
  '__installer',
  'support',
  'dotnet',
  'vcredist',
  'physx',
  'easyanticheat',
  'battleye',
  'binaries',
]

/** Subfolders in which a game keeps its executables when its own folder has none. The first that has any counts. */
export const EXECUTABLE_FOLDERS = ['bin', 'binaries', 'game', 'bin64', 'win64', 'x64']

/** Folder names that never are the title of a game. */
export const GENERIC_FOLDER_NAMES = new Set(['bin', 'binaries', 'exe', 'game', 'games', 'win64', 'x64', 'win32', 'x86'])

/** Such folder names are no titles either. */
export const VERSION_NUMBER = /^v?\d+(\.\d+)*$/

/** Executables that are installers, updaters, crash reporters and the like. */
export const SKIP_EXECUTABLES = new Set([
  'unins000.exe',
  'unins001.exe',
  'uninstall.exe',
  'setup.exe',
  'install.exe',
  'installer.exe',
  'launcher.exe',
  'updater.exe',
  'update.exe',
  'maintenancetool.exe',
  'crashreporter.exe',
  'crash_reporter.exe',
  'crashhandler.exe',
  'crashpad_handler.exe',
  'crashreportclient.exe',
  'bugreporter.exe',
  'bugsplat.exe',
  'bugsplatrc.exe',
  'bugsplatrc64.exe',
  'bugsplathd.exe',
  'bugsplathd64.exe',
  'unitycrashhandler.exe',
  'unitycrashhandler32.exe',
  'unitycrashhandler64.exe',
  'unrealcefsubprocess.exe',
  'cefsharp.browsersubprocess.exe',
  'ue4prereqsetup.exe',
  'ue4prereqsetup_x64.exe',
  'ue4prereqsetup_x86.exe',
  'ueprereqsetup_x64.exe',
  'ueprereqsetup_x86.exe',
  'vcredist.exe',
  'vcredist_x64.exe',
  'vcredist_x86.exe',
  'vc_redist.x64.exe',
  'vc_redist.x86.exe',
  'dxsetup.exe',
  'dxwebsetup.exe',
  'dotnetfx.exe',
  'dotnetfx40_full_x86_x64.exe',
  'ndp48-web.exe',
  'ndp48-x86-x64-allos-enu.exe',
  'oalinst.exe',
  'physx.exe',
])

export const SKIP_EXECUTABLE_PATTERNS = [
  /^unins\d*\.exe$/,
  /^unitycrashhandler\d*\.exe$/,
  /^vc_?redist[._-]?(x86|x64|arm64)?\.exe$/,
  /^vcredist_(x86|x64|arm64)\.exe$/,
  /^ue4?prereqsetup(_x86|_x64)?\.exe$/,
  /^ndp\d+.*\.exe$/,
  /^dotnet.*\.exe$/,
]
