// Finds the installed browser that draws the program's windows. Plain JavaScript, because `npm start` asks it as well,
// before anything is built.
import { accessSync, constants, readFileSync, statSync } from 'node:fs'
import { delimiter, join, resolve } from 'node:path'

const NAMES_ON_PATH = [
  'chromium',
  'chromium-browser',
  'google-chrome',
  'google-chrome-stable',
  'microsoft-edge',
  'microsoft-edge-stable',
]

const PLACES = {
  // The commands on the PATH are launcher scripts around these programs, which look for extensions and settings of the
  // system first. The program needs neither, and starts a tenth faster without the script.
  linux: [
    '/usr/lib/chromium/chromium',
    '/usr/lib/chromium-browser/chromium-browser',
    '/usr/lib64/chromium-browser/chromium-browser',
    '/opt/google/chrome/chrome',
    '/opt/microsoft/msedge/msedge',
    // Not every session has this folder on its PATH.
    '/snap/bin/chromium',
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

const SNAP = /^(?:\/var\/lib\/snapd)?\/snap\/(?:bin\/)?([\w-]+)/
const SCRIPT_BYTES = 10_000

/** Throws an error that the player can read when there is none. `VANTOR_BROWSER` names another one, by path or name. */
export function browserFind() {
  const chosen = process.env.VANTOR_BROWSER
  if (chosen) {
    const found = (/[\\/]/.test(chosen) ? [resolve(chosen)] : onPath(chosen)).find(isProgram)
    if (found) return found
    throw new Error(`VANTOR_BROWSER names "${chosen}", and there is no such program.`)
  }
  const named = process.platform === 'win32' ? [] : NAMES_ON_PATH.flatMap(onPath)
  const installed = [...(PLACES[process.platform] ?? []), ...named].filter(isProgram)
  // Every other browser starts faster than a snap, and is less confined.
  const found = installed.find((path) => !snapGet(path)) ?? installed.find((path) => isProgram(snapGet(path).command))
  if (found) return found
  throw new Error('Vantor draws its window with Chromium, Chrome or Edge, and none of them is installed.')
}

/**
 * The snap that a browser belongs to, or null. Ubuntu's `chromium-browser` is a script that starts the snap, or says that
 * it is missing.
 */
export function snapGet(path) {
  if (process.platform !== 'linux') return null
  const isScript = !SNAP.test(path) && statSync(path).size < SCRIPT_BYTES
  const command = isScript ? /\/snap\/bin\/[\w.-]+/.exec(readFileSync(path, 'latin1'))?.[0] : path
  const name = SNAP.exec(command ?? '')?.[1]
  return name ? { command, name } : null
}

const onPath = (name) => (process.env.PATH ?? '').split(delimiter).map((folder) => join(folder, name))

function isProgram(path) {
  try {
    accessSync(path, constants.X_OK)
    return statSync(path).isFile()
  } catch {
    return false
  }
}
