// Starting the program when the player signs in to the computer, on the systems that have one place for it.
import { execFile } from 'node:child_process'
import { existsSync } from 'node:fs'
import { mkdir, rm, writeFile } from 'node:fs/promises'
import { homedir } from 'node:os'
import { dirname, join } from 'node:path'
import { promisify } from 'node:util'
import { NO_CONSOLE_OPTION } from './launchOptions'

export interface LoginItem {
  isSet(): Promise<boolean>
  /** The command that starts the program at sign-in; null takes it away. */
  set(command: string[] | null): Promise<void>
}

const run = promisify(execFile)
const registryRun = (...values: string[]) => run('reg', values, { windowsHide: true })

const WINDOWS_KEY = 'HKCU\\Software\\Microsoft\\Windows\\CurrentVersion\\Run'

function windowsLoginItem(name: string): LoginItem {
  return {
    // `reg` fails when the value does not exist.
    isSet: () =>
      registryRun('query', WINDOWS_KEY, '/v', name).then(
        () => true,
        () => false,
      ),
    async set(command) {
      if (command) {
        const text = [...command, NO_CONSOLE_OPTION].map((part) => `"${part}"`).join(' ')
        await registryRun('add', WINDOWS_KEY, '/v', name, '/t', 'REG_SZ', '/d', text, '/f')
      } else if (await this.isSet()) await registryRun('delete', WINDOWS_KEY, '/v', name, '/f')
    },
  }
}

const xmlText = (text: string) => text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;')

export function macLoginItem(name: string, home = homedir()): LoginItem {
  const path = join(home, 'Library', 'LaunchAgents', `${name}.plist`)
  return {
    isSet: async () => existsSync(path),
    async set(command) {
      if (!command) return rm(path, { force: true })
      const rows = command.map((part) => `    <string>${xmlText(part)}</string>`).join('\n')
      const text = `<?xml version="1.0" encoding="UTF-8"?>
<!DOCTYPE plist PUBLIC "-//Apple//DTD PLIST 1.0//EN" "http://www.apple.com/DTDs/PropertyList-1.0.dtd">
<plist version="1.0">
<dict>
  <key>Label</key>
  <string>${xmlText(name)}</string>
  <key>RunAtLoad</key>
  <true/>
  <key>ProgramArguments</key>
  <array>
${rows}
  </array>
</dict>
</plist>
`
      await mkdir(dirname(path), { recursive: true })
      await writeFile(path, text)
    },
  }
}

/** None on a system without one place for such items. */
export function loginItemOf(name: string, platform: NodeJS.Platform = process.platform): LoginItem | null {
  if (platform === 'win32') return windowsLoginItem(name)
  if (platform === 'darwin') return macLoginItem(name)
  return null
}
