// Writes what the in-app emulator's memory tools export.
import { copyFile, mkdir, stat, writeFile } from 'node:fs/promises'
import { basename, join } from 'node:path'
import type { ServiceOf } from '../../common/channel/ChannelCalls'
import type { RamDebugCalls, TraceContent } from '../../common/channel/ramDebug'
import { pathRemove } from '../files/heldPaths'
import { loggerGet } from '../system/LoggerApi'

const FILE_NAME_DEFAULT = 'ram-trace.json'
const FILE_NAME_LENGTH_MAX = 120

export function sanitizeTraceFilename(name: string): string {
  const safe = basename(name)
    .replace(/[^A-Za-z0-9._~-]/g, '_')
    .slice(0, FILE_NAME_LENGTH_MAX)
  return safe || FILE_NAME_DEFAULT
}

export class RamDebugApi implements ServiceOf<RamDebugCalls> {
  async writeTraceToProjectTmp({ filename, content }: { filename: string; content: TraceContent }) {
    const folder = join(process.cwd(), 'tmp')
    const path = join(folder, sanitizeTraceFilename(filename))
    await mkdir(folder, { recursive: true })
    if (typeof content === 'string') await writeFile(path, content, 'utf8')
    else {
      // Not renamed: the two folders may lie on different disks.
      await copyFile(content.path, path)
      await pathRemove(content.path, { force: true })
    }
    const length = typeof content === 'string' ? content.length : (await stat(path)).size
    loggerGet().info(`[RamDebug] wrote trace ${path} (${length} chars)`)
    return { path }
  }
}
