import { setTimeout as delay } from 'node:timers/promises'
import { serviceStart, signedInFolderCreate } from './benchService.mjs'
import { barePageServe } from './gridBench.mjs'
import { median } from './median.mjs'
import { bareBrowserOpen, programOpen } from './pageOpen.mjs'

const ROUNDS = 7
const PLAYER = 'dev-player'
const STATION = { name: 'Pulse Wave', key: 'NES' }

/** In the page: presses the station's card, and answers when its first sound is heard, and which it is. */
async function stationPlayMeasure(card) {
  const { load } = HTMLMediaElement.prototype
  const heard = new Promise((resolve) => {
    HTMLMediaElement.prototype.load = function () {
      const position = () => resolve({ url: this.src, position: this.currentTime, at: performance.now() })
      this.addEventListener('playing', position, { once: true })
      return load.call(this)
    }
  })
  const startedAt = performance.now()
  card.click()
  const { url, position, at } = await heard
  HTMLMediaElement.prototype.load = load
  return { milliseconds: at - startedAt, url, position }
}

/** In the bare page: plays the same file from the same place. */
async function filePlayMeasure({ url, position }) {
  const startedAt = performance.now()
  const sound = new Audio(url)
  sound.currentTime = position
  const heard = new Promise((resolve) => sound.addEventListener('playing', resolve, { once: true }))
  await sound.play()
  await heard
  return performance.now() - startedAt
}

/** The service makes its tunes when they are first asked for. That is not counted. */
async function tunesCreate(serviceUrl) {
  const answer = await fetch(`${serviceUrl}/account/playlists/radios/${STATION.key}/tracks`, {
    headers: { Authorization: `Bearer ${PLAYER}` },
  })
  const { tracks, playback } = await answer.json()
  for (const step of [0, 1])
    await (await fetch(tracks[(playback.trackIndex + step) % tracks.length].file)).arrayBuffer()
}

/** From the press on a radio station to its first sound, beside a bare page that plays the same file. */
export async function radioBench() {
  const { serviceUrl, database } = await serviceStart([])
  database.close()
  const { address, server } = await barePageServe()
  const times = { program: [], bare: [] }
  for (let round = 0; round < ROUNDS; round++) {
    await tunesCreate(serviceUrl)
    const program = await programOpen({
      userDataFolder: signedInFolderCreate(PLAYER),
      environment: { VANTOR_SERVICE_URL: serviceUrl },
    })
    await program.page.goto('https://vantor.localhost/library/music/')
    const card = program.page.getByRole('button', { name: `Play ${STATION.name}` })
    await card.waitFor()
    // What the page loads is not counted.
    await delay(2000)
    const { milliseconds, ...heard } = await card.evaluate(stationPlayMeasure)
    await program.stop()
    const bare = await bareBrowserOpen(address)
    await delay(1000)
    times.bare.push(await bare.page.evaluate(filePlayMeasure, heard))
    await bare.stop()
    times.program.push(milliseconds)
  }
  server.close()
  const [program, bare] = [median(times.program), median(times.bare)]
  console.log(
    `First sound of a radio station: ${program.toFixed(0)} ms, ${(program / bare).toFixed(2)} × a bare page that plays the same file (${bare.toFixed(0)} ms)`,
  )
}
