/*
 * Takes a macOS login item from absent to set and back in a temporary home folder, reading the
 * written file in between.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { folderTemporary } from '../../tests/support/temporaryFiles'
import { macLoginItem } from './loginItem'

test('on macOS a launch agent starts the program at sign-in', async () => {
  const home = folderTemporary()
  const loginItem = macLoginItem('vantor', home)
  expect(await loginItem.isSet()).toBe(false)
  await loginItem.set(['/usr/bin/node', '/Games & more/core.js', '--hidden'])
  expect(await loginItem.isSet()).toBe(true)
  const text = readFileSync(join(home, 'Library', 'LaunchAgents', 'vantor.plist'), 'utf8')
  // A bare `&` would make the XML invalid. Each part of the command needs its own string, in
  // order.
  expect(text).toContain('<string>/Games &amp; more/core.js</string>\n    <string>--hidden</string>')
  await loginItem.set(null)
  expect(await loginItem.isSet()).toBe(false)
})
