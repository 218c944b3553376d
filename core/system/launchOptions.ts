import { join, resolve } from 'node:path'
import { appDataFolderGet } from './programPaths'

export interface LaunchOptions {
  isHidden: boolean
  hasDeveloperTools: boolean
  hasInputDiagnostics: boolean
  /** False keeps a development build from starting the local service. */
  isServiceWanted: boolean
  userDataFolder: string
  /** Lets a test connect to the running program's browser. */
  remoteDebuggingPort: number | null
}

/** Starts the program without showing its window. */
export const HIDDEN_OPTION = '--hidden'

/** Starts the program without the console window that Windows opens for Node.js at sign-in. */
export const NO_CONSOLE_OPTION = '--no-console'

export function launchOptionsRead(values: string[], appName: string): LaunchOptions {
  const textOf = (name: string) => values.find((value) => value.startsWith(`${name}=`))?.slice(name.length + 1)
  const folder = textOf('--user-data-dir')
  const port = Number(textOf('--remote-debugging-port'))
  return {
    isHidden: values.includes(HIDDEN_OPTION),
    hasDeveloperTools: values.includes('--devtools'),
    hasInputDiagnostics: values.includes('--input-diagnostics'),
    isServiceWanted: !values.includes('--no-service'),
    userDataFolder: folder ? resolve(folder) : join(appDataFolderGet(), appName),
    remoteDebuggingPort: Number.isInteger(port) && port > 0 ? port : null,
  }
}
