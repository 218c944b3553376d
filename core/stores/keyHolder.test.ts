import { chmodSync, writeFileSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { afterEach, expect, test, vi } from 'vitest'
import { folderTemporary } from '../../tests/support/temporaryFiles'
import { keyHolderOf } from './keyHolder'

const folder = folderTemporary()
afterEach(() => vi.unstubAllEnvs())

test.skipIf(process.platform === 'win32')('a locked keyring is not taken for one without a key', async () => {
  expect(keyHolderOf(folder, 'linux', folder)).toBeNull()
  const held = join(folder, 'held')
  const program = join(folder, 'secret-tool')
  writeFileSync(
    program,
    `#!/bin/sh
    [ -e ${held}.locked ] && { echo locked >&2; exit 1; }
    case $1 in
      store) cat > ${held} ;;
      lookup) [ -e ${held} ] && [ ! -e ${held}.refused ] && cat ${held} ;;
      search) [ -e ${held} ] && echo '[/1]' ;;
    esac`,
  )
  chmodSync(program, 0o755)
  vi.stubEnv('PATH', folder + delimiter + process.env.PATH)
  const holder = keyHolderOf(folder, 'linux')
  expect(await holder?.read()).toBeNull()
  await holder?.write('a+key/=')
  expect(await holder?.read()).toBe('a+key/=')
  // The player closes the question for the keyring's password.
  writeFileSync(`${held}.refused`, '')
  await expect(holder?.read()).rejects.toThrow('locked')
  writeFileSync(`${held}.locked`, '')
  await expect(holder?.read()).rejects.toThrow('locked')
})
