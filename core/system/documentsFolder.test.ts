import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test, vi } from 'vitest'
import { fileWrite, folderTemporary } from '../../tests/support/temporaryFiles'
import { documentsFolderGet, documentsFolderRead } from './documentsFolder'
import { initLogger } from './LoggerApi'

test.runIf(process.platform === 'linux')(
  'Windows is asked once by all who wait for Documents, and again after a failure',
  async () => {
    const folder = folderTemporary()
    initLogger(folder)
    const asked = join(folder, 'asked')
    // The first answer is a failure.
    const script = `#!/bin/sh\necho x >> '${asked}'\n[ "$(wc -l < '${asked}')" -gt 1 ] && echo '/cloud/Dokumente'\n`
    fileWrite(join(folder, 'powershell.exe'), script, 0o755)
    vi.stubEnv('PATH', `${folder}:${process.env.PATH}`)
    vi.stubEnv('HOME', '/home/ada')
    vi.spyOn(process, 'platform', 'get').mockReturnValue('win32')
    await Promise.all([documentsFolderRead(), documentsFolderRead()])
    expect(documentsFolderGet()).toBe('/home/ada/Documents')
    await Promise.all([documentsFolderRead(), documentsFolderRead()])
    await documentsFolderRead()
    expect([documentsFolderGet(), readFileSync(asked, 'utf8')]).toEqual(['/cloud/Dokumente', 'x\nx\n'])
    vi.restoreAllMocks()
    vi.unstubAllEnvs()
  },
)
