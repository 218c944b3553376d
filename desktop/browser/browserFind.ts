import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'

const NAMES_ON_PATH = [
  'chromium',
  'chromium-browser',
  'google-chrome',
  'google-chrome-stable',
  'microsoft-edge',
  'microsoft-edge-stable',
]

const PLACES: Partial<Record<NodeJS.Platform, string[]>> = {
  // The commands on the PATH are launcher scripts around these programs, which look for extensions and settings of the
  // system first. The program needs neither, and starts a tenth faster without the script.
  linux: [
    '/usr/lib/chromium/chromium',
    '/usr/lib/chromium-browser/chromium-browser',
    '/usr/lib64/chromium-browser/chromium-browser',
    '/opt/google/chrome/chrome',
    '/opt/microsoft/msedge/msedge',
  ],
  darwin: [
    '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
    '/Applications/Chromium.app/Contents/MacOS/Chromium',
    '/Applications/Microsoft Edge.app/Contents/MacOS/Microsoft Edge',
  ],
  win32: ['PROGRAMFILES', 'PROGRAMFILES(X86)', 'LOCALAPPDATA'].flatMap((name) => {
    const folder = process.env[name]
    if (!folder) return []
    return [
      join(folder, 'Google', 'Chrome', 'Application', 'chrome.exe'),
      join(folder, 'Chromium', 'Application', 'chrome.exe'),
      join(folder, 'Microsoft', 'Edge', 'Application', 'msedge.exe'),
    ]
  }),
}

/** The installed browser that draws the program's windows; `VANTOR_BROWSER` names another one. */
export function browserFind(): string {
  const chosen = process.env.VANTOR_BROWSER
  const onPath = (process.env.PATH ?? '').split(delimiter)
  const candidates = [
    ...(chosen ? [chosen] : []),
    ...(PLACES[process.platform] ?? []),
    ...(process.platform === 'win32'
      ? []
      : NAMES_ON_PATH.flatMap((name) => onPath.map((folder) => join(folder, name)))),
  ]
  const found = candidates.find((path) => existsSync(path))
  if (!found) throw new Error('Vantor draws its window with Chromium, Chrome or Edge, and none of them is installed.')
  return found
}
