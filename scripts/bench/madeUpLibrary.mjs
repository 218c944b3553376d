import { mkdirSync, mkdtempSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

const FOLDERS = 200

/** The same numbers in every run. */
function randomCreate() {
  let state = 1
  return (below) => {
    state = (Math.imul(state, 1_103_515_245) + 12_345) >>> 0
    return (state >>> 8) % below
  }
}

/** A catalogue of titles of one to five made-up words, and the titles of files of its games, a fifth of them misspelt. */
export function titlesCreate({ files, entries }) {
  const random = randomCreate()
  const letter = (letters) => letters[random(letters.length)]
  const syllable = () => letter('bcdfghklmnprstvz') + letter('aeiou') + letter(['', '', 'n', 'r', 's'])
  const listOf = (length, make) => Array.from({ length }, make)
  const words = listOf(2_000, () => listOf(2 + random(2), syllable).join(''))
  const catalogTitles = listOf(entries, () => listOf(1 + random(5), () => letter(words)).join(' '))
  const fileTitles = listOf(files, (_, number) => {
    const title = letter(catalogTitles)
    const at = 1 + random(title.length - 1)
    const misspelt = title.slice(0, at) + letter(['', 'x', 'qu']) + title.slice(at + 1)
    return `${number % 5 ? title : misspelt} (USA) (v${number})`
  })
  return { catalogTitles, fileTitles }
}

/** Writes small games of 8 to 32 KiB, no two alike, and answers their folder. */
export function gamesWrite(fileTitles) {
  const library = mkdtempSync(join(tmpdir(), 'library-'))
  const content = Buffer.alloc(32 * 1024, 'a game of the bench ')
  for (let number = 0; number < FOLDERS; number++) mkdirSync(join(library, String(number)))
  for (const [number, title] of fileTitles.entries()) {
    content.writeUInt32LE(number)
    const length = 8192 + ((number * 977) % (content.length - 8192))
    writeFileSync(join(library, String(number % FOLDERS), `${title}.nes`), content.subarray(0, length))
  }
  return library
}
