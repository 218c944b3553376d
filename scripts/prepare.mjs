// Installs what `npm start` and `npm test` need: npm packages and programs of the system.
import { spawnSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { existsSync, lstatSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { browserFind } from '../desktop/browser/browserFind.mjs'

export const root = fileURLToPath(new URL('..', import.meta.url))

export function packagesInstall() {
  npmPackagesInstall()
  if (process.platform === 'win32') windowsRuntimeCheck()
}

function npmPackagesInstall() {
  const wanted = createHash('sha256')
    .update(readFileSync(join(root, 'package-lock.json')))
    .digest('hex')
  const folder = join(root, 'node_modules')
  // A symbolic link leads to another checkout's packages, which `npm ci` would delete.
  if (lstatSync(folder, { throwIfNoEntry: false })?.isSymbolicLink()) return
  const stampPath = join(folder, '.installed')
  if (existsSync(stampPath) && readFileSync(stampPath, 'utf8') === wanted) return
  nodeVersionCheck()
  console.log('Installing packages …')
  const { status } = spawnSync('npm', ['ci', '--no-audit', '--no-fund'], {
    cwd: root,
    stdio: 'inherit',
    shell: process.platform === 'win32',
  })
  if (status !== 0) {
    console.error('The packages could not be installed. Vantor needs a connection to the internet for it.')
    process.exit(1)
  }
  writeFileSync(stampPath, wanted)
}

/** Older versions fail later with errors that do not name the cause. */
function nodeVersionCheck() {
  const { engines } = JSON.parse(readFileSync(join(root, 'package.json'), 'utf8'))
  const [major, minor] = engines.node.match(/\d+/g).map(Number)
  const [ownMajor, ownMinor] = process.versions.node.split('.').map(Number)
  if (ownMajor > major || (ownMajor === major && ownMinor >= minor)) return
  console.error(`Vantor needs Node.js ${major}.${minor} or newer, and this is ${process.versions.node}.`)
  process.exit(1)
}

/** Some packages need a part of Windows that not every computer has, and their own errors do not name it. */
function windowsRuntimeCheck() {
  const { arch, env, execPath } = process
  if (arch !== 'x64' && !existsSync(join(root, 'node_modules/@libsql', `win32-${arch}-msvc`))) {
    console.error(`Vantor needs Node.js for x64, and this is the one for ${arch}.`)
    process.exit(1)
  }
  // Windows shows each program the System32 folder of its own kind.
  if (existsSync(join(env.SystemRoot || 'C:\\Windows', 'System32', 'vcruntime140.dll'))) return
  // It may also lie beside Node or on the PATH: only loading such a package tells.
  const { stderr } = spawnSync(execPath, ['-e', "require('libsql')"], { cwd: root, encoding: 'utf8' })
  if (!stderr?.includes('ERR_DLOPEN_FAILED')) return
  console.error(
    'Vantor needs the "Microsoft Visual C++ Redistributable" for x64. Install it and start Vantor again:\n' +
      'https://aka.ms/vs/17/release/vc_redist.x64.exe',
  )
  process.exit(1)
}

/** A command, or a file whose path may hold stars. Debian keeps games in a folder that the superuser's PATH lacks. */
export const isInstalled = (name) =>
  spawnSync('sh', ['-c', name.startsWith('/') ? `ls ${name}` : `PATH="$PATH:/usr/games" command -v ${name}`]).status ===
  0

/**
 * Installs missing Debian packages when we may; otherwise says which command does it. Without those that are optional
 * everything goes on.
 */
export function systemPackagesInstall(commandsToPackages, { isOptional = false } = {}) {
  if (process.platform !== 'linux') return
  const missing = Object.entries(commandsToPackages)
    .filter(([command]) => !isInstalled(command))
    .map(([, name]) => name)
  const packages = [...new Set(missing.flatMap((names) => names.split(' ')))]
  if (!packages.length || debianPackagesInstall(packages)) return
  const names = packages.join(' and ')
  if (isOptional) {
    console.log(`Some tests are skipped without ${names}.`)
    return
  }
  const way = isInstalled('apt-get') ? `: ${commandsForRoot(aptSteps(packages))}` : " your system's package manager."
  refuse(`Vantor needs ${names}. Install it with${way}`)
}

/** Installs Chromium when no browser can draw the window and we may; otherwise says how the player gets one. */
export function browserInstall() {
  try {
    browserFind()
  } catch (error) {
    if (process.env.VANTOR_BROWSER) refuse(error.message)
    const steps = chromiumStepsGet()
    if (steps && debianPackagesInstall(['chromium'])) return
    refuse(`${error.message}
${steps ? `Install Chromium: ${commandsForRoot(steps)}` : 'Install Google Chrome: https://www.google.com/chrome/'}
Or name a browser that lies elsewhere: VANTOR_BROWSER=/path/to/chrome npm start`)
  }
}

const aptSteps = (packages) => ['apt-get update', `apt-get install -y ${packages.join(' ')}`]

/** What installs Chromium with the system's package manager, or null where that cannot be known. */
function chromiumStepsGet() {
  if (process.platform !== 'linux') return null
  if (isInstalled('apt-get')) return isChromiumPackaged() ? aptSteps(['chromium']) : null
  const manager = ['dnf install', 'pacman -S', 'zypper install'].find((command) => isInstalled(command.split(' ')[0]))
  return manager ? [`${manager} chromium`] : null
}

/** Ubuntu has Chromium only as a snap, which works less well than a package; some of its relatives have one. */
function isChromiumPackaged() {
  const isUbuntu = /^ID(_LIKE)?=.*ubuntu/m.test(readFileSync('/etc/os-release', 'utf8'))
  return !isUbuntu || spawnSync('apt-cache', ['show', 'chromium']).stdout.length > 0
}

/** False where we may not, or where it fails. */
function debianPackagesInstall(packages) {
  if (process.getuid?.() !== 0 || !isInstalled('apt-get')) return false
  console.log(`Installing ${packages.join(', ')} …`)
  return aptRun('update') && aptRun('install', '-y', '--no-install-recommends', ...packages)
}

const APT_LOCK_SECONDS = 300

/** Waits while another program installs packages, as each new server does in its first minutes. */
function aptRun(...values) {
  const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive', LC_ALL: 'C' }
  for (const endsAt = Date.now() + APT_LOCK_SECONDS * 1000; ; spawnSync('sleep', ['2'])) {
    const { status, stderr } = spawnSync(
      'apt-get',
      ['-qq', '-o', `DPkg::Lock::Timeout=${APT_LOCK_SECONDS}`, ...values],
      { stdio: ['inherit', 'inherit', 'pipe'], encoding: 'utf8', env },
    )
    // The timeout does not hold for the lists of packages that "update" fetches.
    if (stderr.includes('Could not get lock /var/lib/apt/lists') && Date.now() < endsAt) continue
    process.stderr.write(stderr)
    return status === 0
  }
}

/** Debian has no `sudo` for users when its superuser has a password. */
function commandsForRoot(steps) {
  if (process.getuid() === 0) return steps.join(' && ')
  if (!isInstalled('sudo')) return `su - -c '${steps.join(' && ')}'`
  return steps.map((step) => `sudo ${step}`).join(' && ')
}

function refuse(reason) {
  console.error(reason)
  process.exit(1)
}
