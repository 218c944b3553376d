/*
 * Plays one game twice in each round, first from its own page and then as a challenge, and
 * compares the starts and the gaps between pictures. Both ways load a new document, which loses
 * the patched canvas, so picturesWatch is installed again after each page.goto and before the
 * press. The gaps of all rounds go into one list for the share of late pictures, while the starts
 * are reduced to a median.
 */
import { setTimeout as delay } from 'node:timers/promises'
import { serviceStart, signedInFolderCreate } from './benchService.mjs'
import { gamePlay, LATE_MS, picturesWatch, press } from './gamePictures.mjs'
import { median } from './median.mjs'
import { portFree, programOpen } from './pageOpen.mjs'

const ROUNDS = 3
/** A run of this set lasts 25 seconds when nothing is pressed. */
const SECONDS = 10
const SET_TITLE = 'Map in My Hat'

/** In the page: the game of the set's first stage. */
async function gameFind(title) {
  const { apiBase, apiChallenges } = globalThis.ipc
  const { id } = (await apiChallenges.setsGet(await apiBase.computerNameGet())).find((set) => set.title === title)
  return (await apiChallenges.setGet(id)).stages[0].challenges[0]
}

/** In the page: the times between the pictures of the next seconds. */
async function gapsMeasure(seconds) {
  const { watch } = globalThis
  // The patched canvas looks up watch.times at each picture, so it goes on filling this new list
  // and earlier pictures are dropped.
  watch.times = []
  await new Promise((resolve) => setTimeout(resolve, seconds * 1000))
  // As slice(1) shifts the list by one, watch.times[at] is the picture before: times 0, 17 and 50
  // give gaps of 17 and 33.
  return watch.times.slice(1).map((time, at) => time - watch.times[at])
}

/** Returns the time from "Start run" to the card that waits for the player. */
async function challengeOpen(page) {
  await page.goto('https://vantor.localhost/library/challenges')
  await page.getByRole('button', { name: SET_TITLE, exact: true }).click()
  const start = page.getByRole('button', { name: 'Start run' })
  await start.waitFor()
  await page.evaluate(picturesWatch)
  const pressedAt = await start.evaluate(press)
  // The function answers false until the card is there, then the page's clock. press reads the
  // same clock, so the difference is free of the way between the processes.
  const card = await page.waitForFunction(
    () => document.body.textContent.includes('Start challenge') && performance.now(),
  )
  return (await card.jsonValue()) - pressedAt
}

/** A challenge beside the same game, played for its own sake. */
export async function challengeBench() {
  const { serviceUrl } = await serviceStart([])
  const userDataFolder = signedInFolderCreate('dev-player', { APP_SETTINGS: { serverPort: await portFree() } })
  const { page, stop } = await programOpen({ userDataFolder, environment: { VANTOR_SERVICE_URL: serviceUrl } })
  await page.waitForURL('**/library/dashboard')
  const game = await page.evaluate(gameFind, SET_TITLE)
  const starts = { play: [], challenge: [] }
  const gaps = { play: [], challenge: [] }
  for (let round = 0; round < ROUNDS; round++) {
    starts.play.push(await gamePlay(page, game))
    await delay(1000)
    gaps.play.push(...(await page.evaluate(gapsMeasure, SECONDS)))
    starts.challenge.push(await challengeOpen(page))
    await page.keyboard.press('Enter')
    // The text has to be seen first: a wait for its absence alone would also pass before it has
    // appeared.
    await page.getByText('Starting').waitFor()
    await page.getByText('Starting').waitFor({ state: 'detached' })
    await delay(1000)
    gaps.challenge.push(...(await page.evaluate(gapsMeasure, SECONDS)))
  }
  await stop()

  // For example, 3 late gaps among 600 give 0.50 %.
  const lateShare = (gaps) => `${((gaps.filter((gap) => gap > LATE_MS).length / gaps.length) * 100).toFixed(2)} %`
  const ms = (time) => `${time.toFixed(0)} ms`
  console.log(
    [
      `Pictures late during a challenge: ${lateShare(gaps.challenge)} (the same game without one ${lateShare(gaps.play)})`,
      `From "Start run" to the challenge's card: ${ms(median(starts.challenge))} (from PLAY to the game's first picture ${ms(median(starts.play))})`,
    ].join('\n'),
  )
}
