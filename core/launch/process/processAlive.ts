export function processAlive(pid: number | undefined): boolean {
  if (!pid || pid <= 0) return false
  try {
    process.kill(pid, 0)
    return true
  } catch (error) {
    // Windows lets nobody touch a game that runs as administrator.
    return process.platform === 'win32' && (error as NodeJS.ErrnoException).code === 'EPERM'
  }
}
