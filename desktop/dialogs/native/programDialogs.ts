// Programs of the system that show a file dialog and print the chosen path. Texts are passed as separate arguments or
// through the environment, never inside a command. The dialogs of macOS and Windows are untested.
import { spawn } from 'node:child_process'
import { text } from 'node:stream/consumers'
import { filePatterns, type NativeDialog, type NativeDialogOptions } from './NativeDialog'

/** What programs end with when the player chose nothing. Those of macOS and Windows do so after any other failure. */
const CANCELLED = 1

export const zenityDialog: NativeDialog = ({ kind, title, startPath, filters = [], parent }) =>
  programAsk(
    'zenity',
    [
      '--file-selection',
      `--title=${title}`,
      ...(startPath ? [`--filename=${startPath}/`] : []),
      ...(kind === 'folder' ? ['--directory'] : []),
      ...filters.map(({ name, extensions }) => `--file-filter=${name} | ${filePatterns(extensions).join(' ')}`),
    ],
    { WINDOWID: String(parent ?? '') },
  )

// Versions of kdialog expect filters in different formats, so it gets none and shows every file.
export const kdialogDialog: NativeDialog = ({ kind, title, startPath = '.', parent }) =>
  programAsk('kdialog', [
    '--title',
    title,
    ...(parent ? ['--attach', String(parent)] : []),
    kind === 'folder' ? '--getexistingdirectory' : '--getopenfilename',
    startPath,
  ])

const MACOS_SCRIPT = `on run argv
  set {kind, title, start} to {item 1 of argv, item 2 of argv, POSIX file (item 3 of argv) as alias}
  if kind is "folder" then return POSIX path of (choose folder with prompt title default location start)
  if (count of argv) is 3 then return POSIX path of (choose file with prompt title default location start)
  return POSIX path of (choose file of type (items 4 thru -1 of argv) with prompt title default location start)
end run`

export const osascriptDialog: NativeDialog = ({ kind, title, startPath = '/', filters }) =>
  programAsk(
    'osascript',
    ['-e', MACOS_SCRIPT, kind, title, startPath, ...extensionsOf(filters)],
    {},
    // Such as "0:190: execution error: User canceled. (-128)"; only the number is the same in every language.
    (complaint) => complaint.trim().endsWith('(-128)'),
  )

const WINDOWS_SCRIPT = `Add-Type -AssemblyName System.Windows.Forms
  [Console]::OutputEncoding = New-Object System.Text.UTF8Encoding $false
  $ErrorActionPreference = 'Stop'
  $owner = New-Object System.Windows.Forms.Form -Property @{ TopMost = $true }
  if ($env:VANTOR_DIALOG_KIND -eq 'folder') {
    $dialog = New-Object System.Windows.Forms.FolderBrowserDialog
    $dialog.Description = $env:VANTOR_DIALOG_TITLE
    $dialog.SelectedPath = $env:VANTOR_DIALOG_START
    if ($dialog.ShowDialog($owner) -eq 'OK') { $dialog.SelectedPath }
  } else {
    $dialog = New-Object System.Windows.Forms.OpenFileDialog
    $dialog.Title = $env:VANTOR_DIALOG_TITLE
    $dialog.InitialDirectory = $env:VANTOR_DIALOG_START
    $dialog.Filter = $env:VANTOR_DIALOG_FILTER
    if ($dialog.ShowDialog($owner) -eq 'OK') { $dialog.FileName }
  }`

// Without a choice it ends well and prints nothing. Where an administrator restricts PowerShell, it cannot show dialogs.
export const powerShellDialog: NativeDialog = ({ kind, title, startPath = '', filters = [] }) =>
  programAsk(
    'powershell.exe',
    ['-NoProfile', '-STA', '-Command', WINDOWS_SCRIPT],
    {
      VANTOR_DIALOG_KIND: kind,
      VANTOR_DIALOG_TITLE: title,
      VANTOR_DIALOG_START: startPath,
      VANTOR_DIALOG_FILTER: filters
        .map(({ name, extensions }) => `${name.replaceAll('|', ' ')}|${extensions.map((end) => `*.${end}`).join(';')}`)
        .join('|'),
    },
    () => false,
  )

/** None where every file may be chosen. */
function extensionsOf(filters: NativeDialogOptions['filters'] = []): string[] {
  const extensions = filters.flatMap((filter) => filter.extensions)
  return extensions.includes('*') ? [] : extensions
}

async function programAsk(
  command: string,
  values: string[],
  environment = {},
  isCancelled = (_complaint: string) => true,
): Promise<string | null> {
  const program = spawn(command, values, {
    stdio: ['ignore', 'pipe', 'pipe'],
    env: { ...process.env, ...environment },
    windowsHide: true,
  })
  const ended = new Promise<number | null>((resolve, reject) => {
    program.once('error', reject)
    program.once('exit', resolve)
  })
  const [output, complaint, code] = await Promise.all([text(program.stdout), text(program.stderr), ended])
  // Only macOS ends a folder with a slash.
  if (code === 0) return output.replace(/\r?\n$/, '').replace(/(?<=.)\/$/, '') || null
  if (code === CANCELLED && isCancelled(complaint)) return null
  throw new Error(`${command} ended with code ${code}: ${complaint.trim()}`)
}
