// Types, lint, import directions and rows that belong together, side by side.
import { spawn } from 'node:child_process'
import { join } from 'node:path'
import { root } from './prepare.mjs'

const bin = (name) => join(root, 'node_modules/.bin', name)
const checks = [
  [bin('tsc'), '-p', 'common'],
  [bin('tsc'), '-p', '.'],
  [bin('tsc'), '-p', 'ui'],
  [bin('tsc'), '-p', 'service/webCores'],
  [bin('biome'), 'check', '--max-diagnostics=50'],
  [process.execPath, 'scripts/importsCheck.mjs'],
  [process.execPath, 'scripts/rowsCheck.mjs'],
]
/**
 * Waits for every check even when one fails, so a single run shows all their findings. Windows
 * needs the shell because npm's commands in `.bin` are scripts there.
 */
const codes = await Promise.all(
  checks.map(
    ([command, ...values]) =>
      new Promise((resolve) =>
        spawn(command, values, { cwd: root, stdio: 'inherit', shell: process.platform === 'win32' }).on(
          'exit',
          resolve,
        ),
      ),
  ),
)
// A check that a signal ended has the code null, which counts as failed too.
if (codes.some((code) => code !== 0)) process.exit(1)
