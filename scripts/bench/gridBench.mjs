import { createServer } from 'node:http'
import { setTimeout as delay } from 'node:timers/promises'
import { benchGameId, serviceStart, signedInFolderCreate } from './benchService.mjs'
import { framesMissed, missedCompare } from './framesMissed.mjs'
import { titlesCreate } from './madeUpLibrary.mjs'
import { median } from './median.mjs'
import { bareBrowserOpen, programOpen, windowPlaceGet, windowPlaceSet } from './pageOpen.mjs'

const ROUNDS = 5
export const GAMES = 10_000
const SCROLL_MS = 40_000
const PLAYER = 'dev-player'
// The player has an emulator for it, and no games but those of the bench.
export const SYSTEM = { code: 'SG1000', title: 'SG-1000' }

/** The service with 10,000 games of one system in the player's library. */
export async function libraryStart() {
  const { catalogTitles } = titlesCreate({ files: 1, entries: GAMES })
  const { serviceUrl, database } = await serviceStart(catalogTitles, SYSTEM.code)
  const { accountId, data } = database.prepare('SELECT accountId, data FROM userGame LIMIT 1').get()
  const insert = database.prepare('INSERT INTO userGame (id, data) VALUES (?, ?)')
  database.transaction(() => {
    for (const [number, title] of catalogTitles.entries()) {
      const gameId = benchGameId(number)
      const record = { ...JSON.parse(data), id: `user-${gameId}`, accountId, gameId, systemCode: SYSTEM.code }
      insert.run(
        record.id,
        JSON.stringify({ ...record, title: null, sortKey: title, searchText: title, isEnsured: true }),
      )
    }
  })()
  database.close()
  return serviceUrl
}

/** In the page: presses the system and answers when all covers in view have been painted, and where they stand. */
async function coversOpenMeasure(title) {
  const frame = () => new Promise(requestAnimationFrame)
  const isInView = (element) => {
    const { top, bottom } = element.getBoundingClientRect()
    return top < innerHeight && bottom > 0
  }
  const button = [...document.querySelectorAll('aside button')].find(({ textContent }) => textContent === title)
  const startedAt = performance.now()
  button.click()
  for (;;) {
    await frame()
    const cells = [...document.querySelectorAll('[data-cell]')].filter(isInView)
    const covers = cells.map((cell) => cell.querySelector('img'))
    if (!covers.length || !covers.every((cover) => cover?.complete && cover.naturalWidth)) continue
    await frame()
    const milliseconds = performance.now() - startedAt
    const scale = devicePixelRatio
    const pictures = covers.map((cover) => {
      const { left, top, width, height } = cover.parentElement.getBoundingClientRect()
      return { url: cover.src, left: left * scale, top: top * scale, width: width * scale, height: height * scale }
    })
    return { milliseconds, pictures }
  }
}

/** In the bare page: shows the same pictures at the same places, and answers when all have been painted. */
export async function picturesShowMeasure(pictures) {
  const frame = () => new Promise(requestAnimationFrame)
  const startedAt = performance.now()
  const images = pictures.map(({ url, ...place }) => {
    const image = new Image()
    const style = Object.entries(place).map(([name, length]) => `${name}:${length}px`)
    image.style.cssText = `position:absolute;object-fit:cover;${style.join(';')}`
    image.src = url
    document.body.append(image)
    return image
  })
  while (!images.every((image) => image.complete && image.naturalWidth)) await frame()
  await frame()
  return performance.now() - startedAt
}

/** In either page: scrolls from top to bottom. */
async function listScroll({ selector, milliseconds }) {
  const scroller = document.querySelector(selector)
  const frame = () => new Promise(requestAnimationFrame)
  const startedAt = await frame()
  for (let now = startedAt; now - startedAt < milliseconds; now = await frame()) {
    const way = scroller.scrollHeight - scroller.clientHeight
    scroller.scrollTop = (way * (now - startedAt)) / milliseconds
  }
}

const scrollMeasure = async (page, selector) =>
  (await framesMissed({ page, milliseconds: SCROLL_MS, move: listScroll, value: { selector } })).missed

/** A page without a program: a scrolling box for pictures that the browser loads when they come near. */
export async function barePageServe() {
  const page = '<!doctype html><title>Bare</title><body style="margin:0;background:#0d1117"><div id="scroller">.</div>'
  const server = createServer((_, answer) => answer.setHeader('content-type', 'text/html').end(page))
  await new Promise((resolve) => server.listen(0, '127.0.0.1', resolve))
  return { address: `http://localhost:${server.address().port}/`, server }
}

/** In the bare page: all pictures of the system, in rows like those of the program. */
function picturesListShow({ origin, count, pictures: [first, second] }) {
  const scroller = document.querySelector('#scroller')
  const gap = second.left - first.left - first.width
  scroller.textContent = ''
  scroller.style.cssText = `height:100vh;overflow:auto;display:grid;justify-content:center;gap:${gap * 2}px ${gap}px;grid-template-columns:repeat(auto-fill,${first.width}px)`
  for (let number = 0; number < count; number++) {
    const image = new Image(first.width, first.height)
    image.loading = 'lazy'
    image.style.objectFit = 'cover'
    image.src = `${origin}/media/cover/bench-${number}.svg`
    scroller.append(image)
  }
}

/** A system of 10,000 games beside a bare page with the same pictures: the way to its first covers, and scrolling. */
export async function gridBench() {
  const serviceUrl = await libraryStart()
  const { address, server } = await barePageServe()
  const times = { program: [], bare: [] }
  const missed = {}
  // The first round only warms up the service.
  for (let round = 0; round <= ROUNDS; round++) {
    const program = await programOpen({
      userDataFolder: signedInFolderCreate(PLAYER),
      environment: { VANTOR_SERVICE_URL: serviceUrl },
    })
    await program.page.getByRole('button', { name: SYSTEM.title, exact: true }).waitFor()
    // What the first screen loads is not counted.
    await delay(2000)
    const { milliseconds, pictures } = await program.page.evaluate(coversOpenMeasure, SYSTEM.title)
    if (round === ROUNDS) {
      await delay(2000)
      missed.program = await scrollMeasure(program.page, '.cover-grid')
    }
    const windowPlace = await windowPlaceGet(program.page)
    await program.stop()

    const bare = await bareBrowserOpen(address)
    // In a smaller window there would be less to draw.
    await windowPlaceSet(bare.page, windowPlace)
    await delay(1000)
    const bareMilliseconds = await bare.page.evaluate(picturesShowMeasure, pictures)
    if (round === ROUNDS) {
      await bare.page.reload()
      await bare.page.evaluate(picturesListShow, { origin: new URL(serviceUrl).origin, count: GAMES, pictures })
      await delay(2000)
      missed.bare = await scrollMeasure(bare.page, '#scroller')
    }
    await bare.stop()
    if (round === 0) continue
    times.program.push(milliseconds)
    times.bare.push(bareMilliseconds)
  }
  server.close()
  const [program, bare] = [median(times.program), median(times.bare)]
  console.log(
    `First covers of a system of ${GAMES} games: ${program.toFixed(0)} ms, ${(program / bare).toFixed(2)} × a bare page with the same pictures (${bare.toFixed(0)} ms)`,
  )
  console.log(`Frames missed while scrolling through them: ${missedCompare(missed)}`)
}
