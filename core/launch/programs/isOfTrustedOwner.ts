import { statSync } from 'node:fs'

/**
 * Whether the file belongs to this user or to the superuser. The service's records also name the folders that are scanned, so
 * a scan may find what another user of the computer has put there. Windows tells no owner, and every file counts.
 */
export function isOfTrustedOwner(path: string): boolean {
  const owner = statSync(path, { throwIfNoEntry: false })?.uid
  return owner === 0 || (owner !== undefined && owner === process.getuid?.())
}
