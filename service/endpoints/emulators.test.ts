/*
 * Runs the emulator endpoints against one service that both tests share; it is started before them
 * and stopped after them. The first test follows the launcher choice of a system while cores are
 * added, preferred, repaired and removed. The second checks which versions of a configuration file
 * are kept and in what order they come back. Within a test, each step relies on the records that
 * the steps before it left behind.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { UserEmulatorsResponse } from '../../common/records'
import { type ServiceForTests, serviceForTests } from '../testing/serviceForTests'

let service: ServiceForTests
beforeAll(async () => {
  service = await serviceForTests()
})
afterAll(() => service.stop())

const emulators = (): Promise<UserEmulatorsResponse> => service.get('/account/emulators')
const create = async (path: string, body: object) => (await service.call('POST', path, { body: { ...body } })).body

test('the first launcher of a system is its choice, until another is preferred or it is removed', async () => {
  const { installCatalog } = await emulators()
  const retroArch = installCatalog.availableEmulators.find((emulator) => emulator.path === 'retroarch')!
  const coreOf = (name: string) => retroArch.cores.find((core) => core.core.startsWith(name))!
  // The extra fields are spread last, so a caller can add to the usual body or replace parts of
  // it.
  const coreAdd = (userEmulatorId: string, name: string, more: object = {}) =>
    create('/account/cores', {
      emulatorId: retroArch.id,
      userEmulatorId,
      coreId: coreOf(name).id,
      path: `/r/${name}.so`,
      ...more,
    })
  // Asks the service anew at each call, so it shows the effect of the step just before.
  const choice = async () => (await emulators()).launcherChoiceBySystem.GENESIS

  const install = { emulatorId: retroArch.id, path: '/r', exe: retroArch.exe, pathBios: null }
  const { id: userEmulatorId } = await create('/account/emulators', install)
  // Adding the same emulator at the same path again must give the old id, not a second install.
  expect((await create('/account/emulators', install)).id).toBe(userEmulatorId)
  const plus = await coreAdd(userEmulatorId, 'genesis_plus_gx', { installedPackageRevision: 1, pathSaves: '/saves' })
  const pico = await coreAdd(userEmulatorId, 'picodrive')
  // Neither core was sent as primary, so the one added first is the choice.
  expect(await choice()).toEqual({ userEmulatorId, userEmulatorCoreId: plus.id })

  const preferred = await service.call('PUT', `/account/cores/${pico.id}`, { body: { primary: true, newField: 'x' } })
  expect(preferred.body).toMatchObject({ id: pico.id, newField: 'x' })
  // The daily repair sends known cores again, without all of their fields.
  const repaired = await coreAdd(userEmulatorId, 'genesis_plus_gx', { primary: false })
  // The second add finds the core it already has. The fields it left out keep their values, and
  // its primary: false does not take the choice away from the other core.
  expect(repaired).toMatchObject({ id: plus.id, installedPackageRevision: 1, pathSaves: '/saves' })
  expect(await choice()).toEqual({ userEmulatorId, userEmulatorCoreId: pico.id })

  const answer = await emulators()
  expect(answer.installedUserEmulators).toMatchObject([
    { userEmulatorId, installedCores: [{ coreId: plus.coreId }, { coreId: pico.coreId }] },
  ])
  // A system is available exactly when it has a launcher choice. Both lists are sorted because
  // their order does not matter here.
  const playable = answer.systemsAvailability.filter((system) => system.isAvailable).map((system) => system.systemCode)
  expect(playable.sort()).toEqual(Object.keys(answer.launcherChoiceBySystem).sort())

  // Removing the preferred core must hand the choice back to the core that is left, not clear it.
  await service.call('DELETE', `/account/emulators/cores/${pico.id}`)
  expect(await choice()).toEqual({ userEmulatorId, userEmulatorCoreId: plus.id })
  await service.call('DELETE', `/account/emulators/${userEmulatorId}`)
  expect(await emulators()).toMatchObject({ installedUserEmulators: [], launcherChoiceBySystem: {} })
})

test('the player’s own version of a file is kept for each core, and the emulator’s own comes first', async () => {
  const { id: userEmulatorId } = await create('/account/emulators', { emulatorId: 'pcsx2-linux', path: '/p' })
  const put = (userEmulatorCoreId: string | null, content: string) =>
    service.call('PUT', '/account/user-emulator-files/upsert', {
      body: {
        userEmulatorId,
        userEmulatorCoreId,
        systemCode: null,
        type: 'INI_DEFAULT',
        fileKey: 'PCSX2.ini',
        content,
        contentJson: null,
      },
    })
  // Three writes must leave two records: the second write with null replaces the first. The core's
  // version is written first, so the order expected below cannot come from the order of writing.
  for (const [core, content] of [
    ['c', 'core'],
    [null, 'old'],
    [null, 'new'],
  ] as const)
    await put(core, content)
  // Asks in other letter case than was stored, so this also checks that file keys match without
  // regard to case.
  const { data, total } = await service.get('/account/user-emulator-files', { userEmulatorId, fileKey: 'pcsx2.INI' })
  expect([total, data.map((file: { content: string }) => file.content)]).toEqual([2, ['new', 'core']])
})
