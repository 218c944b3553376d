import { setTimeout as delay } from 'node:timers/promises'
import { serviceStart, signedInFolderCreate } from './benchService.mjs'
import { barePageServe, picturesShowMeasure } from './gridBench.mjs'
import { median } from './median.mjs'
import { bareBrowserOpen, programOpen, windowPlaceGet, windowPlaceSet } from './pageOpen.mjs'

const ROUNDS = 15
const SYSTEM_CODE = 'SNES'

/** In the page: steps to the next game, and answers when its title and its pictures have been painted. */
async function nextGameMeasure() {
  const frame = () => new Promise(requestAnimationFrame)
  const titleGet = () => document.querySelector('h1')?.textContent
  const titleBefore = titleGet()
  const startedAt = performance.now()
  document.querySelector('[aria-label="Next game"]').click()
  for (;;) {
    await frame()
    // The related games further down come later.
    const images = [...document.querySelectorAll('.games-layout img')].filter((image) => !image.closest('.kit-shelf'))
    const isShown = titleGet() !== titleBefore && images.every((image) => image.complete && image.naturalWidth)
    if (!isShown) continue
    await frame()
    const milliseconds = performance.now() - startedAt
    const scale = devicePixelRatio
    const pictures = images.map((image) => {
      const { left, top, width, height } = image.getBoundingClientRect()
      return { url: image.src, left: left * scale, top: top * scale, width: width * scale, height: height * scale }
    })
    return { milliseconds, pictures }
  }
}

/** The step from one game's page to the next, beside a bare page that shows the same pictures. */
export async function gameBench() {
  const { serviceUrl } = await serviceStart([])
  const program = await programOpen({
    userDataFolder: signedInFolderCreate('dev-player'),
    environment: { VANTOR_SERVICE_URL: serviceUrl },
  })
  await program.page.waitForURL('**/library/dashboard')
  const gameId = await program.page.evaluate(async (systemCode) => {
    const { data } = await globalThis.ipc.apiVantor.userGamesGet({ systemCode, limit: 1 })
    return data[0].gameId
  }, SYSTEM_CODE)
  await program.page.goto(`https://vantor.localhost/library/games/game?id=${gameId}&code=${SYSTEM_CODE}`)
  const { address, server } = await barePageServe()
  const bare = await bareBrowserOpen(address)
  // In a smaller window there would be less to draw.
  await windowPlaceSet(bare.page, await windowPlaceGet(program.page))
  const times = { program: [], bare: [] }
  // The first round only warms up the service.
  for (let round = 0; round <= ROUNDS; round++) {
    await program.page.locator('[aria-label="Next game"]:enabled').waitFor()
    // As long as a player looks at a game, at least.
    await delay(1500)
    const { milliseconds, pictures } = await program.page.evaluate(nextGameMeasure)
    await bare.page.evaluate(() => document.body.replaceChildren())
    const bareMilliseconds = await bare.page.evaluate(picturesShowMeasure, pictures)
    if (round === 0) continue
    times.program.push(milliseconds)
    times.bare.push(bareMilliseconds)
  }
  await program.stop()
  await bare.stop()
  server.close()
  const [next, shown] = [median(times.program), median(times.bare)]
  console.log(
    `"Next game" to its title and pictures: ${next.toFixed(0)} ms, ${(next / shown).toFixed(2)} × a bare page with the same pictures (${shown.toFixed(0)} ms)`,
  )
}
