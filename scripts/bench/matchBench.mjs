import { join } from 'node:path'
import { Worker } from 'node:worker_threads'
import { root } from '../prepare.mjs'

const ROUNDS = 5
const TITLES = 5_000
const ENTRIES = 10_000

const median = (values) => values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)]

/** The same numbers in every run. */
function randomCreate() {
  let state = 1
  return (below) => {
    state = (Math.imul(state, 1_103_515_245) + 12_345) >>> 0
    return (state >>> 8) % below
  }
}

/** A catalogue of titles of one to five made-up words, and files named after its games, a fifth of them misspelt. */
function inputMake({ titles, entries }) {
  const random = randomCreate()
  const letter = (letters) => letters[random(letters.length)]
  const syllable = () => letter('bcdfghklmnprstvz') + letter('aeiou') + letter(['', '', 'n', 'r', 's'])
  const listOf = (length, make) => Array.from({ length }, make)
  const words = listOf(2_000, () => listOf(2 + random(2), syllable).join(''))
  const catalog = listOf(entries, (_, number) => {
    const title = listOf(1 + random(5), () => letter(words)).join(' ')
    const id = String(number)
    return { id, gameId: id, title, titleCompare: title.replaceAll(' ', ''), releaseType: 'RELEASED' }
  })
  const userFiles = listOf(titles, (_, number) => {
    const { title } = catalog[random(entries)]
    const at = 1 + random(title.length - 1)
    const misspelt = title.slice(0, at) + letter(['', 'x', 'qu']) + title.slice(at + 1)
    return { id: String(number), gameId: null, title: `${number % 5 ? title : misspelt} (USA)` }
  })
  return { system: { code: 'SNES' }, catalog, userFiles }
}

/** The time from the start of the job's thread to its result. */
async function matchMeasure(input) {
  const startedAt = performance.now()
  const worker = new Worker(join(root, 'build/program/workers/systemGamesMatchByTitle.js'), { workerData: input })
  const { userFiles } = await new Promise((resolve, reject) => {
    worker.on('message', (message) => message.type || resolve(message))
    worker.on('error', reject)
  })
  const milliseconds = performance.now() - startedAt
  const matched = userFiles.filter(({ gameId }) => gameId).length
  if (matched < input.userFiles.length * 0.9) throw new Error(`Only ${matched} titles found their game`)
  return milliseconds
}

/** The matching of a large library by title, and how its time grows with the files and with the catalogue. */
export async function matchBench() {
  const sizes = {
    usual: { titles: TITLES, entries: ENTRIES },
    twiceTitles: { titles: 2 * TITLES, entries: ENTRIES },
    twiceEntries: { titles: TITLES, entries: 2 * ENTRIES },
  }
  const inputs = Object.entries(sizes).map(([name, size]) => [name, inputMake(size)])
  const times = { usual: [], twiceTitles: [], twiceEntries: [] }
  for (let round = 0; round < ROUNDS; round++)
    for (const [name, input] of inputs) times[name].push(await matchMeasure(input))
  const usual = median(times.usual)
  const growth = (name) => (median(times[name]) / usual).toFixed(2)
  console.log(`Matching of ${TITLES} titles, a fifth misspelt, against ${ENTRIES}: ${usual.toFixed(0)} ms`)
  console.log(
    `With twice the titles ${growth('twiceTitles')} ×, against twice the catalogue ${growth('twiceEntries')} ×`,
  )
}
