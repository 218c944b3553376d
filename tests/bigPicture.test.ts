// The TV mode as it is used from the sofa: with a gamepad, in the real program.
import { beforeAll, expect, test } from 'vitest'
import type { Ipc } from '../common/channel/Ipc'
import { demoPlayerStart, eventually, get, program, service, vantorStart } from './support/demoPlayer'
import { gamepadPlug } from './support/gamepad'
import { portFree } from './support/program'

declare const ipc: Ipc

type Gamepad = Awaited<ReturnType<typeof gamepadPlug>>
let pad: Gamepad

beforeAll(async () => {
  await demoPlayerStart({ APP_SETTINGS: { serverPort: await portFree() } })
})

const open = async (path: string) => {
  await program.page.goto(`https://vantor.localhost${path}`)
  pad = await gamepadPlug(program.page)
}
/** The card or button that the gamepad stands on. */
const selected = () => program.page.locator('.big-picture [data-highlighted]')
const selectedName = () => selected().locator('button').getAttribute('aria-label')
const splash = () => program.page.getByAltText('Vantor')
const isFullScreen = () => program.page.evaluate(() => ipc.windowControls.isFullScreen())
const location = () => new URL(program.page.url())

test('a system of the library opens in the TV mode, and its menu leads back into a window', async () => {
  await open('/library/systems/system?code=SNES')
  await program.page.getByRole('button', { name: 'Display mode menu' }).click()
  await program.page.getByRole('menuitem', { name: 'Big picture' }).click()
  await splash().waitFor()
  await splash().waitFor({ state: 'detached' })
  expect(await isFullScreen()).toBe(true)
  expect(location().search).toBe('?code=SNES')
  expect(await program.page.getByRole('tab', { selected: true }).textContent()).toBe('Super Nintendo')
  expect(await program.page.getByRole('button', { name: 'Minimize' }).count()).toBe(0)

  await pad.press('START')
  await program.page.getByRole('option', { name: 'Exit Big Picture' }).waitFor()
  for (let step = 0; step < 10; step++) await pad.press('DPAD_DOWN')
  await pad.press('A')
  await program.page.getByRole('button', { name: 'Minimize' }).waitFor()
  await eventually(async () => expect(await isFullScreen()).toBe(false))
  for (let step = 0; step < 2; step++) await program.page.getByRole('button', { name: 'Back', exact: true }).click()
  await eventually(() => expect(location().pathname).toBe('/library/dashboard/'))
})

test('a card opens its game, and the player finds it again, also after a restart', async () => {
  await open('/bigPicture?code=SNES&zone=games&gi=37')
  await selected().waitFor()
  const card = await selectedName()
  // Held for a second, the button that opens the page does not press "Play" on it.
  await pad.press('A', 1000)
  await program.page.getByRole('heading', { name: card ?? '', exact: true }).waitFor()
  await program.page.getByRole('button', { name: 'Play', exact: true }).waitFor()
  expect(location().pathname).toBe('/bigPicture/game')
  await pad.press('B')
  await eventually(async () => expect(await selectedName()).toBe(card))
  await pad.press('B')
  await pad.press('B')
  await eventually(() => expect(location().search).toBe('?view=dashboard'))

  await program.stop()
  await vantorStart()
  await open('/bigPicture?code=SNES')
  await program.page.getByRole('button', { name: card ?? '' }).waitFor()
  await pad.press('A')
  await eventually(async () => expect(await selectedName()).toBe(card))
})

test('after a game in the window the player stands at its card, which is now the first', async () => {
  const title = 'Double Dragon III: The Sacred Stones'
  const recent: { game: { title: string } }[] = await get('/account/events/recently-played', { limit: 12 })
  const index = recent.findIndex(({ game }) => game.title === title)
  expect(index).toBeGreaterThan(0)
  await open(`/bigPicture?view=dashboard&zone=dashboard&ds=recentlyPlayed&dsi=${index}`)
  await eventually(async () => expect(await selectedName()).toBe(title))
  await pad.press('A')
  await program.page.getByRole('button', { name: 'Play', exact: true }).waitFor()
  // No player presses within the frame that first shows the button, when the page does not hear it yet.
  await program.page.waitForTimeout(500)
  await pad.press('A')
  await eventually(async () => expect(await program.page.evaluate(() => '__raModuleCall' in globalThis)).toBe(true))
  await program.page.waitForTimeout(1000)
  await pad.press('R3')
  const exit = program.page.getByRole('toolbar').getByRole('button', { name: 'Exit' })
  await exit.waitFor()
  await eventually(async () => {
    await pad.press('DPAD_RIGHT')
    expect(await exit.evaluate((button) => button === button.ownerDocument.activeElement)).toBe(true)
  })
  await pad.press('A')
  await selected().waitFor()
  expect(await splash().count()).toBe(0)
  expect(location().searchParams.get('ds')).toBe('recentlyPlayed')
  await eventually(async () => {
    expect(await selectedName()).toBe(title)
    const first = program.page.getByRole('region', { name: 'Continue Playing' }).getByRole('button').first()
    expect(await first.getAttribute('aria-label')).toBe(title)
  })
})

test('a service that fails is told, and "back" leads out', async () => {
  await service.call('POST', '/_test/faults', { body: { path: '/account/user-games', status: 500 } })
  await open('/bigPicture?code=NES')
  await program.page.getByRole('alert').waitFor()
  await pad.press('B')
  await eventually(() => expect(location().search).toBe('?view=dashboard'))
  await service.call('DELETE', '/_test/faults', {})
})

test('the soundtracks of a game open where the player hears them', async () => {
  const title = 'Sonic the Hedgehog 2'
  const found: { game: { id: string; title: string; systemCode: string } }[] = await get('/account/games/search', {
    title,
  })
  const { game } = found.find(({ game }) => game.title === title && game.systemCode === 'GENESIS')!
  await open(`/bigPicture/game?id=${game.id}&code=GENESIS`)
  const { page } = program
  await page.getByRole('button', { name: 'Soundtracks' }).waitFor()
  await pad.press('Y')
  const dialog = page.getByRole('dialog', { name: 'Soundtrack' })
  await dialog.getByText('Soundtrack 1 of 2').waitFor()
  await pad.press('R2')
  await pad.press('DPAD_DOWN')
  await pad.press('A')
  await dialog.getByText('Now playing').waitFor()
  const track = await dialog.getByRole('option', { selected: true }).textContent()
  await pad.press('B')
  await dialog.waitFor({ state: 'detached' })
  await pad.press('Y')
  await dialog.getByText('Soundtrack 2 of 2').waitFor()
  expect(await dialog.getByRole('option', { selected: true }).textContent()).toBe(track)
})
