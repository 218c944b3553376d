// The rules of the Web Content Accessibility Guidelines, levels A and AA, and the habits of good pages, as far as a machine
// can check them: on the main screens, and where something opens over them or is under way.
import { createRequire } from 'node:module'
import type { AxeResults } from 'axe-core'
import { beforeAll, expect, test } from 'vitest'
import type { Ipc } from '../common/channel/Ipc'
import { demoPlayerStart, program, service } from './support/demoPlayer'

declare const ipc: Ipc
declare const getComputedStyle: (element: object) => { position: string }
declare const axe: { run(options: object): Promise<AxeResults> }

const AXE_FILE = createRequire(import.meta.url).resolve('axe-core/axe.min.js')
const RULES = {
  runOnly: { type: 'tag', values: ['wcag2a', 'wcag2aa', 'wcag21a', 'wcag21aa', 'wcag22aa', 'best-practice'] },
  rules: { 'label-content-name-mismatch': { enabled: true } },
  resultTypes: ['violations'],
}
/** An edition of the quiz says what pressing it does, not all that its card tells. */
const NAMED_BY_ACTION = 'class="quiz-edition'

beforeAll(async () => {
  await demoPlayerStart()
  // The same file again for every page that is loaded anew.
  await program.page.addInitScript({ path: AXE_FILE })
})

/** Each broken rule with the elements that break it. */
const violationsGet = () =>
  program.page.evaluate(
    async ([rules, namedByAction]) => {
      const { violations } = await axe.run(rules)
      return violations
        .map(({ id, nodes }) => [id, ...nodes.map(({ html }) => html)])
        .map(([id, ...nodes]) => [id, ...nodes.filter((html) => !html.includes(namedByAction))])
        .filter(([, ...nodes]) => nodes.length > 0)
    },
    [RULES, NAMED_BY_ACTION] as const,
  )

/** What shines over a cover while it loads would lie over the whole page there. */
const coversUnframedGet = () =>
  program.page
    .locator(':has(> .cover-picture)')
    .evaluateAll((frames) =>
      frames.filter((frame) => getComputedStyle(frame).position === 'static').map(({ className }) => className),
    )

async function pageOpen(path: string) {
  const { page } = program
  await page.goto(`https://vantor.localhost${path}`)
  await page.locator('main :is(h1, h2)').first().waitFor({ state: 'attached' })
  await expect.poll(() => page.locator('main [aria-busy="true"]').count()).toBe(0)
}

test.each([
  '/library/dashboard/',
  '/library/systems/system?code=NES',
  '/library/favorites/',
  '/library/discover-collections/',
  '/library/collections?id=DISCOVERY&scope=user',
  '/library/recently-played/',
  '/library/search?title=super',
  '/library/challenges/',
  '/library/music/',
  '/library/music/?tab=quiz',
  '/library/playjam/',
  '/settings/account/',
  '/settings/achievements/?tab=retro',
  '/settings/emulators/',
  '/settings/folders/',
  '/settings/cloud-saves/',
  '/settings/developer/experimental/',
  '/bigPicture/music',
  '/bigPicture/playjam',
])('%s breaks no rule', async (path) => {
  await pageOpen(path)
  expect(await violationsGet()).toEqual([])
  expect(await coversUnframedGet()).toEqual([])
})

test('a menu, a dialog and a running job break no rule either', async () => {
  const { page } = program
  await pageOpen('/library/systems/system?code=NES')
  const card = page.locator('[data-cell="0"]')
  await card.hover()
  await card.getByTitle('Actions').click()
  await page.getByRole('button', { name: 'Add to collection' }).click()
  await page.getByRole('checkbox', { name: /^Favorites/ }).waitFor()
  expect(await violationsGet()).toEqual([])
  await page.keyboard.press('Escape')

  await page.getByRole('button', { name: 'Edit library entry' }).click()
  const title = await card.locator('.cover-card-open').getAttribute('aria-label')
  await page.getByRole('dialog', { name: title! }).getByLabel('Title sort').waitFor()
  expect(await violationsGet()).toEqual([])
  await page.keyboard.press('Escape')
  // Jobs that begin under a dialog do not open their panel.
  await page.getByRole('dialog').waitFor({ state: 'detached' })

  await service.call('POST', '/_test/faults', { body: { path: '*', method: 'PUT', delayMs: 15_000 } })
  await page.evaluate(() => ipc.apiJobQueue.jobAdd({ type: 'SYSTEM_GAMES_MATCH', systemCode: 'NES' }))
  await page.getByRole('progressbar').first().waitFor()
  expect(await violationsGet()).toEqual([])
})
