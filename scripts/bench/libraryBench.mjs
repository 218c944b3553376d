/*
 * Measures how long the program takes to scan, match and store a large made-up folder, and what
 * that costs its core in delay and memory. One folder and one service are shared by the rounds,
 * while each round signs in a new player and starts a new process. The work itself is driven from
 * the page, and the core's figures come over the child's IPC channel, once before the work and
 * once after it. The medians are printed after the last round.
 */
import { once } from 'node:events'
import { setTimeout as delay } from 'node:timers/promises'
import { serviceStart, signedInFolderCreate } from './benchService.mjs'
import { gamesWrite, titlesCreate } from './madeUpLibrary.mjs'
import { median } from './median.mjs'
import { programOpen } from './pageOpen.mjs'

const ROUNDS = 3
const FILES = 20_000
const ENTRIES = 10_000

/** The program with a new player signed in. */
async function playersProgramOpen(serviceUrl, name) {
  const answer = await fetch(`${serviceUrl}/account/create`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ name, email: `${name}@example.com`, password: 'a-long-password' }),
  })
  return programOpen({
    userDataFolder: signedInFolderCreate((await answer.json()).access_token),
    flags: ['--import', new URL('coreWatch.mjs', import.meta.url).href],
    stdio: ['ignore', 'ignore', 'ignore', 'ipc'],
    environment: { VANTOR_SERVICE_URL: serviceUrl },
  })
}

/** In the page: names the folder, scans it, matches its games, and returns how many found theirs. */
async function libraryRead(path) {
  const { apiJobQueue, apiVantor } = globalThis.ipc
  const systemCode = 'NES'
  await apiVantor.userFolderCreate({ systemCode, path })
  for (const type of ['SYSTEM_GAMES_SCAN', 'SYSTEM_GAMES_MATCH']) await apiJobQueue.jobAdd({ type, systemCode })
  // The queue is polled until it holds no job, since a total read earlier could count a
  // half-matched folder.
  while ((await apiJobQueue.queueInfo()).numJobs) await new Promise((resolve) => setTimeout(resolve, 100))
  return (await apiVantor.userFilesGet({ systemCode, showUnknowns: false, limit: 1 })).total
}

/** Scans and matches a large folder in the real program: the core's longest event-loop delay, and its memory. */
export async function libraryBench() {
  const { catalogTitles, fileTitles } = titlesCreate({ files: FILES, entries: ENTRIES })
  const library = gamesWrite(fileTitles)
  const { serviceUrl } = await serviceStart(catalogTitles)
  const runs = []
  for (let round = 0; round < ROUNDS; round++) {
    const { page, child, stop } = await playersProgramOpen(serviceUrl, `player-${round}`)
    // The next message from the child is taken as the answer, so two of these calls must not
    // overlap.
    const coreFiguresGet = async () => {
      child.send('tell')
      return (await once(child, 'message'))[0]
    }
    // What the window loads at its start is not counted.
    await delay(2000)
    const idle = await coreFiguresGet()
    const startedAt = performance.now()
    const matched = await page.evaluate(libraryRead, library)
    const seconds = (performance.now() - startedAt) / 1000
    const busy = await coreFiguresGet()
    // Stopped before the check, so that a round that fails it leaves no program running. The bound
    // is 18,000 files: one title in five is misspelt, so the 16,000 intact ones do not reach it.
    await stop()
    // A failed call answers no number at all.
    if (!(matched >= FILES * 0.9)) throw new Error(`Only ${matched} of ${FILES} files found their game`)
    runs.push({
      seconds,
      delay: busy.longestDelayMs,
      turn: busy.longestTurnMs,
      memory: busy.peakMegabytes,
      idleMemory: idle.peakMegabytes,
    })
  }
  // Each figure gets a median of its own, so the printed figures can come from different rounds.
  const of = (figure) => median(runs.map((run) => run[figure]))
  console.log(`A folder of ${FILES} games scanned, matched to ${ENTRIES} and stored: ${of('seconds').toFixed(1)} s`)
  const computed = of('turn') ? `, of computing at a stretch: ${of('turn').toFixed(0)} ms` : ''
  console.log(`The core's longest event-loop delay meanwhile: ${of('delay').toFixed(0)} ms${computed}`)
  console.log(
    `The core's peak memory: ${of('memory').toFixed(0)} MB, ${(of('memory') / of('idleMemory')).toFixed(2)} × its peak at the start`,
  )
}
