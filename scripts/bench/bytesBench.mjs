/*
 * Times how long 64 MB take from the page to a file of the core, and sets that against writing as
 * many bytes straight to disk. Each round does the direct write first and the hand-over after it,
 * so slow spells of the disk are likely to touch both medians. During a hand-over a small call is
 * repeated beside it, which shows how long the core keeps others waiting.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { open } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { median } from './median.mjs'
import { programOpen } from './pageOpen.mjs'

const ROUNDS = 7
const MEGABYTES = 64

/** In the page: a large state goes to a file of the core, as an auto-save does, while other calls go on. */
async function stateHandOver(megabytes) {
  const { apiBase, apiExpressServer, apiUserFileStates } = globalThis.ipc
  const file = { fileId: 'bench', fileName: 'bench.nes', systemCode: 'NES' }
  // Made before the clock starts, so filling the memory is not counted.
  const body = new Blob([new Uint8Array(megabytes * 1024 * 1024)])
  let isDone = false
  let longestWait = 0
  const otherCalls = async () => {
    while (!isDone) {
      const startedAt = performance.now()
      await apiBase.computerNameGet()
      longestWait = Math.max(longestWait, performance.now() - startedAt)
      await new Promise((resolve) => setTimeout(resolve, 2))
    }
  }
  const others = otherCalls()
  const startedAt = performance.now()
  const answer = await fetch(await apiExpressServer.filesAddressGet(), { method: 'PUT', body })
  await apiUserFileStates.autoSaveToDisk(await answer.text(), null, file, 1)
  const milliseconds = performance.now() - startedAt
  // Ends the loop of other calls. Waiting for it afterwards lets a call still under way count for
  // longestWait, but adds nothing to the time already taken.
  isDone = true
  await others
  await apiUserFileStates.autoSavesCleanup(file)
  return { milliseconds, longestWait }
}

async function directWrite(folder) {
  const bytes = Buffer.alloc(MEGABYTES * 1024 * 1024)
  const startedAt = performance.now()
  const file = await open(join(folder, 'state'), 'w')
  await file.writeFile(bytes)
  // Without this the clock could stop while the bytes are still in the system's cache.
  await file.sync()
  await file.close()
  return performance.now() - startedAt
}

/** Many bytes from the page to the disk, beside writing them there. */
export async function bytesBench() {
  const folder = mkdtempSync(join(tmpdir(), 'bytes-'))
  const { page, stop } = await programOpen()
  const [direct, handed, waits] = [[], [], []]
  for (let round = 0; round < ROUNDS; round++) {
    direct.push(await directWrite(folder))
    const { milliseconds, longestWait } = await page.evaluate(stateHandOver, MEGABYTES)
    handed.push(milliseconds)
    waits.push(longestWait)
  }
  await stop()
  rmSync(folder, { recursive: true })
  const [own, bare] = [median(handed), median(direct)]
  console.log(
    `${MEGABYTES} MB from the page to a file: ${own.toFixed(0)} ms, ${(own / bare).toFixed(2)} × writing them there (${bare.toFixed(0)} ms); another call waits up to ${median(waits).toFixed(0)} ms`,
  )
}
