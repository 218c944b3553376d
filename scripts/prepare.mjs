// Installs what `npm start` and `npm test` need: npm packages and programs of the system.
import { execFileSync, spawnSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { existsSync, lstatSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'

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
    .filter(([commands]) => !commands.split('|').some(isInstalled))
    .map(([, name]) => name)
  if (!missing.length) return
  const packages = [...new Set(missing.flatMap((names) => names.split(' ')))]
  const command = `apt-get install -y ${packages.join(' ')}`
  if (process.getuid?.() === 0 && isInstalled('apt-get')) {
    console.log(`Installing ${packages.join(', ')} …`)
    const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' }
    try {
      execFileSync('apt-get', ['update', '-qq'], { stdio: 'inherit', env })
      execFileSync('apt-get', ['install', '-y', '-qq', '--no-install-recommends', ...packages], {
        stdio: 'inherit',
        env,
      })
    } catch (error) {
      if (!isOptional) throw error
      console.error(`Going on without ${packages.join(', ')}: ${error.message}`)
    }
    return
  }
  if (isOptional) {
    console.log(`Some tests are skipped without ${packages.join(' and ')}.`)
    return
  }
  const way = isInstalled('apt-get') ? `: sudo ${command}` : " your system's package manager."
  console.error(`Vantor needs ${packages.join(' and ')}. Install it with${way}`)
  process.exit(1)
}

export const browserPackages = {
  'chromium|chromium-browser|google-chrome|google-chrome-stable|microsoft-edge|microsoft-edge-stable': 'chromium',
}
