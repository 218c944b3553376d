// The release feed is a folder of plain files for each channel and system. Its `latest.json` describes the newest
// release: version, releaseName, releaseNotes, releaseDate and files, each with name, size and SHA-512 in hexadecimal.
// The program's package is the first file that ends in .tar.gz and holds what the program's folder holds.
import { PlatformFolderName } from '../../common/enumerations'
import type { AppUpdateInfo } from '../../common/records'
import type { BuildSettings } from '../system/buildSettings'

export interface ReleasePackage {
  name: string
  url: string
  size: number
  sha512: string
}

export interface Release {
  info: AppUpdateInfo
  package: ReleasePackage
}

const ANSWER_LIMIT_MS = 30_000

export function releaseChannelOf({ kind }: Pick<BuildSettings, 'kind'>): 'staging' | 'production' {
  return kind === 'staging' ? 'staging' : 'production'
}

export function releasePlatformGet(platform: NodeJS.Platform = process.platform): PlatformFolderName {
  if (platform === 'darwin') return PlatformFolderName.DARWIN
  return platform === 'linux' ? PlatformFolderName.LINUX : PlatformFolderName.WIN32
}

export function releaseFolderUrlOf(settings: Pick<BuildSettings, 'kind' | 'releaseFeedUrl'>): string {
  return `${settings.releaseFeedUrl}/${releaseChannelOf(settings)}/${releasePlatformGet()}`
}

/** The newest release, or null when nothing has been released there yet. */
export async function releaseLatestGet(folderUrl: string): Promise<Release | null> {
  const response = await feedFetch(`${folderUrl}/latest.json`, AbortSignal.timeout(ANSWER_LIMIT_MS))
  if (response.status === 404) return null
  if (!response.ok) throw new Error(`The release feed answered with status ${response.status}`)
  return releaseRead(await response.json().catch(() => null), folderUrl)
}

export async function feedFetch(url: string, signal?: AbortSignal): Promise<Response> {
  try {
    return await fetch(url, { signal })
  } catch (error) {
    throw new Error(`The release feed cannot be reached: ${url}`, { cause: error })
  }
}

function releaseRead(content: unknown, folderUrl: string): Release {
  const release = (content ?? {}) as Record<string, unknown>
  const files = Array.isArray(release.files) ? (release.files as Partial<ReleasePackage>[]) : []
  const file = files.find((candidate) => String(candidate?.name).endsWith('.tar.gz'))
  const name = String(file?.name)
  const sha512 = String(file?.sha512).toLowerCase()
  // The name becomes a file in the player's data folder.
  const isComplete = typeof release.version === 'string' && /^\w[\w.+-]*$/.test(name) && /^[0-9a-f]{128}$/.test(sha512)
  if (!isComplete) throw new Error('The release feed describes no package for this system')
  const textOf = (value: unknown) => (typeof value === 'string' ? value : null)
  return {
    info: {
      version: release.version as string,
      releaseName: textOf(release.releaseName),
      releaseNotes: textOf(release.releaseNotes),
      releaseDate: textOf(release.releaseDate),
    },
    package: { name, url: `${folderUrl}/${encodeURIComponent(name)}`, size: Number(file?.size) || 0, sha512 },
  }
}
