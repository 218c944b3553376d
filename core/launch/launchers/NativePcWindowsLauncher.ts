// PC games on Windows: programs, shortcuts, and what the player wants to run before or beside them.
import { execFile } from 'node:child_process'
import { existsSync } from 'node:fs'
import { dirname, extname, isAbsolute, join, resolve } from 'node:path'
import { promisify } from 'node:util'
import type { EmulatorCommands, LauncherDescriptor, UserFile } from '../../../common/records'
import { loggerGet } from '../../system/LoggerApi'
import { programSpawn } from '../process/programSpawn'
import { launchOptionUses } from '../programs/programUses'
import { argsNormalize, interpreterLine } from './commandArguments'
import type { LaunchCommand } from './LauncherBase'
import { NativePcLauncher } from './NativePcLauncher'

type PreLaunch = NonNullable<NonNullable<EmulatorCommands['nativePc']>['preLaunch']>

// PowerShell takes everything after `-Command` for a part of the script, where a name such as "a;b.lnk" would run "b.lnk".
// So the shortcut's path comes in the environment.
const SHORTCUT_VARIABLE = 'VANTOR_SHORTCUT'
const SHORTCUT_SCRIPT = [
  '[Console]::OutputEncoding = New-Object Text.UTF8Encoding $false',
  `$link = (New-Object -ComObject WScript.Shell).CreateShortcut($env:${SHORTCUT_VARIABLE})`,
  '$data = @{ targetPath = $link.TargetPath; arguments = $link.Arguments; workingDirectory = $link.WorkingDirectory }',
  '$data | ConvertTo-Json -Compress',
].join('; ')
const SHORTCUT_LIMIT_MS = 20_000

const commandInterpreterGet = () =>
  process.env.ComSpec || join(process.env.SystemRoot || 'C:\\Windows', 'System32', 'cmd.exe')

const isBatchFile = (path: string) => /\.(bat|cmd)$/i.test(path)
const isOff = (value: unknown) => value === false || value === 'false'
const resolvePath = (file: string, path: string) => (isAbsolute(path) ? resolve(path) : resolve(dirname(file), path))

export class NativePcWindowsLauncher extends NativePcLauncher {
  override programUsesGet(userFile: UserFile, userEmulator: LauncherDescriptor) {
    const { nativePc } = userFile.emulatorCommands ?? {}
    return [...super.programUsesGet(userFile, userEmulator), ...launchOptionUses({ nativePc })]
  }

  override async execArgsGet({ path, emulatorCommands }: UserFile): Promise<LaunchCommand> {
    if (!path?.trim()) throw new Error('Missing game path')
    const file = resolve(path.trim())
    const options = emulatorCommands?.nativePc
    const shortcut = /\.lnk$/i.test(file) ? await this.shortcutResolve(file) : null
    const target = shortcut?.targetPath ?? file
    const values = [...(shortcut?.args ?? []), ...argsNormalize(options?.args)]
    const ownFolder = options?.cwd?.trim()
    const cwd = (ownFolder && resolve(ownFolder)) || shortcut?.cwd || dirname(target)
    if (isOff(options?.useWindowsShell) && !isBatchFile(target))
      return { clFlags: [], clArgs: values, execCommand: target, spawnArgs: { windowsHide: false, cwd } }
    // For a missing program, cmd.exe shows an error window, and the game would count as played until it is closed.
    if (!existsSync(target)) throw new Error(`Launcher not found: ${target}`)
    // `start` leaves open the window of a batch file that it starts by itself, and would wait for that.
    // Without a word before the file's name, the second interpreter would drop its quotes. `call` doubles every "^".
    const word = [target, ...values].some((value) => value.includes('^')) ? '@' : 'call'
    const batchRun = isBatchFile(target) ? [commandInterpreterGet(), '/d', '/c', word] : []
    // `start /wait` keeps cmd.exe running as long as the game.
    const line = interpreterLine(['start', '', '/D', cwd, '/wait', ...batchRun, target, ...values])
    return {
      clFlags: ['/d', '/s', '/c'],
      clArgs: [line],
      execCommand: commandInterpreterGet(),
      target,
      spawnArgs: { windowsHide: false, cwd, windowsVerbatimArguments: true },
    }
  }

  override async gamePlayBefore({ emulatorCommands }: UserFile) {
    const { preLaunch, cwd: gameFolder } = emulatorCommands?.nativePc ?? {}
    if (!preLaunch?.command?.trim()) return
    const program = resolve(preLaunch.command.trim())
    const folder = (preLaunch.cwd || gameFolder)?.trim()
    const { command, args, isVerbatim } = this.preLaunchExecInfo(preLaunch)
    const options = {
      windowsHide: false,
      cwd: folder ? resolve(folder) : dirname(program),
      windowsVerbatimArguments: isVerbatim,
    }
    if (preLaunch.waitForExit !== false) return this.externalProgramExec(command, args, options)
    // Windows ends programs that are not detached together with Vantor, while the game goes on. Scripts keep its console.
    const detached = process.platform === 'win32' && command === program
    const child = programSpawn(command, args, { ...options, detached, stdio: 'ignore' })
    child.on('error', ({ message }) => loggerGet().warn(`Pre-launch command failed to start: ${message}`))
    child.unref()
  }

  preLaunchExecInfo(preLaunch: PreLaunch): { command: string; args: string[]; isVerbatim: boolean } {
    const program = resolve(preLaunch.command.trim())
    const values = argsNormalize(preLaunch.args)
    if (extname(program).toLowerCase() === '.ps1') {
      const system = join(process.env.SystemRoot || 'C:\\Windows', 'System32')
      const command = join(system, 'WindowsPowerShell', 'v1.0', 'powershell.exe')
      const args = ['-NoProfile', '-ExecutionPolicy', 'Bypass', '-File', program, ...values]
      return { command, args, isVerbatim: false }
    }
    if (!isBatchFile(program)) return { command: program, args: values, isVerbatim: false }
    const args = ['/d', '/s', '/c', interpreterLine([program, ...values])]
    return { command: commandInterpreterGet(), args, isVerbatim: true }
  }

  private async shortcutResolve(path: string): Promise<{ targetPath: string; args: string[]; cwd: string | null }> {
    const values = ['-NoProfile', '-NonInteractive', '-Command', SHORTCUT_SCRIPT]
    const env = { ...process.env, [SHORTCUT_VARIABLE]: path }
    const options = { windowsHide: true, timeout: SHORTCUT_LIMIT_MS, env }
    const { stdout } = await promisify(execFile)('powershell.exe', values, options)
    const data = JSON.parse(stdout.trim() || '{}') as Record<string, string | undefined>
    const target = data.targetPath?.trim()
    if (!target) throw new Error(`Shortcut has no target: ${path}`)
    const targetPath = resolvePath(path, target)
    if (!existsSync(targetPath)) throw new Error(`Shortcut target not found: ${targetPath}`)
    const folder = data.workingDirectory?.trim()
    return { targetPath, args: argsNormalize(data.arguments), cwd: folder ? resolvePath(path, folder) : null }
  }
}
