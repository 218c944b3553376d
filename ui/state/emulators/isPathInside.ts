/** Whether a path lies below a folder, by the rules of the platform. */
export function isPathInside(path: string, folder: string, platform: string): boolean {
  const [parts, folderParts] = [path, folder].map((text) => pathParts(text, platform)) as [string[], string[]]
  return parts.length > folderParts.length && folderParts.every((part, index) => part === parts[index])
}

function pathParts(path: string, platform: string): string[] {
  const parts: string[] = []
  for (const part of platform === 'win32' ? path.toLowerCase().split(/[\\/]/) : path.split('/')) {
    if (part === '..') parts.pop()
    else if (part !== '' && part !== '.') parts.push(part)
  }
  return parts
}
