// Reads Wii U archives (WUA) with an external program, whose path is a setting.
import { execFile } from 'node:child_process'
import { promisify } from 'node:util'
import pLimit from 'p-limit'
import { logger } from '../../protocol/logger'

export interface WuaTitle {
  titleId: string
  /** The title's folder in the archive. */
  folderName: string
}

const TOOL_RUN_OPTIONS = { timeout: 30_000, maxBuffer: 1024 * 1024, killSignal: 'SIGKILL', windowsHide: true } as const
// Limit against broken archives: a game with its update and its extras has three titles.
const TITLES_MAX = 100

const toolRun = promisify(execFile)
const toolRunsLimit = pLimit(4)

export class RomReaderWua {
  constructor(
    private readonly wuaPath: string,
    private readonly wuaToolPath: string,
  ) {}

  async listTitles(): Promise<WuaTitle[]> {
    const output = await this.outputGet(['list', this.wuaPath], 'Failed to list titles', 'Process error')
    try {
      const titles: unknown = JSON.parse(output)
      if (!Array.isArray(titles) || titles.length > TITLES_MAX || !titles.every(isTitle))
        throw new Error('It is no list of titles')
      return titles
    } catch (error) {
      return fail(`Failed to parse list output: ${(error as Error).message}. stdout was: ${output.slice(0, 1000)}`)
    }
  }

  /** The text of one file in the archive. */
  extractFile(filePath: string): Promise<string> {
    return this.outputGet(['extract', this.wuaPath, filePath], 'Failed to extract file', 'Extract error')
  }

  extractMetaXml(titleFolder: string): Promise<string> {
    return this.extractFile(`${titleFolder}/meta/meta.xml`)
  }

  private async outputGet(toolArguments: string[], failureText: string, errorText: string): Promise<string> {
    try {
      return (await toolRunsLimit(() => toolRun(this.wuaToolPath, toolArguments, TOOL_RUN_OPTIONS))).stdout
    } catch (error) {
      const { code, killed, message, stderr } = error as Error & { code: unknown; killed?: boolean; stderr?: string }
      // A text as `code`, such as ENOENT, means that the tool could not run to its end. A number is its exit code.
      if (typeof code === 'string') return fail(`${errorText}: ${message}`)
      const reason = killed ? `no answer in ${TOOL_RUN_OPTIONS.timeout / 1000} s` : stderr?.slice(0, 1000)
      return fail(`${failureText} (exit code ${code}): ${reason}`)
    }
  }
}

function isTitle(value: unknown): value is WuaTitle {
  const { titleId, folderName } = (value ?? {}) as Partial<WuaTitle>
  return typeof titleId === 'string' && typeof folderName === 'string'
}

function fail(message: string): never {
  logger.error(`[WUA Reader] ${message}`)
  throw new Error(message)
}
