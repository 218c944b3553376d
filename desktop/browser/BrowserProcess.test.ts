import { existsSync, mkdirSync, readFileSync, symlinkSync } from 'node:fs'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { fileWrite, folderTemporary } from '../../tests/support/temporaryFiles'
import { BrowserProcess } from './BrowserProcess'
import { browserFind } from './browserFind.mjs'

let home: string
let profileFolder: string

beforeEach(() => {
  home = folderTemporary()
  profileFolder = join(home, '.config', 'vantor', 'browser')
  vi.stubEnv('HOME', home)
})
afterEach(() => void vi.unstubAllEnvs())

function browserNamed(script: string) {
  const path = join(home, 'browser')
  fileWrite(path, `#!/bin/bash\n${script}`, 0o755)
  vi.stubEnv('VANTOR_BROWSER', path)
}

const browserStart = () => BrowserProcess.start({ profileFolder, switches: ['--headless=new'] })

// Snap exists on Linux alone, where this folder is a disk of its own.
test.runIf(process.platform === 'linux').each(['home', '/dev/shm'])(
  'a browser that Snap confines gets pipes and a profile that it may use, and the next one takes it over (data in %s)',
  async (place) => {
    if (place !== 'home') profileFolder = join(folderTemporary(place), 'browser')
    const stored = join('Default', 'stored')
    fileWrite(join(profileFolder, stored), 'by the pages')
    browserNamed(`# As /snap/bin/chromium: writes only into its own folder, and inherits no socket.
      [[ "$*" == *"--user-data-dir=$HOME/snap/chromium/common/"* ]] || exit 1
      for n in 3 4; do [[ $(readlink /proc/$$/fd/$n) == pipe:* ]] || exit 1; done
      exec ${browserFind()} "$@"`)
    const confined = await browserStart()
    expect(await confined.send('Browser.getVersion')).toHaveProperty('product')
    expect(readFileSync(join(confined.profileFolder, stored), 'utf8')).toBe('by the pages')
    await confined.close()
    expect(confined.isRunning).toBe(false)

    vi.stubEnv('VANTOR_BROWSER', undefined)
    const free = await browserStart()
    expect(free.profileFolder).toBe(profileFolder)
    expect(existsSync(join(profileFolder, stored))).toBe(true)
    await free.close()
  },
)

test.skipIf(process.platform === 'win32')(
  'a browser starts after a power cut, also when the computer has another name since',
  async () => {
    mkdirSync(profileFolder, { recursive: true })
    // The process id belongs to another program by now, which goes on.
    symlinkSync(`laptop-at-home-${process.pid}`, join(profileFolder, 'SingletonLock'))
    const browser = await browserStart()
    expect(await browser.send('Browser.getVersion')).toHaveProperty('product')
    await browser.close()
  },
)

test.skipIf(process.platform === 'win32').each([
  { script: 'echo No usable sandbox >&2', says: ['name it in VANTOR_BROWSER', 'It said: No usable sandbox'] },
  { script: 'exit # /snap/bin/chromium', says: ["Install Google Chrome's own package"] },
])('a browser that ends at once is told with what to do: $says', async ({ script, says }) => {
  browserNamed(script)
  const browser = await browserStart()
  const failure = await browser.send('Browser.getVersion').catch((error: Error) => error.message)
  for (const words of says) expect(failure).toContain(words)
})

test.skipIf(process.platform === 'win32')('VANTOR_BROWSER names a program by its path or name', () => {
  browserNamed('')
  const path = browserFind()
  vi.stubEnv('PATH', `${process.env.PATH}:${home}`)
  vi.stubEnv('VANTOR_BROWSER', 'browser')
  expect(browserFind()).toBe(path)
  for (const wrong of [home, join(home, 'missing'), 'missing']) {
    vi.stubEnv('VANTOR_BROWSER', wrong)
    expect(browserFind).toThrow(wrong)
  }
})
