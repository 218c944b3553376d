import { mkdirSync, mkdtempSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest'
import type { Ipc } from '../common/channel/Ipc'
import { APP_SETTINGS_DEFAULTS } from '../common/records/appSettings'
import { displayStart, type TestDisplay } from './support/display'
import { panelStart } from './support/panel'
import { pathDialogAnswer } from './support/pathDialog'
import { playerAt } from './support/player'
import { type Program, programRun, programStart } from './support/program'
import { folderRemove } from './support/temporaryFiles'

// What the page's own scripts see.
declare const ipc: Ipc
declare const screenX: number, screenY: number, outerWidth: number, outerHeight: number, innerWidth: number

let screen: TestDisplay
let display: string
beforeAll(async () => {
  screen = await displayStart()
  display = screen.display
})
afterAll(() => screen?.stop())

describe('a first start', () => {
  let program: Program
  beforeAll(async () => {
    program = await programStart({ display })
  })
  afterAll(() => program?.stop())

  test('fills the screen and keeps nothing but the default settings', async () => {
    await vi.waitFor(async () =>
      expect(await program.page.evaluate(() => ipc.windowControls.isWindowMaximized())).toBe(true),
    )
    // The window's size and the zoom may have been saved as well.
    const { WINDOW_BOUNDS: _, THEME_SETTINGS: __, ...config } = program.configRead()
    expect(config).toEqual({ APP_SETTINGS: APP_SETTINGS_DEFAULTS })
  })

  test('numbers its log lines from 0 and times them to the microsecond', () => {
    const entries = program.logRead()
    expect(entries.map(({ seq }) => seq)).toEqual(entries.map((_, at) => at))
    for (const { timestamp } of entries) expect(timestamp).toMatch(/^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d\.\d{6}Z$/)
  })

  test.each([
    ['apiAuth', 'logout', 'Method logout not found on AuthApi'],
    ['apiAuth', 'constructor', 'Method constructor not found on AuthApi'],
    ['external-link-open', 'file:///etc/passwd', 'Not a web address: file:///etc/passwd'],
  ])('answers %s %s with an error', async (group, method, message) => {
    const answer = await program.page.evaluate(
      ([group, method]) => ipc.invoke(group, method).then(String, (error: Error) => error.message),
      [group, method],
    )
    expect(answer).toBe(`Error invoking remote method '${group}': Error: ${message}`)
  })

  test.each([
    ['the folder that the player chose', '/usr', { folderPath: '/usr' }],
    ['nothing when he chose none', null, null],
  ])('asks for a folder and gets %s', async (_, path, answer) => {
    const answered = program.page.evaluate(() => ipc.apiFileSystem.folderSelectDialog({ title: 'Your games' }))
    await pathDialogAnswer(program.page, 'Your games', path)
    expect(await answered).toEqual(answer)
  })

  test('carries a text of 64 MB there and back', async () => {
    const isSame = await program.page.evaluate(async () => {
      const text = 'x'.repeat(64 * 1024 * 1024)
      await ipc.apiLocalStorage.set('FILTERS_SYSTEM_TEST', text)
      return ((await ipc.apiLocalStorage.get('FILTERS_SYSTEM_TEST')) as string) === text
    })
    expect(isSame).toBe(true)
  })
})

describe('a later start', () => {
  let program: Program
  beforeAll(async () => {
    const config = { WINDOW_BOUNDS: { width: 1700, height: 900, isMaximized: false } }
    program = await programStart({ display, config, values: ['--hidden'] })
  })
  afterAll(() => program?.stop())

  test('stays hidden when asked to, until somebody starts the program again', async () => {
    const isVisible = () => program.page.evaluate(() => ipc.apiApp.windowIsVisible())
    expect(await isVisible()).toBe(false)
    expect(await programRun({ display, userDataFolder: program.userDataFolder })).toBe(0)
    await vi.waitFor(async () => expect(await isVisible()).toBe(true))
  })

  test('opens in the middle of the screen at the saved size', async () => {
    const place = () => program.page.evaluate(() => [screenX, screenY, outerWidth, outerHeight])
    await vi.waitFor(async () => expect(await place()).toEqual([110, 70, 1700, 900]))
  })

  test('takes a page that a tool loads anew for no wish to close the window', async () => {
    await program.page.goto('https://vantor.localhost/login/')
    await program.page.reload()
    expect(await program.page.evaluate(() => ipc.apiApp.windowIsVisible())).toBe(true)
  })

  test('maximizes and restores its window in turn', async () => {
    const answers = await program.page.evaluate(async () => [
      await ipc.windowControls.maximize(),
      await ipc.windowControls.maximize(),
    ])
    expect(answers).toEqual([true, false])
  })
})

describe('closing the window', () => {
  test('hides it in the tray; "Quit" there lets the page store its data first', async () => {
    const panel = await panelStart()
    const program = await programStart({ display, environment: { DBUS_SESSION_BUS_ADDRESS: panel.busAddress } })
    const isVisible = () => program.page.evaluate(() => ipc.apiApp.windowIsVisible())
    try {
      await vi.waitFor(async () => expect(await isVisible()).toBe(true))
      await program.page.evaluate(() => {
        ipc.userFileAuxData.onFlushRequest(() => ipc.apiLocalStorage.set('FLUSHED', true))
        ipc.windowControls.close()
      })
      await vi.waitFor(async () => expect(await isVisible()).toBe(false))
      await panel.menuChoose('Open Vantor')
      await vi.waitFor(async () => expect(await isVisible()).toBe(true))
      expect(program.configRead()).not.toHaveProperty('FLUSHED')

      await panel.menuChoose('Quit')
      expect(await program.exited).toBe(0)
      expect(program.configRead()).toHaveProperty('FLUSHED', true)
    } finally {
      await program.stop()
      panel.stop()
    }
  })

  test('with Ctrl+C, which reaches the program twice, stores the data of its page, too', async () => {
    const program = await programStart({ display })
    try {
      await program.page.evaluate(() => {
        ipc.userFileAuxData.onFlushRequest(() => ipc.apiLocalStorage.set('FLUSHED', true))
      })
      program.signalSend('SIGINT')
      await new Promise((resolve) => setTimeout(resolve, 20)) // two signals at once may be merged into one
      program.signalSend('SIGINT')
      expect(await program.exited).toBe(0)
      expect(program.configRead()).toHaveProperty('FLUSHED', true)
    } finally {
      await program.stop()
    }
  })

  test('does not wait for a page that hangs', async () => {
    const program = await programStart({ display, config: { APP_SETTINGS: { closeToTray: false } } })
    try {
      const closedAt = Date.now()
      program.page
        .evaluate(() => {
          ipc.windowControls.close()
          for (;;);
        })
        .catch(() => {})
      expect(await program.exited).toBe(0)
      expect(Date.now() - closedAt).toBeGreaterThan(3900)
      expect(program.logRead()).toContainEqual(
        expect.objectContaining({
          level: 'warn',
          message: '[VANTOR WINDOW] renderer did not confirm data flush within 4000ms; closing anyway',
        }),
      )
    } finally {
      await program.stop()
    }
  })
})

test.each([
  { is: 'whose settings cannot be read', made: 'config.json/', userData: '.' },
  { is: 'that finds no place for its data', made: 'file', userData: 'file/data' },
])('a start $is says so, and ends', async ({ made, userData }) => {
  const folder = mkdtempSync(join(tmpdir(), 'vantor-'))
  if (made.endsWith('/')) mkdirSync(join(folder, made))
  else writeFileSync(join(folder, made), '')
  const player = await playerAt(display)
  try {
    const exited = programRun({ display, userDataFolder: join(folder, userData) })
    await vi.waitFor(async () => expect(await player.isWindowSeen()).toBe(true))
    // The window may be visible before its page can handle keys.
    const timer = setInterval(() => player.keysPress('Return'), 300)
    expect(await exited.finally(() => clearInterval(timer))).toBe(1)
  } finally {
    player.leave()
    await folderRemove(folder)
  }
})
