import { chmodSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import dbus, { type Variant } from 'dbus-next'
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { type MessageBus, messageBusStart } from '../../../tests/support/messageBus'
import { folderTemporary } from '../../../tests/support/temporaryFiles'
import type { NativeDialogOptions } from './NativeDialog'
import { portalDialog } from './portalDialog'
import { osascriptDialog, powerShellDialog, zenityDialog } from './programDialogs'

const TITLE = `"; $(touch x) 'of' Ünal`
const OPTIONS: NativeDialogOptions = {
  kind: 'file',
  title: TITLE,
  startPath: '/games/PS 3',
  filters: [{ name: 'Firmware', extensions: ['pup'] }],
  parent: 0x1c00003,
}

describe.runIf(process.platform === 'linux')('the desktop portal', () => {
  let desktop: MessageBus

  beforeEach(async () => {
    desktop = await messageBusStart()
    vi.stubEnv('DBUS_SESSION_BUS_ADDRESS', desktop.address)
  })

  afterEach(() => {
    desktop.stop()
    vi.unstubAllEnvs()
  })

  /** Answers the requests for a dialog one after another, and keeps the options of each. */
  async function portalOpen(codes: number[], uris: string[] = []) {
    const asked: [parent: string, title: string, options: Record<string, Variant>][] = []
    class FileChooser extends dbus.interface.Interface {
      OpenFile(...values: (typeof asked)[number]) {
        asked.push(values)
        const path = `/org/freedesktop/portal/desktop/request/${asked.length}`
        const body = [codes.shift(), { uris: new dbus.Variant('as', uris) }]
        const signal = dbus.Message.newSignal(path, 'org.freedesktop.portal.Request', 'Response', 'ua{sv}', body)
        desktop.bus.send(signal)
        return path
      }
    }
    FileChooser.configureMembers({ methods: { OpenFile: { inSignature: 'ssa{sv}', outSignature: 'o' } } })
    desktop.bus.export('/org/freedesktop/portal/desktop', new FileChooser('org.freedesktop.portal.FileChooser'))
    await desktop.bus.requestName('org.freedesktop.portal.Desktop', 0)
    return asked
  }

  test('is asked over the waiting window, and answers the chosen path', async () => {
    const asked = await portalOpen([0], ['file:///games/PS%203/PS3UPDAT.PUP'])
    expect(await portalDialog(OPTIONS)).toBe('/games/PS 3/PS3UPDAT.PUP')
    const [[parent, title, options]] = asked
    expect([parent, title, options.directory.value]).toEqual(['x11:1c00003', TITLE, false])
    expect(String(options.current_folder.value)).toBe('/games/PS 3\0')
    const patterns = [
      [0, '*.pup'],
      [0, '*.PUP'],
    ]
    expect(options.filters.value).toEqual([['Firmware', patterns]])
  })

  test('may be missing, be left without a choice, or break', async () => {
    await expect(portalDialog(OPTIONS)).rejects.toThrow('org.freedesktop.portal.Desktop')
    await portalOpen([1, 2])
    expect(await portalDialog(OPTIONS)).toBeNull()
    await expect(portalDialog(OPTIONS)).rejects.toThrow('could not show')
  })
})

// Scripts stand in for the programs.
describe.skipIf(process.platform === 'win32')('a dialog program', () => {
  let folder: string

  beforeEach(() => {
    folder = folderTemporary()
    vi.stubEnv('PATH', folder)
  })

  afterEach(() => void vi.unstubAllEnvs())

  function programInstall(name: string, script: string) {
    writeFileSync(join(folder, name), `#!/bin/sh\n${script}\n`)
    chmodSync(join(folder, name), 0o755)
  }

  test.each([
    [
      'zenity',
      zenityDialog,
      '"$2|$3|$4"',
      `--title=${TITLE}|--filename=/games/PS 3/|--file-filter=Firmware | *.pup *.PUP`,
      'exit 1',
      undefined,
    ],
    [
      'osascript',
      osascriptDialog,
      '"$3|$4|$5|$6"',
      `file|${TITLE}|/games/PS 3|pup`,
      'echo "0:190: execution error: Abgebrochen. (-128)" >&2; exit 1',
      'echo "0:190: execution error: No user interaction allowed. (-1713)" >&2; exit 1',
    ],
    [
      'powershell.exe',
      powerShellDialog,
      '"$VANTOR_DIALOG_TITLE|$VANTOR_DIALOG_START|$VANTOR_DIALOG_FILTER"',
      `${TITLE}|/games/PS 3|Firmware|*.pup`,
      'exit 0',
      'echo "Cannot create type. Only core types are supported in this language mode." >&2; exit 1',
    ],
  ])(
    '%s gets every text whole, and tells no choice from a failure',
    async (name, dialog, print, expected, cancel, fail) => {
      await expect(dialog(OPTIONS)).rejects.toThrow('ENOENT')
      programInstall(name, `printf '%s\\n' ${print}`)
      expect(await dialog(OPTIONS)).toBe(expected)
      programInstall(name, cancel)
      expect(await dialog(OPTIONS)).toBeNull()
      programInstall(name, fail ?? 'exit 255')
      await expect(dialog(OPTIONS)).rejects.toThrow('ended with code')
    },
  )
})
