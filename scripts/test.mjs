// npm test: installs what is missing, checks types, lint and import directions, builds, and runs every test.
// Arguments after -- go to the test runner.
import { spawnSync } from 'node:child_process'
import { join } from 'node:path'
import { browserInstall, isInstalled, packagesInstall, root, systemPackagesInstall } from './prepare.mjs'

browserInstall()
packagesInstall()
systemPackagesInstall({ Xvfb: 'xvfb', openbox: 'openbox', 'dbus-run-session': 'dbus' })
// Some tests play a small game in a real emulator.
const coreOf = (name) => `/usr/lib/*/libretro/${name}_libretro.so`
const emulatorPackages = {
  retroarch: 'retroarch libretro-core-info',
  [coreOf('nestopia')]: 'libretro-nestopia',
  [coreOf('mgba')]: 'libretro-mgba',
  [coreOf('gambatte')]: 'libretro-gambatte',
}
systemPackagesInstall(emulatorPackages, { isOptional: true })
// Apart from the others: apt-get installs nothing when a distribution lacks one package.
const morePackages = { mame: 'mame', [coreOf('bsnes_mercury_balanced')]: 'libretro-bsnes-mercury-balanced' }
for (const [name, packageName] of Object.entries(morePackages))
  systemPackagesInstall({ [name]: packageName }, { isOptional: true })
const run = (command, ...values) => {
  const { status } = spawnSync(command, values, { cwd: root, stdio: 'inherit' })
  if (status !== 0) process.exit(status ?? 1)
}
run(process.execPath, 'scripts/check.mjs')
run(process.execPath, 'scripts/build.mjs')
run(process.execPath, join(root, 'node_modules/vitest/vitest.mjs'), 'run', ...process.argv.slice(2))

if (!isInstalled('retroarch') || !isInstalled(coreOf('nestopia'))) {
  console.error('No game was played in a native emulator: RetroArch and its cores cannot be installed here.')
  // Fails where RetroArch is required: without it, nobody would notice that a change has broken every launch.
  if (process.env.VANTOR_EMULATORS_REQUIRED) process.exit(1)
}
