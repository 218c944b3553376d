// The program of the demo player, on a screen and with a service of its own. All of it ends with the tests of the file.
import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { afterAll, vi } from 'vitest'
import type { Ipc } from '../../common/channel/Ipc'
import type { UserEmulatorFileOverride, UserFile } from '../../common/records'
import { type ServiceForTests, serviceForTests } from '../../service/testing/serviceForTests'
import { displayStart, type TestDisplay } from './display'
import { type Program, programStart } from './program'
import { folderTemporary } from './temporaryFiles'

declare const ipc: Ipc

export const token = 'dev-player'
export const userDataFolder = folderTemporary()
export let screen: TestDisplay
export let service: ServiceForTests
/** The one that was started last. */
export let program: Program
let environment: Record<string, string>

export async function demoPlayerStart(config: object = {}, more: Record<string, string> = {}) {
  screen = await displayStart()
  service = await serviceForTests()
  environment = { VANTOR_SERVICE_URL: service.url, ...more }
  writeFileSync(join(userDataFolder, 'config.json'), JSON.stringify({ TOKEN: token, ...config }))
  await vantorStart()
}
/** Once more, after the program has ended. */
export async function vantorStart() {
  program = await programStart({ display: screen.display, userDataFolder, environment })
  await program.page.waitForURL('**/library/dashboard')
}
afterAll(async () => {
  await program?.stop()
  await service?.stop()
  screen?.stop()
})

export const eventually = (check: () => unknown) => vi.waitFor(check, { timeout: 30_000, interval: 100 })

/** Asks as the program's own computer, to which the demo player's files and emulators belong. */
export async function get(path: string, query: object = {}) {
  const computerName = await program.page.evaluate(() => ipc.apiBase.computerNameGet())
  return service.get(path, { computerName, ...query }, token)
}

/** The battery memory that the cloud has of a game. */
export async function cloudSaveRead({ id }: UserFile): Promise<Buffer | undefined> {
  const { data } = await get('/account/file-saves', { userFileId: id, slot: 0, limit: 1 })
  return data[0] && Buffer.from(await (await fetch(data[0].urlSave)).arrayBuffer())
}

/** Changes a settings file of an emulator as the service has it, as whoever knows the player's session could. */
export async function storedSettingsChange(
  userEmulatorId: string,
  fileKey: string,
  contentGet: (content: string) => string,
) {
  const computerName = await program.page.evaluate(() => ipc.apiBase.computerNameGet())
  const { data }: { data: UserEmulatorFileOverride[] } = await get('/account/user-emulator-files', { userEmulatorId })
  const stored = data.find((file) => file.fileKey === fileKey)
  const type = stored?.type ?? 'INI_DEFAULT'
  const record = { userEmulatorId, fileKey, type, computerName, ...stored, content: contentGet(stored?.content ?? '') }
  await service.call('PUT', '/account/user-emulator-files/upsert', { token, body: record })
}
