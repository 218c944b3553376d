// A new player starts the program for the first time, and has games to play a minute later.
import { mkdirSync, readdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { Ipc } from '../common/channel/Ipc'
import type { CatalogTitleRow } from '../common/records'
import { type ServiceForTests, serviceForTests } from '../service/testing/serviceForTests'
import { displayStart, type TestDisplay } from './support/display'
import { pathDialogAnswer } from './support/pathDialog'
import { type Program, programStart } from './support/program'
import { folderTemporary } from './support/temporaryFiles'

declare const ipc: Ipc

const ROOT_DIALOG = 'Select your ROMs folder (e.g. RetroBat roms, or a folder of system subfolders)'

let screen: TestDisplay
let service: ServiceForTests
let program: Program
beforeAll(async () => {
  screen = await displayStart()
  service = await serviceForTests()
  program = await programStart({
    display: screen.display,
    config: { TOKEN: 'dev-new' },
    environment: { VANTOR_SERVICE_URL: service.url },
  })
})
afterAll(async () => {
  await program?.stop()
  await service?.stop()
  screen?.stop()
})

test('the first emulator installs itself, and a folder of games becomes a library', async () => {
  const { page, userDataFolder } = program
  const press = (name: string | RegExp) => page.getByRole('button', { name }).click({ timeout: 60_000 })
  const root = folderTemporary()
  const titles: CatalogTitleRow[] = await service.get('/account/catalogs/SYSTEM_WITH_GAMES', { systemCode: 'NES' })
  for (const [at, folder] of ['Famicom', 'nes'].entries()) {
    mkdirSync(join(root, folder))
    writeFileSync(join(root, folder, `${titles[at]!.title}.nes`), 'a game')
  }

  await press('Continue')
  const cores = readdirSync(join(userDataFolder, 'emulators/vantor/1.0.0/cores'))
  expect(cores.filter((name) => name.endsWith('.wasm'))).toHaveLength(4)

  // Who went on with a key can go on with the others.
  const focusGet = () => page.locator(':focus').innerText()
  await expect.poll(focusGet).toMatch(/^I already have ROMs/)
  await page.keyboard.press('ArrowDown')
  await expect.poll(focusGet).toMatch(/^Not yet/)
  await press(/I already have ROMs to add/)
  await press(/My ROMs are organized by folder/)
  await press('Choose ROMs root')
  await pathDialogAnswer(page, ROOT_DIALOG, root)
  await press('Start import')
  await page.getByText('Play a game to get started!').waitFor({ timeout: 60_000 })
  const folders = await page.evaluate(async () => {
    const answer = await ipc.apiVantor.userFoldersGet({ systemCode: 'NES' })
    return 'data' in answer ? answer.data.map(({ path, numFiles }) => [path, numFiles]) : answer
  })
  expect(folders).toEqual(expect.arrayContaining(['Famicom', 'nes'].map((folder) => [join(root, folder), 1])))
})
