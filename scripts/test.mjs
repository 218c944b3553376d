// npm test: installs what is missing, checks types, lint and import directions, builds, and runs every test.
// Arguments after -- go to the test runner.
import { spawnSync } from 'node:child_process'
import { join } from 'node:path'
import { browserPackages, packagesInstall, root, systemPackagesInstall } from './prepare.mjs'

packagesInstall()
systemPackagesInstall({ ...browserPackages, Xvfb: 'xvfb', openbox: 'openbox', 'dbus-run-session': 'dbus' })
// Some tests play a small game in a real emulator.
const retroArch = 'retroarch libretro-nestopia libretro-mgba libretro-gambatte libretro-core-info'
systemPackagesInstall({ retroarch: retroArch }, { isOptional: true })
const run = (command, ...values) => {
  const { status } = spawnSync(command, values, { cwd: root, stdio: 'inherit' })
  if (status !== 0) process.exit(status ?? 1)
}
run(process.execPath, 'scripts/check.mjs')
run(process.execPath, 'scripts/build.mjs')
run(process.execPath, join(root, 'node_modules/vitest/vitest.mjs'), 'run', ...process.argv.slice(2))
