/** The folder that a file or folder stands in, for the paths of the given platform; "." when there is none. */
export function platformDirname(path: string | null | undefined, platform: string): string {
  const trimmed = typeof path === 'string' ? path.replace(/[/\\]+$/, '') : ''
  if (trimmed === '') return '.'
  if (platform !== 'win32') {
    const slashed = trimmed.replaceAll('\\', '/')
    const end = slashed.lastIndexOf('/')
    return end > 0 ? slashed.slice(0, end) : end === 0 ? '/' : '.'
  }
  const end = Math.max(trimmed.lastIndexOf('\\'), trimmed.lastIndexOf('/'))
  if (end > 0) {
    const folder = trimmed.slice(0, end)
    // "C:" alone would mean the current folder of the drive.
    return /^[a-z]:$/i.test(folder) ? `${folder}\\` : folder
  }
  return end === 0 && trimmed.startsWith('\\') ? '\\' : '.'
}
