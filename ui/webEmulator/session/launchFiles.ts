// Fetches the files of a launch: the ROM, its discs or tracks, and the BIOS files.

import { unzipSync } from 'fflate'
import type { LaunchSessionBiosFile, LaunchSessionWeb } from '../../../common/records'
import { isPageType } from '../../../common/signInPage'
import { type NamedContent, nameTidy } from '../runtime/LaunchFile'
import { type RomPatchProfile, romFilePatch } from '../runtime/romPatching'
import { areBytesEqual } from './areBytesEqual'
import type { RomPatchSearch } from './romPatchSearch'

const fileNameOf = (path: string) => path.split('/').at(-1)!

/** The URL of a file below a route of the local server. File names may contain "#", "%" and "?". */
export const fileAddress = (base: string, route: string, path: string): URL =>
  new URL(
    `${base}${route}/${path
      .replace(/^[\\/]+/, '')
      .split('/')
      .map(encodeURIComponent)
      .join('/')}`,
  )

/** Throws an error with this message when the file cannot be fetched. */
export async function fileFetch(address: string | URL, message: string, signal: AbortSignal) {
  try {
    const response = await fetch(address, { signal })
    if (response.ok && !isPageType(response.headers.get('Content-Type')))
      return new Uint8Array(await response.arrayBuffer())
    throw new Error(`status ${response.status}`)
  } catch (error) {
    if (signal.aborted) throw error
    throw new Error(message, { cause: error })
  }
}

export const GAME_FILE_MISSING = 'User file not found'

export async function romFilesGet(
  web: LaunchSessionWeb,
  base: string,
  signal: AbortSignal,
  patchSearch: RomPatchSearch | null,
): Promise<NamedContent[]> {
  const addressOf = (path: string) => fileAddress(base, web.romStaticPath, path)
  const { multiDisc, romPath } = web
  if (multiDisc && multiDisc.entries.length > 1) {
    const discs = multiDisc.entries.map(({ fileName, romPath }) => ({
      fileName: nameTidy(fileName),
      fileContent: addressOf(romPath),
    }))
    const playlist = discs.map(({ fileName }) => `${fileName}\n`).join('')
    return [{ fileName: nameTidy(multiDisc.m3uFileName), fileContent: new Blob([playlist]) }, ...discs]
  }
  const fileName = web.romLaunchFileName ?? fileNameOf(romPath)
  const { romBytePatches = [], romSignaturePatches = [] } = web.webEmulatorAddons ?? {}
  const isPatchedAnyway = romBytePatches.length > 0 || romSignaturePatches.length > 0
  if (patchSearch || isPatchedAnyway) {
    const rom = await fileFetch(addressOf(romPath), GAME_FILE_MISSING, signal)
    const patches = { bytePatches: romBytePatches, signaturePatches: romSignaturePatches }
    const patchedBy = (profile: RomPatchProfile | null) =>
      romFilePatch(rom, fileName, fileNameOf(romPath), patches, profile)
    // Which game it is can take the service a while to tell. Only a game that its answer can change waits for it.
    const isAnswerNeeded = patchSearch?.candidates.some((each) => !areBytesEqual(patchedBy(each), patchedBy(null)))
    const profile = isAnswerNeeded ? await patchSearch!.found : null
    return [{ fileName, fileContent: profile || isPatchedAnyway ? patchedBy(profile) : rom }]
  }
  if (!/\.gdi$/i.test(fileName)) return [{ fileName, fileContent: addressOf(romPath) }]
  return gdiFilesGet(fileName, romPath, addressOf, signal)
}

/** A GDI file lists the tracks of a disc, which are files in the same folder. */
async function gdiFilesGet(
  fileName: string,
  romPath: string,
  addressOf: (path: string) => URL,
  signal: AbortSignal,
): Promise<NamedContent[]> {
  const text = new TextDecoder().decode(await fileFetch(addressOf(romPath), GAME_FILE_MISSING, signal))
  const tracks = gdiTracksGet(text)
  const folder = romPath.slice(0, romPath.lastIndexOf('/') + 1)
  const descriptor = tracks.reduce((changed, track) => changed.replaceAll(track, nameTidy(track)), text)
  return [
    { fileName, fileContent: new Blob([descriptor]) },
    ...tracks.map((track) => ({ fileName: nameTidy(track), fileContent: addressOf(folder + track) })),
  ]
}

export function gdiTracksGet(text: string): string[] {
  const [, ...lines] = text.split(/\r?\n/).filter((line) => line.trim())
  const names = lines.map((line) => /"([^"]*)"/.exec(line)?.[1] ?? line.trim().split(/\s+/)[4] ?? '')
  return [...new Set(names.map((name) => name.replaceAll('\\', '/').replace(/^\/+/, '')).filter(Boolean))]
}

/** A storage that does not answer must not keep a game from starting that can do without. */
const BIOS_OPTIONAL_LIMIT_MS = 10_000

/** All BIOS files, extracted from their archives. Of two files with the same name the first counts. */
export async function biosFilesGet(files: LaunchSessionBiosFile[], signal: AbortSignal): Promise<NamedContent[]> {
  const found = await Promise.all(files.map((file) => biosFileGet(file, signal)))
  const names = new Set<string>()
  return found.flat().filter(({ fileName }) => {
    const name = fileName.toLowerCase()
    const isNew = !names.has(name)
    names.add(name)
    return isNew
  })
}

async function biosFileGet({ fileName, fileContent, noExtract, required }: LaunchSessionBiosFile, signal: AbortSignal) {
  try {
    const limited = required ? signal : AbortSignal.any([signal, AbortSignal.timeout(BIOS_OPTIONAL_LIMIT_MS)])
    // The URL is signed, so it must not appear in the message.
    const bytes = await fileFetch(fileContent, `The BIOS file ${fileName} could not be downloaded.`, limited)
    const isArchive = !noExtract && (/\.zip$/i.test(fileName) || /\.zip($|[?#])/i.test(fileContent))
    const inside = isArchive && isZip(bytes) ? zipFilesRead(bytes, fileName) : []
    return inside.length > 0 ? inside : [{ fileName, fileContent: bytes }]
  } catch (error) {
    if (required || signal.aborted) throw error
    console.warn(`[WEB][bios] The game starts without ${fileName}:`, error)
    return []
  }
}

// ZIP archives begin with "PK". Some BIOS files are named ".zip" but are none.
const isZip = ([first, second]: Uint8Array) => first === 0x50 && second === 0x4b

/** Empty for an archive that cannot be unpacked: some cores read it as it is. */
function zipFilesRead(archive: Uint8Array<ArrayBuffer>, archiveName: string) {
  try {
    return Object.entries(unzipSync(archive))
      .map(([path, bytes]) => ({ fileName: path.replace(/[\\/]+/g, '/').replace(/^\//, ''), fileContent: bytes }))
      .filter(({ fileName }) => fileName && !fileName.endsWith('/'))
  } catch (error) {
    console.warn(`[WEB][bios] archive extraction skipped for "${archiveName}":`, error)
    return []
  }
}
