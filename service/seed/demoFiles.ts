import { createHash } from 'node:crypto'
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { dirname } from 'node:path'
import type { SystemCodeType } from '../../common/enumerations'
import type { Id, UserFile } from '../../common/records'
import { zipCreate } from '../archives/zipCreate'
import { gameBoyGame } from '../gameFiles/gameBoyGame'
import { gbaGame } from '../gameFiles/gbaGame'
import { nesGame } from '../gameFiles/nesGame'
import { snesGame } from '../gameFiles/snesGame'
import { trackedGames } from '../gameFiles/trackedGames'
import type { StoredRecords } from '../store/recordKinds'
import type { Store } from '../store/Store'

// The demo library stands on real files: what is missing on the disk leaves the library at the next scan. They are small
// and made here; none holds a part of the game that its name stands for.

const note = (title: string) => Buffer.from(`Vantor demo file: ${title}\n`)
const script = (title: string) => Buffer.from(`#!/bin/sh\necho "${title.replace(/["$`\\]/g, '')}"\nsleep 5\n`)
const batch = (title: string) => Buffer.from(`@echo ${title.replace(/[&|<>^%]/g, '')}\r\n@timeout /t 5\r\n`)

const contents: Record<string, ((title: string, seed: number) => Buffer) | undefined> = {
  nes: nesGame,
  gb: gameBoyGame,
  gbc: (title, seed) => gameBoyGame(title, seed, true),
  gba: gbaGame,
  sfc: snesGame,
  zip: (title) => zipCreate({ 'readme.txt': note(title) }),
  sh: script,
  AppImage: script,
  bat: batch,
}

/** What a scan finds out about a file that is named after its game. */
export const titleMatch = (gameId: Id) =>
  ({
    gameId,
    matchMode: 'COMPLETE',
    matchPercent: 100,
    matchSource: 'AUTO_TITLE_EXACT',
    sortScore: 98,
  }) satisfies Partial<UserFile>

/** A title as the name of a file, without the signs that file systems refuse. */
export const fileNameCreate = (title: string) => title.replace(/: /g, ' - ').replace(/[\\/:*?"<>|]/g, '_')

export function demoFileWrite(path: string, title: string, seed = title.length) {
  const ending = path.split('.').at(-1) ?? ''
  const tracked = trackedGames.find((game) => game.title === title && game.ending === ending)
  const content = tracked?.fileCreate() ?? contents[ending]?.(title, seed) ?? note(title)
  mkdirSync(dirname(path), { recursive: true })
  writeFileSync(path, content, { mode: ending === 'sh' || ending === 'AppImage' ? 0o755 : 0o644 })
}

const NES_HEADER_BYTES = 16

/** The fingerprint by which players' programs know a game. */
export const gameHashOf = (systemCode: SystemCodeType, bytes: Buffer) =>
  createHash('md5')
    .update(systemCode === 'NES' ? bytes.subarray(NES_HEADER_BYTES) : bytes)
    .digest('hex')

/** Another demo file of the console tells where those of this player lie, and on which computer. */
export const demoFileFind = (store: Store, accountId: string, systemCode: SystemCodeType, dataFolder: string) =>
  store.find('userFile', { accountId, systemCode }).find(({ path }) => path.startsWith(dataFolder))

/** None for the player's own files, which can be large and many, and for those that are gone. */
export const demoFileRead = ({ path }: StoredRecords['userFile'], dataFolder: string): Buffer | undefined =>
  path.startsWith(dataFolder) && existsSync(path) ? readFileSync(path) : undefined

export function demoFileHash(file: StoredRecords['userFile'], dataFolder: string): string | undefined {
  const bytes = demoFileRead(file, dataFolder)
  return bytes && gameHashOf(file.systemCode, bytes)
}
