// What an install is measured against: the same package downloaded by a plain request, and unpacked by 7-Zip.
import { execFileSync } from 'node:child_process'
import { createWriteStream, mkdirSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import { Readable } from 'node:stream'
import { pipeline } from 'node:stream/promises'
import { parentPort, workerData } from 'node:worker_threads'
import { path7za } from '7zip-bin'

const { emulator, pathBase } = workerData
const archive = join(pathBase, 'package')
mkdirSync(pathBase, { recursive: true })
const { body } = await fetch(emulator.packageFileUrl)
await pipeline(Readable.fromWeb(body), createWriteStream(archive))
execFileSync(path7za, ['x', archive, `-o${pathBase}`, '-y'])
rmSync(archive)
parentPort.postMessage({ success: true })
