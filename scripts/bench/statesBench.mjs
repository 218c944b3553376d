/*
 * Times the way from a click on "Cloud Saves" to the first listed row while the player has
 * thousands of save states, and sets it beside a plain fetch from the service. The database is
 * filled by statesAdd and closed before the program opens. Each round then takes both times one
 * after the other, and the medians make the printed ratio. The body of pageOpenMeasure runs inside
 * the page, so it can use nothing from this module.
 */
import { randomUUID } from 'node:crypto'
import { setTimeout as delay } from 'node:timers/promises'
import { serviceStart, signedInFolderCreate } from './benchService.mjs'
import { median } from './median.mjs'
import { programOpen } from './pageOpen.mjs'

const ROUNDS = 7
const STATES = 4000
const PLAYER = 'dev-player'

/** Copies of a state that the player has, spread over all of his files. */
function statesAdd(database) {
  // One existing state serves as the template, and its account decides which files get copies. So
  // the database must already hold a state, and that account a file.
  const [state] = database.prepare('SELECT data FROM userFileState LIMIT 1').all()
  const { accountId } = JSON.parse(state.data)
  const files = database.prepare('SELECT id, data FROM userFile WHERE accountId = ?').all(accountId)
  const insert = database.prepare('INSERT INTO userFileState (id, data) VALUES (?, ?)')
  // A single transaction commits all the inserts together, which is far quicker than one commit
  // for each row.
  database.transaction(() => {
    for (let number = 0; number < STATES; number++) {
      // Goes round the files in turn: with 3 files, the numbers 0, 1, 2, 3 take the files 0, 1, 2,
      // 0.
      const { id: userFileId, data } = files[number % files.length]
      const { systemCode } = JSON.parse(data)
      const id = randomUUID()
      // The later keys replace the template's. The ending `.state` matters, since pageOpenMeasure
      // looks for it in the page's text.
      const copy = { ...JSON.parse(state.data), id, userFileId, systemCode, fileName: `${userFileId}.state` }
      insert.run(id, JSON.stringify(copy))
    }
  })()
}

/** In the page: opens "Cloud Saves", and waits for the first row. */
async function pageOpenMeasure() {
  const startedAt = performance.now()
  ;[...document.querySelectorAll('nav button')].find(({ textContent }) => textContent === 'Cloud Saves').click()
  // Looks once per frame, so the time is exact to about one frame.
  while (!document.querySelector('main').textContent.includes('.state'))
    await new Promise((resolve) => requestAnimationFrame(resolve))
  return performance.now() - startedAt
}

async function bareCallMeasure(serviceUrl) {
  const order = encodeURIComponent(JSON.stringify([{ column: 'userFileState.createdAt', direction: 'DESC' }]))
  const startedAt = performance.now()
  const answer = await fetch(`${serviceUrl}/account/file-states?page=1&limit=${STATES}&order=${order}`, {
    headers: { Authorization: `Bearer ${PLAYER}` },
  })
  // Reading the body to its end counts the whole transfer, but no parsing.
  await answer.arrayBuffer()
  return performance.now() - startedAt
}

/** The settings' list of many save states, beside the bare call to the service. */
export async function statesBench() {
  const { serviceUrl, database } = await serviceStart([])
  statesAdd(database)
  database.close()
  const { page, stop } = await programOpen({
    userDataFolder: signedInFolderCreate(PLAYER),
    environment: { VANTOR_SERVICE_URL: serviceUrl },
  })
  const [listed, called] = [[], []]
  for (let round = 0; round < ROUNDS; round++) {
    // Loading the page anew takes away the last round's rows, which would otherwise end the next
    // wait at once.
    await page.goto('https://vantor.localhost/settings/account/')
    await page.getByRole('button', { name: 'Cloud Saves' }).waitFor()
    await delay(1500)
    listed.push(await page.evaluate(pageOpenMeasure))
    called.push(await bareCallMeasure(serviceUrl))
  }
  await stop()
  const [own, bare] = [median(listed), median(called)]
  console.log(
    `${STATES} save states, from the click to the first rows: ${own.toFixed(0)} ms, ${(own / bare).toFixed(2)} × the bare call (${bare.toFixed(0)} ms)`,
  )
}
