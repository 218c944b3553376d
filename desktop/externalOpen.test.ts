/*
 * Runs externalOpen against shell scripts that come first in PATH and write their arguments to a
 * note, so the notes tell which program was started. The platform is mocked, which lets the macOS
 * and Linux branches run on either system. Mocks and variables have to be set before externalOpen
 * is called, and are undone after each test.
 */
import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { afterEach, expect, test, vi } from 'vitest'
import { fileWrite, folderTemporary } from '../tests/support/temporaryFiles'
import { externalOpen } from './externalOpen'

afterEach(() => {
  vi.restoreAllMocks()
  vi.unstubAllEnvs()
})

// Scripts stand in for the programs of a Mac.
test.skipIf(process.platform === 'win32').each([
  { chosen: 'Google Chrome.app', url: 'https://vantor.example/?a=1&b=2', opener: 'browser' },
  { chosen: 'Safari.app', url: 'https://vantor.example/?a=1&b=2', opener: 'open' },
  { chosen: null, url: 'https://vantor.example/', opener: 'open' },
  { chosen: 'Google Chrome.app', url: 'steam://run/620', opener: 'open' },
])('on a Mac whose browser is $chosen, $opener opens $url', async ({ chosen, url, opener }) => {
  const folder = folderTemporary()
  const scriptWrite = (path: string, line: string) => fileWrite(join(folder, path), `#!/bin/sh\n${line}\n`, 0o755)
  const noteOf = (name: string) => join(folder, `${name}.txt`)
  const browser = scriptWrite('Google Chrome.app/Contents/MacOS/Google Chrome', `echo "$*" > '${noteOf('browser')}'`)
  scriptWrite('open', `echo "$*" > '${noteOf('open')}'`)
  // The app's folder plus a slash begins the path in `browser` only for Google Chrome.app. Without
  // a chosen browser the query fails, and `open` gets the page.
  scriptWrite('osascript', chosen ? `echo '${join(folder, chosen)}'` : 'exit 1')
  vi.stubEnv('PATH', `${folder}:${process.env.PATH}`)
  vi.stubEnv('VANTOR_BROWSER', browser)
  vi.spyOn(process, 'platform', 'get').mockReturnValue('darwin')
  await externalOpen(url)
  expect(['browser', 'open'].filter((name) => existsSync(noteOf(name)))).toEqual([opener])
  // The URL is the last argument, after any switches, and contains no space that would split it.
  expect(readFileSync(noteOf(opener), 'utf8').trim().split(' ').at(-1)).toBe(url)
})

test.skipIf(process.platform === 'win32')(
  'a page opens also where the system finds late that it has no browser',
  async () => {
    const folder = folderTemporary()
    const note = join(folder, 'browser.txt')
    // The 2.2 seconds outlast the 2 seconds that externalOpen waits, but stay far below its 20
    // second limit for noticing a failure.
    fileWrite(join(folder, 'xdg-open'), '#!/bin/sh\nsleep 2.2\nexit 4\n', 0o755)
    vi.stubEnv('PATH', `${folder}:${process.env.PATH}`)
    vi.stubEnv('VANTOR_BROWSER', fileWrite(join(folder, 'browser'), `#!/bin/sh\necho "$*" > '${note}'\n`, 0o755))
    vi.spyOn(process, 'platform', 'get').mockReturnValue('linux')
    await externalOpen('https://vantor.example/')
    // externalOpen has returned while xdg-open still sleeps, so the browser cannot have started
    // yet.
    expect(existsSync(note)).toBe(false)
    await vi.waitFor(() => expect(readFileSync(note, 'utf8')).toContain('https://vantor.example/'), { timeout: 10_000 })
  },
)
