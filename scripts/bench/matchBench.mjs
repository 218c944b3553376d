/*
 * Times the worker that matches titles, on made-up libraries of three sizes, and prints how the
 * time grows. The inputs are built once, and each run hands one to a new worker. The sizes take
 * turns within a round, so a slow spell of the machine does not fall on one of them alone.
 */
import { join } from 'node:path'
import { root } from '../prepare.mjs'
import { jobMeasure } from './jobMeasure.mjs'
import { titlesCreate } from './madeUpLibrary.mjs'
import { median } from './median.mjs'

const ROUNDS = 3
const FILES = 5_000
const ENTRIES = 10_000

function inputCreate(size) {
  const { catalogTitles, fileTitles } = titlesCreate(size)
  // A title such as "ba do" gets the titleCompare "bado". The ids are strings, so even game "0" is
  // truthy and counts as a match in matchMeasure.
  const catalog = catalogTitles.map((title, number) => {
    const id = String(number)
    return { id, gameId: id, title, titleCompare: title.replaceAll(' ', ''), releaseType: 'RELEASED' }
  })
  const userFiles = fileTitles.map((title, number) => ({ id: String(number), gameId: null, title }))
  return { system: { code: 'SNES' }, catalog, userFiles }
}

async function matchMeasure(input) {
  const script = join(root, 'build/program/workers/systemGamesMatchByTitle.js')
  const { result, milliseconds } = await jobMeasure(script, input)
  const matched = result.userFiles.filter(({ gameId }) => gameId).length
  if (matched < input.userFiles.length * 0.9) throw new Error(`Only ${matched} titles found their game`)
  return milliseconds
}

/** The matching of a large library by title, and how its time grows with the files and with the catalogue. */
export async function matchBench() {
  const sizes = {
    usual: { files: FILES, entries: ENTRIES },
    twiceFiles: { files: 2 * FILES, entries: ENTRIES },
    twiceEntries: { files: FILES, entries: 2 * ENTRIES },
  }
  const inputs = Object.entries(sizes).map(([name, size]) => [name, inputCreate(size)])
  const times = { usual: [], twiceFiles: [], twiceEntries: [] }
  for (let round = 0; round < ROUNDS; round++)
    for (const [name, input] of inputs) times[name].push(await matchMeasure(input))
  const usual = median(times.usual)
  // A result near 2.00 means that the time grows in step with the size: 400 ms against the usual
  // 200 ms, for example.
  const growth = (name) => (median(times[name]) / usual).toFixed(2)
  console.log(`Matching of ${FILES} titles, a fifth misspelt, against ${ENTRIES}: ${usual.toFixed(0)} ms`)
  console.log(
    `With twice the titles ${growth('twiceFiles')} ×, against twice the catalogue ${growth('twiceEntries')} ×`,
  )
}
