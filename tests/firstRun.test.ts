// A new player starts the program for the first time, and has games to play a minute later.
import { mkdirSync, readdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from 'vitest'
import type { Ipc } from '../common/channel/Ipc'
import type { CatalogTitleRow } from '../common/records'
import { gameBoyGame } from '../service/gameFiles/gameBoyGame'
import { type ServiceForTests, serviceForTests } from '../service/testing/serviceForTests'
import { displayStart, type TestDisplay } from './support/display'
import { pathDialogAnswer } from './support/pathDialog'
import { type Program, programStart } from './support/program'
import { folderTemporary } from './support/temporaryFiles'

/**
 * Only the type is declared here. The global itself exists in the page, so it can be used inside
 * callbacks of page.evaluate but not in the test process.
 */
declare const ipc: Ipc

const ROOT_DIALOG = 'Select your ROMs folder (e.g. RetroBat roms, or a folder of system subfolders)'

let screen: TestDisplay
let service: ServiceForTests
let program: Program
beforeAll(async () => {
  screen = await displayStart()
})
// Each test is the first start of another player.
beforeEach(async () => {
  // The service comes first because its address goes into the program's environment.
  service = await serviceForTests()
  program = await programStart({
    display: screen.display,
    config: { TOKEN: 'dev-new' },
    environment: { VANTOR_SERVICE_URL: service.url },
  })
})
// The program stops before the service it talks to. The optional calls cover a start that failed
// before the variable was set.
afterEach(async () => {
  await program?.stop()
  await service?.stop()
})
afterAll(() => screen?.stop())

/**
 * The click itself waits up to a minute for its button, so steps behind slow work need no wait of
 * their own. A string matches any part of a button's name, whatever its case.
 */
const press = (name: string | RegExp) => program.page.getByRole('button', { name }).click({ timeout: 60_000 })
const titlesGet = (systemCode: string): Promise<CatalogTitleRow[]> =>
  service.get('/account/catalogs/SYSTEM_WITH_GAMES', { systemCode })

test('one folder of Game Boy games brings what plays them, and the first one plays', async () => {
  const { page } = program
  const folder = folderTemporary()
  const { title } = (await titlesGet('GB'))[0]!
  writeFileSync(join(folder, `${title}.gb`), gameBoyGame(title, 1))

  await press('Continue')
  await press(/I already have ROMs to add/)
  await press(/Let me add one system first/)
  await press('System')
  // Without exact, a longer system name that contains these words would match too, and Playwright
  // refuses to click when there are several matches.
  await page.getByRole('option', { name: 'Game Boy', exact: true }).click()
  await press('Add folder')
  await pathDialogAnswer(page, 'Select folder for Game Boy', folder)
  await page.getByText('We found 1 game for this system.').waitFor({ timeout: 60_000 })
  await press('Continue to dashboard')
  const menu = page.getByRole('navigation', { name: 'Library' })
  await menu.getByRole('button', { name: 'Game Boy', exact: true }).click()
  for (const name of [title, 'PLAY']) await page.getByRole('button', { name, exact: true }).click()
  // The condition runs in the page. It takes no argument, hence the undefined before the options.
  await page.waitForFunction(() => '__raModuleCall' in globalThis, undefined, { timeout: 60_000 })
})

test('the first emulator installs itself, and a folder of games becomes a library', async () => {
  const { page, userDataFolder } = program
  const root = folderTemporary()
  const titles = await titlesGet('NES')
  // Two folder names stand for one system: Famicom gets the first title and nes the second, so
  // each holds one file.
  for (const [at, folder] of ['Famicom', 'nes'].entries()) {
    mkdirSync(join(root, folder))
    writeFileSync(join(root, folder, `${titles[at]!.title}.nes`), 'a game')
  }

  await press('Continue')
  // The folder is read once, without polling, so the cores must be in place by the time Continue
  // can be clicked.
  const cores = readdirSync(join(userDataFolder, 'emulators/vantor/1.0.0/cores'))
  expect(cores.filter((name) => name.endsWith('.wasm'))).toHaveLength(4)

  // After a step that was made with a key, the focus stands on the next choice.
  const focusGet = () => page.locator(':focus').innerText()
  await expect.poll(focusGet).toMatch(/^I already have ROMs/)
  await page.keyboard.press('ArrowDown')
  // The arrow key moves only the focus. Nothing is chosen until the click that follows, which goes
  // to the first choice again.
  await expect.poll(focusGet).toMatch(/^Not yet/)
  await press(/I already have ROMs to add/)
  await press(/My ROMs are organized by folder/)
  await press('Choose ROMs root')
  await pathDialogAnswer(page, ROOT_DIALOG, root)
  await press('Start import')
  await page.getByText('Play a game to get started!').waitFor({ timeout: 60_000 })
  // On failure the whole answer is returned, so the failed expectation shows it.
  const folders = await page.evaluate(async () => {
    const answer = await ipc.apiVantor.userFoldersGet({ systemCode: 'NES' })
    return 'data' in answer ? answer.data.map(({ path, numFiles }) => [path, numFiles]) : answer
  })
  expect(folders).toEqual(expect.arrayContaining(['Famicom', 'nes'].map((folder) => [join(root, folder), 1])))
})
