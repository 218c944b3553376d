// The local service in a process of its own, with made-up games besides its own.
import { once } from 'node:events'
import { mkdtempSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import Database from 'libsql'
import { root } from '../prepare.mjs'
import { childStart } from './cleanUp.mjs'
import { userDataFolderCreate } from './pageOpen.mjs'

export const benchGameId = (number) => `bench-${number}`

/** Answers the service's address, and its database. */
export async function serviceStart(titles, systemCode = 'NES') {
  const folder = mkdtempSync(join(tmpdir(), 'service-'))
  const service = childStart(
    process.execPath,
    [join(root, 'build/program/service.js'), '--port=0', `--data-dir=${folder}`],
    { stdio: ['ignore', 'pipe', 'inherit'] },
  )
  const [line] = await once(service.stdout, 'data')
  const database = new Database(join(folder, 'service.db'))
  const { data } = database.prepare("SELECT data FROM game WHERE systemCode = 'NES' LIMIT 1").get()
  const insert = database.prepare('INSERT INTO game (id, data) VALUES (?, ?)')
  database.transaction(() => {
    for (const [number, title] of titles.entries()) {
      const id = benchGameId(number)
      const names = { title, titleSort: title, titleCompare: title.replaceAll(' ', ''), searchText: title, aliases: [] }
      insert.run(id, JSON.stringify({ ...JSON.parse(data), ...names, id, systemCode, hasCover: true }))
    }
  })()
  return { serviceUrl: /http:\S+\/vantor/.exec(line)[0], database }
}

/** A folder for the program's data in which a player is signed in. */
export function signedInFolderCreate(token, stored = {}) {
  const userDataFolder = userDataFolderCreate()
  writeFileSync(join(userDataFolder, 'config.json'), JSON.stringify({ TOKEN: token, ...stored }))
  return userDataFolder
}
