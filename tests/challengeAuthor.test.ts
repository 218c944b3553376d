// An author makes a challenge out of his running game, and another player gets it.
import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import { beforeAll, expect, test } from 'vitest'
import type { Ipc } from '../common/channel/Ipc'
import type { ChallengeDraft, UserFile } from '../common/records'
import { NES_X_ADDRESS } from '../service/gameFiles/nesGame'
import { stateBytesUnpack } from '../service/webCores/stateBytes'
import { demoPlayerStart, eventually, program, service, userDataFolder } from './support/demoPlayer'
import { gameKeyPress } from './support/gameKeyPress'
import { portFree } from './support/program'

declare const ipc: Ipc

const AUTHOR = 'dev-admin'
const SET = 'Open House'
const DRAFT = 'Doorstop'

let computerName: string
let file: UserFile
const get = (path: string, query: object = {}) => service.get(path, { computerName, ...query }, AUTHOR)
const draftGet = async (): Promise<ChallengeDraft> =>
  (await get('/challenges/admin/challenges')).find(({ title }: ChallengeDraft) => title === DRAFT)

beforeAll(async () => {
  await demoPlayerStart({
    TOKEN: AUTHOR,
    APP_SETTINGS: { serverPort: await portFree(), challengeAuthorMode: true },
  })
  computerName = await program.page.evaluate(() => ipc.apiBase.computerNameGet())
  const { gameId } = await draftGet()
  const { data } = await get('/account/files-for-sync', { systemCode: 'NES' })
  file = data.find((file: UserFile) => file.gameId === gameId)
})

const button = (name: string) => program.page.getByRole('button', { name, exact: true })
const text = (text: string) => program.page.getByText(text).first()
async function press(...keys: string[]) {
  for (const key of keys) await gameKeyPress(program.page, key)
}
async function play() {
  await program.page.goto(`https://vantor.localhost/library/games/game?id=${file.gameId}&code=NES`)
  await button('PLAY').click()
  await text('Press L to control the sidebar.').waitFor()
  await delay(1000)
}
async function leave() {
  await program.page.mouse.move(600, 300)
  await program.page.mouse.move(620, 320)
  await button('Exit game').click()
  await button('PLAY').waitFor()
}
/** The game keeps the points in the second byte of its battery memory. */
const savedPoints = () => {
  const folder = join(userDataFolder, 'web-saves', file.id)
  return readFileSync(join(folder, readdirSync(folder).find((name) => name.endsWith('.srm'))!))[1]
}

/** Makes the present moment the starting point, and returns where the figure stands in it. */
async function capture(): Promise<number> {
  const before = (await draftGet()).urlState
  await button('Use current frame as starting point').click()
  await button('Replace').click()
  await eventually(async () => expect((await draftGet()).urlState).not.toBe(before))
  await button('Use current frame as starting point').and(program.page.locator(':not([aria-disabled])')).waitFor()
  const bytes = await (await fetch((await draftGet()).urlState!)).arrayBuffer()
  const { cpu } = stateBytesUnpack(new Uint8Array(bytes))!.machine as { cpu: { mem: Uint8Array } }
  return cpu.mem[NES_X_ADDRESS]!
}

test('an author goes back to the right moment, tests his challenge and publishes it', async () => {
  await play()
  await press('x', 'x', 'x')
  await eventually(() => expect(savedPoints()).toBeGreaterThan(0))
  await program.page.keyboard.down('ArrowRight')
  await delay(1000)
  await press('l')
  await program.page.keyboard.up('ArrowRight')
  await press('Enter', 'ArrowDown', 'Enter')
  await text(`RA ${(await draftGet()).sourceRaAchievementId} · DRAFT · change`).waitFor()
  const late = await capture()
  await button('−10').click()
  await text('-10 requested').waitFor()
  expect(await capture()).toBe(late - 10)

  // The signed address that came with the draft has run out.
  await service.call('POST', '/_test/faults', { body: { path: '/storage/challenge-states/*', status: 403, times: 1 } })
  await button('Test challenge').click()
  await text('waiting for trigger').waitFor()
  await eventually(async () => {
    await press('x')
    expect(await text('Success trigger fired · reset').isVisible()).toBe(true)
  })
  await button('Publish challenge').click()
  await text('Challenge published').waitFor()
  const sets = await service.get('/challenges/sets', { computerName }, 'dev-player')
  const { id } = sets.find(({ title }: { title: string }) => title === SET)
  const { stages } = await service.get(`/challenges/sets/${id}`, { computerName }, 'dev-player')
  expect(stages[0].challenges.at(-1)).toMatchObject({ title: DRAFT, timeLimitFrames: 1800 })

  // The test of the challenge ran with the battery memory of its starting point. The author's own save must be back.
  await leave()
  expect(savedPoints()).toBeLessThan(4)
})
