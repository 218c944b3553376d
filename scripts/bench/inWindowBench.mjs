/*
 * Runs a game in the program's window and then the same ROM in the bare engine, and measures both
 * pages with the same picturesMeasure. That function relies on the watch object of picturesWatch:
 * gamePlay installs it in the program, and the rounds of the bare page do so themselves. The
 * program is measured a second time with achievements on. It is stopped before the bare browser
 * opens, so the two do not compete for the processor.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { build } from 'vite'
import { root } from '../prepare.mjs'
import { serviceStart, signedInFolderCreate } from './benchService.mjs'
import { gamePlay, LATE_MS, picturesWatch } from './gamePictures.mjs'
import { median } from './median.mjs'
import { bareBrowserOpen, portFree, programOpen } from './pageOpen.mjs'

const SECONDS = 60
const PRESSES = 40

/** In the page. Each press moves the game's figure. */
async function picturesMeasure([seconds, presses, lateMs]) {
  const { watch } = globalThis
  const delay = (ms) => new Promise((resolve) => setTimeout(resolve, ms))
  // The first two seconds after the start are left out of the gaps.
  await delay(2000)
  watch.times = []
  await delay(seconds * 1000)
  const gaps = watch.times.slice(1).map((time, at) => time - watch.times[at])
  const delays = []
  for (let press = 0; press < presses; press++) {
    // The pause runs from 150 to 180 ms in steps of 5, so the presses do not keep falling on the
    // same moment of a frame: press 0 waits 150 ms, press 8 waits 155.
    await delay(150 + (press % 7) * 5)
    const pressedAt = performance.now()
    const keySend = (type) => document.dispatchEvent(new KeyboardEvent(type, { code: 'ArrowRight', key: 'ArrowRight' }))
    keySend('keydown')
    // changedAt moves only when a picture differs from the one before, so equal pictures after the
    // press do not end the wait. It is given up after a second.
    while (watch.changedAt < pressedAt && performance.now() < pressedAt + 1000) await delay(1)
    delays.push(watch.changedAt - pressedAt)
    keySend('keyup')
  }
  // The rate comes from the gaps: 60 gaps that add up to 1000 ms are 60 pictures a second. Without
  // any picture it is 0.
  return {
    perSecond: watch.times.length && gaps.length / (gaps.reduce((sum, gap) => sum + gap, 0) / 1000),
    lateShare: gaps.filter((gap) => gap > lateMs).length / gaps.length,
    delays,
  }
}

/** In the page: a game with achievements of its own. */
async function gameFind() {
  const { apiVantor } = globalThis.ipc
  const { data } = await apiVantor.userFilesGet({ systemCode: 'NES', limit: 100 })
  // Looked up one after the other, so the search ends at the first file with an achievement; files
  // without a hash or a game are passed over.
  for (const file of data.filter(({ fileHash, gameId }) => fileHash && gameId))
    if ((await apiVantor.raHashLookup(file.fileHash)).achievements?.length) return file
}

/** From now on achievements are judged, and stand beside the game. */
async function achievementsOpen(page, file) {
  // Stored before gamePlay, which loads the page anew and so starts the game with the credentials
  // in place.
  await page.evaluate(() =>
    globalThis.ipc.apiLocalStorage.credentialSet('retroAchievements', { username: 'demo', password: 'demo-key' }),
  )
  await gamePlay(page, file)
  await page.getByText('Achievements mode is on').waitFor()
  await page.getByText('Score a point.').waitFor()
}

async function engineCreate() {
  const entry = join(root, 'scripts/bench/bareEngine.mjs')
  // The bundle stays in memory and has the iife format, so addScriptTag can run it as a plain
  // script with jsnes inside. The project's own Vite settings are kept out.
  const [{ output }] = await build({
    configFile: false,
    logLevel: 'error',
    build: { write: false, lib: { entry, name: 'engine', formats: ['iife'] } },
  })
  return output[0].code
}

/** A game in the window, with all that is saved meanwhile, beside its engine on an empty page. */
export async function inWindowBench() {
  const { serviceUrl } = await serviceStart([])
  const userDataFolder = signedInFolderCreate('dev-player', { APP_SETTINGS: { serverPort: await portFree() } })
  const program = await programOpen({ userDataFolder, environment: { VANTOR_SERVICE_URL: serviceUrl } })
  const { page } = program
  await page.waitForURL('**/library/dashboard')
  const file = await page.evaluate(gameFind)
  const starts = { own: [], bare: [] }
  // The last of these starts leaves the game running for the measurement below.
  for (let round = 0; round < 5; round++) starts.own.push(await gamePlay(page, file))
  const own = await page.evaluate(picturesMeasure, [SECONDS, PRESSES, LATE_MS])
  await achievementsOpen(page, file)
  // One press is enough here, as only the rate and the late share of this run are reported.
  const judged = await page.evaluate(picturesMeasure, [SECONDS, 1, LATE_MS])
  await program.stop()

  const bare = await bareBrowserOpen()
  // latin1 turns each byte into one character, the binary string that jsnes loads.
  const [code, rom] = [await engineCreate(), readFileSync(file.path).toString('latin1')]
  for (let round = 0; round < 5; round++) {
    // Ends the engine of the round before with its frame loop. The patch of the canvas goes too,
    // so it is put back before the engine draws.
    await bare.page.reload()
    await bare.page.evaluate(picturesWatch)
    const startedAt = await bare.page.evaluate(() => performance.now())
    await bare.page.addScriptTag({ content: code })
    await bare.page.evaluate((rom) => globalThis.engineStart(rom), rom)
    await bare.page.waitForFunction(() => globalThis.watch.times.length)
    starts.bare.push((await bare.page.evaluate(() => globalThis.watch.times[0])) - startedAt)
  }
  const engine = await bare.page.evaluate(picturesMeasure, [SECONDS, PRESSES, LATE_MS])
  await bare.stop()

  const percent = (share) => `${(share * 100).toFixed(2)} %`
  const ms = (time) => `${time.toFixed(0)} ms`
  console.log(
    [
      `Game in the window: ${own.perSecond.toFixed(1)} pictures a second (bare engine ${engine.perSecond.toFixed(1)}), ${percent(own.lateShare)} of them late (${percent(engine.lateShare)})`,
      `With achievements judged and shown beside it: ${judged.perSecond.toFixed(1)} pictures a second, ${percent(judged.lateShare)} of them late`,
      `From a key to the changed picture: ${ms(median(own.delays))}, at worst ${ms(Math.max(...own.delays))} (${ms(median(engine.delays))}, ${ms(Math.max(...engine.delays))})`,
      `From PLAY to the first picture: ${ms(median(starts.own))} (${ms(median(starts.bare))})`,
    ].join('\n'),
  )
}
