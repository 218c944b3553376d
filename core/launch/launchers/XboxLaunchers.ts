import { existsSync, readFileSync } from 'node:fs'
import { readdir } from 'node:fs/promises'
import { basename, join, resolve } from 'node:path'
import type { LauncherDescriptor, UserFile } from '../../../common/records'
import { fileReplace } from '../../files/fileReplace'
import { loggerGet } from '../../system/LoggerApi'
import type { EmulatorPlace } from './EmulatorBase'
import { emulatorFacts } from './emulatorFacts'
import { FactsLauncher } from './FactsLauncher'
import type { LaunchCommand, LauncherServices } from './LauncherBase'

const DISK_KEY = 'hdd_path'
/** What the machine needs, by the setting that names it; the likeliest file names first. */
const MACHINE_FILES = [
  {
    key: 'bootrom_path',
    missing: 'xemu_bootrom_not_found',
    names: ['mcpx_1.0.bin', 'bootrom.bin', 'mcpx.bin', 'mcpx/mcpx_1.0.bin', 'bios/mcpx_1.0.bin'],
  },
  {
    key: 'flashrom_path',
    missing: 'xemu_flashrom_not_found',
    names: [
      'Complex_4627.bin',
      'Complex_4627v1.03.bin',
      'flash.bin',
      'flashrom.bin',
      'bios/Complex_4627.bin',
      'bios/Complex_4627v1.03.bin',
    ],
  },
  {
    key: DISK_KEY,
    missing: 'xemu_hdd_not_found',
    names: ['xbox_hdd.qcow2', 'xemu_hdd.qcow2', 'hdd/xbox_hdd.qcow2', 'hdd/xemu_hdd.qcow2'],
  },
]
const XEMU_TOML_DEFAULT = '[general]\nshow_welcome = false\n\n[sys.files]\n'

export class XemuLauncher extends FactsLauncher {
  constructor(services: LauncherServices) {
    super(services, emulatorFacts.xemu)
  }

  override startCommandGet(userEmulator: LauncherDescriptor): LaunchCommand {
    const root = this.dataRootResolve(userEmulator)
    const flags = root ? ['-config_path', join(root, 'xemu.toml')] : []
    return { ...super.startCommandGet(userEmulator), clFlags: flags }
  }

  override execArgsGet(userFile: UserFile, userEmulator: LauncherDescriptor): LaunchCommand {
    return { ...this.startCommandGet(userEmulator), clArgs: ['-dvd_path', userFile.path] }
  }

  override async afterBiosConfirmed(userEmulator: EmulatorPlace, biosFolder: string) {
    const folder = biosFolder?.trim()
    if (!folder || !existsSync(folder)) return { ok: false, error: 'bios_folder_not_found' }
    const root = this.dataRootResolve(userEmulator)
    if (!root) return { ok: false, error: 'xemu_config_path_unresolved' }
    try {
      const path = join(root, 'xemu.toml')
      let text = (existsSync(path) && readFileSync(path, 'utf8').trim()) || XEMU_TOML_DEFAULT
      // The player's progress lies on the disk that he uses, which may just not be connected.
      const disk = tomlTextGet(text, 'sys.files', DISK_KEY)
      const isUsed = disk && (this.isDataAtHome(userEmulator) || existsSync(resolve(root, disk)))
      const wanted = isUsed ? MACHINE_FILES.filter(({ key }) => key !== DISK_KEY) : MACHINE_FILES
      const found = wanted.map(async (file) => ({ ...file, path: await machineFileFind(folder, file.names) }))
      const files = await Promise.all(found)
      const missing = files.find(({ path }) => !path)
      if (missing) return { ok: false, error: missing.missing }
      for (const file of files) text = tomlKeyUpsert(text, 'sys.files', file.key, tomlText(resolve(file.path!)))
      fileReplace(path, text)
      loggerGet().info(`Xemu BIOS paths updated: config=${path} ${files.map((f) => `${f.key}=${f.path}`).join(' ')}`)
      return { ok: true, targets: [path] }
    } catch (error) {
      return { ok: false, error: `xemu_config_update_failed:${(error as Error).message}` }
    }
  }
}

export class XeniaLauncher extends FactsLauncher {
  constructor(services: LauncherServices) {
    super(services, emulatorFacts.xenia)
  }
}

/** First by the usual names in the folder itself, then anywhere below it, in any letter case. */
async function machineFileFind(folder: string, names: string[]): Promise<string | null> {
  const usual = names.map((name) => join(folder, name)).find((path) => existsSync(path))
  if (usual) return usual
  const wanted = new Set(names.map((name) => basename(name).toLowerCase()))
  const folders = [folder]
  // The loop also visits the folders that are added while it runs.
  for (const current of folders) {
    // A folder that cannot be read is passed over: the file may lie in another one.
    const entries = await readdir(current, { withFileTypes: true }).catch(() => [])
    const found = entries.find((entry) => entry.isFile() && wanted.has(entry.name.toLowerCase()))
    if (found) return join(current, found.name)
    folders.push(...entries.filter((entry) => entry.isDirectory()).map(({ name }) => join(current, name)))
  }
  return null
}

/** A literal text takes every character of a path but a single quote. */
const tomlText = (text: string) => (text.includes("'") ? JSON.stringify(text) : `'${text}'`)

/** The text of a key in a section, or null. */
function tomlTextGet(text: string, section: string, key: string): string | null {
  const lines = text.split('\n').map((line) => line.trim())
  const start = lines.indexOf(`[${section}]`)
  const after = lines.findIndex((line, at) => at > start && line.startsWith('['))
  const block = start < 0 ? [] : lines.slice(start, after < 0 ? undefined : after)
  const line = block.find((line) => line.split('=')[0]!.trim() === key)
  const [, literal, escaped] = /=\s*(?:'([^']*)'|("(?:[^"\\]|\\.)*"))/.exec(line ?? '') ?? []
  return literal ?? (escaped ? String(JSON.parse(escaped)) : null)
}

/** Sets a key in a section and leaves all else as it is. */
export function tomlKeyUpsert(text: string, section: string, key: string, value: string): string {
  const lines = text.replace(/\s+$/, '').split('\n')
  const start = lines.findIndex((line) => line.trim() === `[${section}]`)
  const entry = `${key} = ${value}`
  if (start < 0) return `${[...lines, ...(lines.join('') ? [''] : []), `[${section}]`, entry].join('\n').trimStart()}\n`
  const after = lines.findIndex((line, at) => at > start && /^\s*\[/.test(line))
  const end = after < 0 ? lines.length : after
  const isKey = (line: string) => line.split('=')[0]!.trim() === key && line.includes('=')
  const block = lines.slice(start, end).filter((line) => !isKey(line))
  // New lines stand before the empty ones that part two sections.
  const last = block.findLastIndex((line) => line.trim()) + 1
  block.splice(last, 0, entry)
  return `${[...lines.slice(0, start), ...block, ...lines.slice(end)].join('\n')}\n`
}
