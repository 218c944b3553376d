// What the scan of a folder is measured against: a plain walk with the same hashing, twelve files at once.
import { readdir, readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { parentPort, workerData } from 'node:worker_threads'
import pLimit from 'p-limit'
import { RCheevos } from 'rcheevos'

const NES = 7

async function* filesIn(folder) {
  for (const entry of await readdir(folder, { withFileTypes: true }))
    if (entry.isDirectory()) yield* filesIn(join(folder, entry.name))
    else yield join(folder, entry.name)
}

const hasher = await RCheevos.initialize()
const paths = []
for await (const path of filesIn(workerData.folders[0].path)) paths.push(path)
const scannedUserFiles = await pLimit(12).map(paths, async (path) => {
  const { buffer } = await readFile(path)
  return { path, fileHash: hasher.computeHash(NES, buffer) }
})
parentPort.postMessage({ scannedUserFiles })
