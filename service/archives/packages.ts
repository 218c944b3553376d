import type { EmulatorCoreRow, EmulatorRow } from '../data/emulators'
import { sevenZipMake } from './sevenZipMake'
import { type ArchiveFiles, zipMake } from './zipMake'

// What the program downloads when it installs an emulator or a core. They have the right names and shapes, and nothing
// in them plays a game: this service gives away no program of other people.

/** The smallest module that a browser accepts. */
export const EMPTY_WASM = Buffer.from('\0asm\x01\0\0\0', 'latin1')

function programMake(title: string, fileName: string): Buffer {
  const name = title.replace(/[^\w .-]/g, '')
  if (/\.exe$/i.test(fileName)) return Buffer.from(`MZ This stands in for ${name}.\r\n`)
  return Buffer.from(
    `#!/bin/sh\n# Stands in for ${name}: it opens nothing and ends by itself.\necho "${name}" "$@"\nsleep 2\n`,
  )
}

export function emulatorPackageMake({ title, exe, packageFile }: EmulatorRow): Buffer | undefined {
  if (!packageFile) return undefined
  const program = programMake(title, exe)
  // On macOS a program is a folder.
  const path = exe.endsWith('.app') ? `${exe}/Contents/MacOS/${exe.slice(0, -4)}` : exe
  const files: ArchiveFiles = { [path]: program, 'readme.txt': Buffer.from(`${title}, made for trying out.\n`) }
  if (packageFile.endsWith('.zip')) return zipMake(files)
  if (packageFile.endsWith('.7z')) return sevenZipMake(files)
  return program
}

export function corePackageMake({ core, title, os }: EmulatorCoreRow): Buffer {
  if (os !== 'WEB') return zipMake({ [core]: Buffer.from(`This stands in for ${title}.\n`) })
  const script = `// Stands in for ${title}.\nexport default async () => ({})\n`
  return zipMake({ [core]: EMPTY_WASM, [core.replace(/\.wasm$/, '.js')]: Buffer.from(script) })
}
