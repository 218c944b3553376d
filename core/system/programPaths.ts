import { homedir } from 'node:os'
import { dirname, join } from 'node:path'

/** Where the program's own files lie, found from its bundled main file `build/program/core.js`. */
export interface ProgramPaths {
  /** What starts the program, with the runtime before it. */
  main: string
  /** The program's own folder. */
  program: string
  /** The built pages of the UI. */
  ui: string
  /** The script that publishes `ipc` into a page. */
  bridge: string
  /** The local service of a development build. */
  service: string
  /** One script for each worker job. */
  workers: string
  resources: string
}

export function programPathsFrom(mainFile: string): ProgramPaths {
  const build = dirname(dirname(mainFile))
  const program = dirname(build)
  return {
    main: mainFile,
    program,
    ui: join(build, 'ui'),
    bridge: join(build, 'bridge', 'bridge.js'),
    service: join(build, 'program', 'service.js'),
    workers: join(build, 'program', 'workers'),
    resources: join(program, 'resources'),
  }
}

/** The system's place for the data of programs. */
export function appDataFolderGet(
  platform: NodeJS.Platform = process.platform,
  environment: NodeJS.ProcessEnv = process.env,
): string {
  if (platform === 'win32') return environment.APPDATA || join(homedir(), 'AppData', 'Roaming')
  if (platform === 'darwin') return join(homedir(), 'Library', 'Application Support')
  return environment.XDG_CONFIG_HOME || join(homedir(), '.config')
}
