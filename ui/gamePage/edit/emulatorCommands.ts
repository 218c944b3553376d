import { SystemCodeType } from '../../../common/enumerations'
import type { EmulatorCommands, UserFile } from '../../../common/records'

type Args = string | string[] | null | undefined

/** The launch options of one file as its form holds them: every text is there, so that a cleared one equals none. */
export interface EmulatorCommandsForm {
  cmdFile: string
  nativePc: {
    args: string
    cwd: string
    /** Null where the player has never been asked. */
    useWindowsShell: boolean | null
    preLaunch: { command: string; args: string; cwd: string; waitForExit: boolean }
  }
}

// Words with blanks get quotation marks, so that they stay whole when the command line is read again.
const argsText = (args: Args): string =>
  Array.isArray(args) ? args.map((word) => (/\s/.test(word) ? `"${word}"` : word)).join(' ') : (args ?? '')

export function emulatorCommandsForm(
  { emulatorCommands, systemCode }: Pick<UserFile, 'emulatorCommands' | 'systemCode'>,
  platform: string,
): EmulatorCommandsForm {
  const { cmdFile, nativePc, ...others } = emulatorCommands ?? {}
  const { preLaunch, useWindowsShell } = nativePc ?? {}
  const hasShell = platform === 'win32' && systemCode === SystemCodeType.PC
  return {
    ...others,
    cmdFile: cmdFile ?? '',
    nativePc: {
      args: argsText(nativePc?.args),
      cwd: nativePc?.cwd ?? '',
      useWindowsShell: useWindowsShell == null ? (hasShell ? true : null) : isShellWanted(useWindowsShell),
      preLaunch: {
        command: preLaunch?.command ?? '',
        args: argsText(preLaunch?.args),
        cwd: preLaunch?.cwd ?? '',
        waitForExit: preLaunch?.waitForExit === true,
      },
    },
  }
}

const isShellWanted = (value: boolean | string): boolean => value === true || /^(true|on|1)$/.test(String(value))

/** What is stored of a file's launch options: only what its system uses, and null when that is nothing. */
export function emulatorCommandsNormalize(
  form: EmulatorCommandsForm | null,
  systemCode: SystemCodeType,
): EmulatorCommands | null {
  const { cmdFile, nativePc, ...others } = form ?? {}
  const commands: EmulatorCommands = {
    ...others,
    ...(systemCode === SystemCodeType.FMTOWNS && textsGiven({ cmdFile })),
    ...(systemCode === SystemCodeType.PC && nativePc && nativePcNormalize(nativePc)),
  }
  return Object.keys(commands).length ? commands : null
}

function nativePcNormalize({ args, cwd, useWindowsShell, preLaunch }: EmulatorCommandsForm['nativePc']) {
  const { waitForExit, ...texts } = preLaunch
  const preLaunchGiven = textsGiven(texts)
  const nativePc = {
    ...textsGiven({ args, cwd }),
    ...(useWindowsShell !== null && { useWindowsShell }),
    ...(Object.keys(preLaunchGiven).length && { preLaunch: { ...preLaunchGiven, waitForExit } }),
  }
  return Object.keys(nativePc).length ? { nativePc: nativePc as EmulatorCommands['nativePc'] } : {}
}

/** The texts that are more than blanks, trimmed. */
const textsGiven = (texts: Record<string, string | undefined>): Record<string, string> =>
  Object.fromEntries(Object.entries(texts).flatMap(([name, text]) => (text?.trim() ? [[name, text.trim()]] : [])))
