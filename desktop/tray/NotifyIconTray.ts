// The tray icon on Windows, shown by a PowerShell process. The program writes the menu's entries to its input, and it
// prints the number of the entry that was clicked.
import { type ChildProcess, spawn } from 'node:child_process'
import { once } from 'node:events'
import { createInterface } from 'node:readline'
import type { Tray, TrayOptions } from '../Desktop'
import type { MenuEntries } from './trayCreate'

// Texts are passed through the environment and the input, never inside the script. The reader is one of its own because
// `[Console]::In.ReadLineAsync()` blocks, and the menu with it. In a script that names a variable `$input`, PowerShell
// reads the lines itself.
const SCRIPT = `
Add-Type -AssemblyName System.Windows.Forms, System.Drawing
$icon = New-Object System.Windows.Forms.NotifyIcon
$icon.Text = $env:VANTOR_TRAY_TOOLTIP
try { $icon.Icon = [System.Drawing.Icon]::FromHandle((New-Object System.Drawing.Bitmap $env:VANTOR_TRAY_ICON).GetHicon()) }
catch { $icon.Icon = [System.Drawing.SystemIcons]::Application }
$icon.ContextMenuStrip = New-Object System.Windows.Forms.ContextMenuStrip
$icon.add_MouseClick({ if ($_.Button -eq 'Left') { [Console]::Out.WriteLine('activate') } })
$icon.Visible = $true
[Console]::Out.WriteLine('ready')
$reader = New-Object System.IO.StreamReader ([Console]::OpenStandardInput())
$line = $reader.ReadLineAsync()
$timer = New-Object System.Windows.Forms.Timer
$timer.Interval = 100
$timer.add_Tick({
  if (-not $script:line.IsCompleted) { return }
  if ($null -eq $script:line.Result) { $icon.Visible = $false; [System.Windows.Forms.Application]::Exit(); return }
  $icon.ContextMenuStrip.Items.Clear()
  $index = 0
  foreach ($label in (ConvertFrom-Json $script:line.Result)) {
    if ($label -eq '') { [void]$icon.ContextMenuStrip.Items.Add((New-Object System.Windows.Forms.ToolStripSeparator)) }
    else {
      $item = $icon.ContextMenuStrip.Items.Add($label)
      $item.Tag = $index
      $item.add_Click({ [Console]::Out.WriteLine($this.Tag) })
    }
    $index++
  }
  $script:line = $reader.ReadLineAsync()
})
$timer.Start()
[System.Windows.Forms.Application]::Run()
`

export class NotifyIconTray implements Tray {
  private entries: MenuEntries = []
  isShown = true

  private constructor(private readonly helper: ChildProcess) {}

  static async create({ iconPath, tooltip, onActivate, onShownChange }: TrayOptions): Promise<NotifyIconTray> {
    const encoded = Buffer.from(SCRIPT, 'utf16le').toString('base64')
    const helper = spawn('powershell', ['-NoProfile', '-STA', '-EncodedCommand', encoded], {
      stdio: ['pipe', 'pipe', 'ignore'],
      windowsHide: true,
      env: { ...process.env, VANTOR_TRAY_ICON: iconPath, VANTOR_TRAY_TOOLTIP: tooltip },
    })
    helper.stdin.on('error', () => {}) // The helper has ended, and its icon with it.
    const lines = createInterface(helper.stdout)
    const ended = once(helper, 'exit').then(() => {
      throw new Error('The tray icon could not be shown')
    })
    await Promise.race([once(lines, 'line'), ended])
    const tray = new NotifyIconTray(helper)
    ended.catch(() => {
      tray.isShown = false
      onShownChange()
    })
    lines.on('line', (line) => {
      const entry = tray.entries[Number(line)]
      if (line === 'activate') onActivate()
      else if (entry && entry !== 'separator') entry.onClick()
    })
    return tray
  }

  menuSet(entries: MenuEntries) {
    this.entries = entries
    const labels = entries.map((entry) => (entry === 'separator' ? '' : entry.label))
    this.helper.stdin?.write(`${JSON.stringify(labels)}\n`)
  }

  destroy() {
    this.helper.stdin?.end()
  }
}
