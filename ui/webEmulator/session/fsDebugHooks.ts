// Functions for the page's developer console that read the running core's files and send it commands.
import type { Corvane } from '../runtime/Corvane'
import { RuntimeFileSystem } from '../runtime/RuntimeFileSystem'

const ROOT = '/home/web_user/retroarch'
const SAVE_FILES = /\.(brm|srm|sav|rtc|eep|fla|flash|mem|kvs0|replay\d*)$/i

type Hook = (...values: never[]) => unknown
type Logger = Pick<Console, 'info' | 'warn'>

export function emulatorFsFind(corvane: Corvane, root = ROOT, pattern = SAVE_FILES, maxDepth = 8) {
  const depth = Math.max(maxDepth, 0)
  const found = corvane.getEmulator().fs.walkFiles(root, pattern, depth)
  return found.map(({ path, size }) => ({ path, size: size ?? null }))
}

const listText = (files: { path: string; size: number | null }[]) =>
  files.map(({ path, size }) => `${path} [${size ?? '?'}]`)

const messageOf = (error: unknown) => (error instanceof Error ? error.message : String(error))

function hooksCreate(corvane: Corvane, logger: Logger): Record<string, Hook> {
  const { fs } = corvane.getEmulator()
  const resultLog = <Answer>(name: string, answer: Answer): Answer => {
    logger.info(`[RA][fs] ${name}`, answer)
    return answer
  }
  return {
    __raFsList(folder = `${RuntimeFileSystem.userdataDirectory}/saves`) {
      try {
        const names = fs.readdir(folder).filter((name) => name !== '.' && name !== '..')
        const entries = names.map((name) => ({ name, size: fs.stat(`${folder}/${name}`)?.size ?? null }))
        const files = listText(entries.map(({ name, size }) => ({ path: `${folder}/${name}`, size })))
        return resultLog('__raFsList', { dir: folder, snapshot: [{ dir: folder, entries }], files })
      } catch (error) {
        const snapshot = [{ dir: folder, entries: null, error: messageOf(error) }]
        return resultLog('__raFsList', { dir: folder, snapshot, files: [] })
      }
    },
    __raFsRead(filePath: string) {
      const stat = fs.stat(filePath)
      return resultLog('__raFsRead', { filePath, exists: Boolean(stat), bytes: stat?.size ?? 0 })
    },
    __raFsReadText(filePath: string, maxChars = 4000) {
      try {
        const text = fs.readText(filePath)
        const truncated = text.length > maxChars
        resultLog('__raFsReadText', { filePath, exists: true, chars: text.length, truncated })
        return { filePath, exists: true, text: text.slice(0, maxChars), truncated }
      } catch (error) {
        logger.warn('[RA][fs] __raFsReadText failed', filePath, error)
        return { filePath, exists: false, error: messageOf(error) }
      }
    },
    __raFsWalk(root = ROOT, pattern = SAVE_FILES.source, maxDepth = 8) {
      const found = emulatorFsFind(corvane, root, new RegExp(pattern, 'i'), maxDepth)
      resultLog('__raFsWalk', { root, pattern, maxDepth, matches: listText(found).join(' | ') || 'none' })
      return found
    },
    __raModuleCommands(prefix = '_cmd_') {
      const names = Object.keys(corvane.getEmscriptenModule())
        .filter((name) => name.startsWith(prefix))
        .sort()
      resultLog('__raModuleCommands', { prefix, count: names.length, names })
      return names
    },
    __raModuleCall(name: string, ...values: unknown[]) {
      const command = (corvane.getEmscriptenModule() as unknown as Record<string, unknown>)[name]
      if (typeof command !== 'function') {
        logger.warn('[RA][fs] __raModuleCall failed', name)
        return { name, ok: false, error: 'not a function' }
      }
      try {
        command(...values)
        logger.info('[RA][fs] __raModuleCall ok', name)
        return { name, ok: true }
      } catch (error) {
        logger.warn('[RA][fs] __raModuleCall threw', name, error)
        return { name, ok: false, error: messageOf(error) }
      }
    },
  }
}

/** Returns a function that removes them. */
export function raFsDebugHooksInstall(corvane: Corvane, logger: Logger = console): () => void {
  const hooks = hooksCreate(corvane, logger)
  Object.assign(globalThis, hooks)
  return () => {
    for (const name of Object.keys(hooks)) Reflect.deleteProperty(globalThis, name)
  }
}
