import { createHash } from 'node:crypto'
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { dirname } from 'node:path'
import { zipMake } from '../archives/zipMake'
import type { StoredRecords } from '../store/recordKinds'

// The demo library stands on real files: what is missing on the disk leaves the library at the next scan. They are tiny
// and made here; none holds a part of the game that its name stands for.

const NES_PROGRAM = [
  // Switch the picture off and wait until the console is warm.
  [0x78, 0xd8, 0xa2, 0xff, 0x9a, 0xe8, 0x8e, 0x00, 0x20, 0x8e, 0x01, 0x20],
  [0x2c, 0x02, 0x20, 0x10, 0xfb, 0x2c, 0x02, 0x20, 0x10, 0xfb],
  // Write the background colour, switch the picture on again, and stay.
  [0xa9, 0x3f, 0x8d, 0x06, 0x20, 0xa9, 0x00, 0x8d, 0x06, 0x20, 0xa9, 0x21, 0x8d, 0x07, 0x20],
  [0xa9, 0x08, 0x8d, 0x01, 0x20],
]

/** A cartridge that fills the screen with one colour. Its title makes it differ from all others. */
function nesCartridge(title: string, seed: number): Buffer {
  const header = Buffer.from([0x4e, 0x45, 0x53, 0x1a, 1, 1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0])
  const program = Buffer.alloc(16384)
  const code = Buffer.from(NES_PROGRAM.flat())
  code[code.indexOf(0x21)] = 0x01 + (seed % 12) + 0x10 * (seed % 3)
  code.copy(program)
  const end = 0xc000 + code.length
  program.set([0x4c, end & 0xff, end >> 8], code.length)
  // Where the console starts, and where interrupts lead.
  for (const vector of [0x3ffa, 0x3ffc, 0x3ffe]) program.writeUInt16LE(0xc000, vector)
  const pictures = Buffer.alloc(8192)
  pictures.write(title, 16)
  return Buffer.concat([header, program, pictures])
}

const note = (title: string) => Buffer.from(`Vantor demo file: ${title}\n`)
const script = (title: string) => Buffer.from(`#!/bin/sh\necho "${title.replace(/["$`\\]/g, '')}"\nsleep 5\n`)
const batch = (title: string) => Buffer.from(`@echo ${title.replace(/[&|<>^%]/g, '')}\r\n@timeout /t 5\r\n`)

export function demoFileWrite(path: string, title: string, seed = title.length) {
  const ending = path.split('.').at(-1)
  const content =
    ending === 'nes'
      ? nesCartridge(title, seed)
      : ending === 'zip'
        ? zipMake({ 'readme.txt': note(title) })
        : ending === 'sh' || ending === 'AppImage'
          ? script(title)
          : ending === 'bat'
            ? batch(title)
            : note(title)
  mkdirSync(dirname(path), { recursive: true })
  writeFileSync(path, content, { mode: ending === 'sh' || ending === 'AppImage' ? 0o755 : 0o644 })
}

const NES_HEADER_BYTES = 16

/**
 * The fingerprint by which players' programs know a file of the demo library. None for the player's own files, which
 * can be large and many, and for those that are gone.
 */
export function demoFileHash({ path, systemCode }: StoredRecords['userFile'], dataFolder: string): string | undefined {
  if (!path.startsWith(dataFolder) || !existsSync(path)) return undefined
  const bytes = readFileSync(path)
  return createHash('md5')
    .update(systemCode === 'NES' ? bytes.subarray(NES_HEADER_BYTES) : bytes)
    .digest('hex')
}
