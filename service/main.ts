// The local service: the program's online service for everybody who develops it, or tries it without an account.
// Flags: --port=<number>, --data-dir=<folder>, --idle-exit=<seconds> ends it when nobody has called for that long.
import { existsSync, statSync } from 'node:fs'
import { homedir } from 'node:os'
import { join, resolve } from 'node:path'
import { fileURLToPath } from 'node:url'
import { localServicePort } from '../common/http/localServicePort'
import { databasePathGet, serviceStart } from './serviceStart'

function userDataFolder(): string {
  if (process.platform === 'win32') return process.env.APPDATA ?? join(homedir(), 'AppData', 'Roaming')
  if (process.platform === 'darwin') return join(homedir(), 'Library', 'Application Support')
  return process.env.XDG_DATA_HOME || join(homedir(), '.local', 'share')
}

const flag = (name: string) => {
  const start = `--${name}=`
  return process.argv.find((value) => value.startsWith(start))?.slice(start.length)
}

const IDLE_LOOK_MS = 10_000
const port = Number(flag('port') ?? localServicePort(process.getuid?.()))
const dataFolder = resolve(flag('data-dir') ?? join(userDataFolder(), 'vantor-service'))
const idleExitSeconds = Number(flag('idle-exit') ?? 0)

const ownBuild = String(statSync(fileURLToPath(import.meta.url)).mtimeMs)

/** One that a program has started outlives it for a while, and the next program may find it changed or its data deleted. */
function outdatedEnd(build = ownBuild): boolean {
  const isOutdated = idleExitSeconds > 0 && (build !== ownBuild || !existsSync(databasePathGet(dataFolder)))
  if (isOutdated) setImmediate(() => process.exit(0))
  return isOutdated
}

try {
  const service = await serviceStart({ port, dataFolder, outdatedEnd })
  console.log(`[Service] Listening at ${service.url}, data in ${dataFolder}`)
  const end = () => void service.stop().then(() => process.exit(0))
  process.on('SIGINT', end)
  process.on('SIGTERM', end)
  if (idleExitSeconds > 0)
    setInterval(() => {
      if (service.idleMs() > idleExitSeconds * 1000) end()
    }, IDLE_LOOK_MS)
} catch (error) {
  const isTaken = (error as NodeJS.ErrnoException).code === 'EADDRINUSE'
  console.error(isTaken ? `[Service] Port ${port} is taken: a service runs already.` : error)
  process.exit(1)
}
