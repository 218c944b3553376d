import { execFile } from 'node:child_process'
import { existsSync, readFileSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { beforeAll, expect, test } from 'vitest'
import { fileWrite, folderTemporary } from '../../tests/support/temporaryFiles'
import { emulatorPackageCreate } from '../archives/packages'
import { emulatorRows } from '../data/emulators'
import { Store } from '../store/Store'
import { demoAccountId } from './seedAccounts'
import { systemsSeed } from './seedCatalog'
import { emulatorsSeed, macProgramsMend } from './seedEmulators'

const folder = folderTemporary()
const store = new Store(join(folder, 'store.db'))
beforeAll(() => {
  systemsSeed(store)
  emulatorsSeed(store, demoAccountId('dev-player'), folder, 'MAC')
})

test.skipIf(process.platform === 'win32')(
  'on a Mac, the demo emulators are folders with a program in them',
  async () => {
    const place = join(folder, 'emulators', 'pcsx2')
    const program = join(place, 'PCSX2.app', 'Contents', 'MacOS', 'PCSX2')
    await expect(promisify(execFile)(program, ['-batch', '/games/Hill.iso'])).rejects.toThrow(
      'only stands in for PCSX2',
    )
    expect(readFileSync(join(place, 'memcards', 'Mcd001.ps2'))).toEqual(Buffer.alloc(8192))

    rmSync(join(place, 'PCSX2.app'), { recursive: true })
    fileWrite(join(place, 'PCSX2.app'), 'as earlier builds wrote it')
    macProgramsMend(store, folder)
    expect(existsSync(program)).toBe(true)
  },
)

test('no package for Macs is one that only macOS could make', () => {
  const packages = emulatorRows.filter(({ os }) => os === 'MAC')
  expect(packages.length).toBeGreaterThan(5)
  for (const row of packages)
    expect(emulatorPackageCreate(row)?.toString('latin1')).toContain(`${row.exe}/Contents/MacOS/`)
})
