/*
 * Reads configuration files and saves texts or changed records into them. A save reads the present
 * file again, lets `configFileEdit` put the changes into its text, and encodes the result as the
 * file was, if possible. `fileOverwrite` then puts it in place. Errors while reading or saving are
 * logged and told through the result, not thrown.
 */
import { isUtf8 } from 'node:buffer'
import {
  accessSync,
  chmodSync,
  constants,
  copyFileSync,
  existsSync,
  readFileSync,
  realpathSync,
  statSync,
} from 'node:fs'
import { basename } from 'node:path'
import type {
  ConfigFileInfo,
  ConfigRecord,
  ConfigSaveOptions,
  ConfigSaveResult,
} from '../../../common/channel/fileSystem'
import { isRecord } from '../../../common/isRecord'
import { loggerGet } from '../../system/LoggerApi'
import { fileReplace } from '../fileReplace'
import { configFileEdit, configFileParse, configFileTypeDetect } from './configFileText'

/**
 * Covers the setuid, setgid and sticky bits, too, and leaves out the file type that `mode` also
 * holds.
 */
const PERMISSIONS = 0o7777

export async function configFileRead(path: string): Promise<ConfigFileInfo> {
  const type = configFileTypeDetect(path)
  const info = {
    path,
    name: basename(path),
    type,
    content: '',
    parsed: null,
    exists: existsSync(path),
    lastModified: null,
  }
  if (!info.exists) return info
  try {
    const { content } = textRead(path)
    const lastModified = statSync(path).mtime.toISOString()
    return { ...info, content, parsed: configFileParse(content, type), lastModified }
  } catch (error) {
    loggerGet().error(`Error reading config file ${path}: ${(error as Error).message}`)
    // `exists` stays true here, which tells an unreadable file from a missing one.
    return info
  }
}

/** Writes a text as it is. Of a record, only the changed values are written into the file. */
export async function configFileSave(
  path: string,
  content: string | ConfigRecord,
  { type = configFileTypeDetect(path), createBackup = false }: ConfigSaveOptions = {},
): Promise<ConfigSaveResult> {
  try {
    // Checked before the disk is touched, so a refused record leaves no backup behind.
    if (typeof content !== 'string' && (type === 'txt' || !isRecord(content)))
      throw new Error(`${basename(path)} takes only a text`)
    if (!existsSync(path)) {
      fileReplace(path, typeof content === 'string' ? content : configFileEdit('', content, type, path))
      return { success: true, path }
    }
    if (createBackup) copyFileSync(path, `${path}.backup.${Date.now()}`)
    const before = textRead(path)
    const text = typeof content === 'string' ? content : configFileEdit(before.content, content, type, path)
    // Latin-1 ends at U+00FF. If a change brings in a letter such as `ł`, the whole file is
    // written as UTF-8.
    fileOverwrite(path, Buffer.from(text, isLatin1(text) ? before.encoding : 'utf8'))
    return { success: true, path }
  } catch (error) {
    const { message } = error as Error
    loggerGet().error(`Error saving config file ${path}: ${message}`)
    return { success: false, error: message, path }
  }
}

// Some emulators write text in a Windows code page. Read and written as Latin-1, every byte stays what it was.
function textRead(path: string): { content: string; encoding: 'utf8' | 'latin1' } {
  const bytes = readFileSync(path)
  const encoding = isUtf8(bytes) ? 'utf8' : 'latin1'
  return { content: bytes.toString(encoding), encoding }
}

const isLatin1 = (text: string) => !/[^\0-\xff]/.test(text)

/** Replaces the file's content. Links and permissions stay. */
function fileOverwrite(path: string, content: Buffer) {
  // Resolved first, so that the file behind a link is replaced and not the link.
  const target = realpathSync(path)
  // `fileReplace` would also replace a file that is write-protected.
  accessSync(target, constants.W_OK)
  const mode = statSync(target).mode & PERMISSIONS
  fileReplace(target, content, mode)
  // The umask can reduce the mode of a newly created file, for example 0o666 to 0o644, so it is
  // compared and set again if needed.
  if ((statSync(target).mode & PERMISSIONS) !== mode) chmodSync(target, mode)
}
