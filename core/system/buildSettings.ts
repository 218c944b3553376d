// Who the program is and whom it talks to. Every value can be replaced through the environment, which is read at each
// start: by a test, or by whoever runs a service of his own. A release needs its own defaults here, because players have
// no such environment, and the addresses at `vantor.example` are placeholders.
import { localServicePort } from '../../common/http/localServicePort'
import packageInfo from '../../package.json'

export type BuildKind = 'production' | 'staging' | 'development'

export interface BuildSettings {
  appName: string
  kind: BuildKind
  version: string
  /** Every service path is appended to it. */
  serviceUrl: string
  /** Asked by the UI every 30 seconds. */
  healthUrl: string
  /** The folder of the release feed that holds `/production` and `/staging`. */
  releaseFeedUrl: string
  /** Answers `{ip}` to a GET with `format=json`. */
  publicIpUrl: string
  retroAchievementsHost: string
  /** The RetroAchievements site, as the program and the cores of the in-app emulator speak with it. */
  retroAchievementsUrl: string
  /** Serves the site's badges below `/Badge`. */
  retroAchievementsMediaUrl: string
  /** The video site's player that sets no cookies. */
  videoEmbedUrl: string
  videoThumbnailUrl: string
  /** Pictures of items and faces that trackers show: a folder for each game. */
  trackerPicturesUrl: string
  /** The service's file storage, for pictures that no answer of the service names. */
  storageUrl: string
  /** The game in the service's catalogue whose map the preview of its tracker shows. Null for none. */
  golvelliusGameId: string | null
  /** Parts of addresses by which films of the service's own file storage are known. */
  quizVideoHosts: string[]
  /** The program that opens archives of Wii U games; without one they are left out of scans. */
  wuaToolPath: string | null
}

const KINDS: Record<string, BuildKind> = { vantor: 'production', 'vantor-staging': 'staging' }

export function buildSettingsGet(environment: NodeJS.ProcessEnv = process.env): BuildSettings {
  const appName = environment.VANTOR_APP_NAME || packageInfo.name
  const kind = KINDS[appName] ?? 'development'
  const serviceUrl =
    environment.VANTOR_SERVICE_URL ||
    (kind === 'development'
      ? `http://localhost:${localServicePort(process.getuid?.())}/vantor`
      : 'https://api.vantor.example/vantor')
  const retroAchievementsHost = environment.VANTOR_RETRO_ACHIEVEMENTS_HOST || 'retroachievements.org'
  // The local service stands in for everything else while developing.
  const standInUrl = kind === 'development' && new URL(serviceUrl).origin
  return {
    appName,
    kind,
    version: environment.VANTOR_VERSION || packageInfo.version,
    serviceUrl,
    healthUrl: environment.VANTOR_HEALTH_URL || `${serviceUrl}/health`,
    releaseFeedUrl:
      environment.VANTOR_RELEASE_FEED_URL ||
      (standInUrl ? `${standInUrl}/releases` : 'https://releases.vantor.example'),
    publicIpUrl: environment.VANTOR_PUBLIC_IP_URL || (standInUrl ? `${standInUrl}/ip` : 'https://ip.vantor.example/'),
    retroAchievementsHost,
    retroAchievementsUrl: environment.VANTOR_RETRO_ACHIEVEMENTS_URL || standInUrl || `https://${retroAchievementsHost}`,
    retroAchievementsMediaUrl:
      environment.VANTOR_RETRO_ACHIEVEMENTS_MEDIA_URL || standInUrl || `https://media.${retroAchievementsHost}`,
    videoEmbedUrl:
      environment.VANTOR_VIDEO_EMBED_URL || (standInUrl && `${standInUrl}/video`) || 'https://www.youtube-nocookie.com',
    videoThumbnailUrl:
      environment.VANTOR_VIDEO_THUMBNAIL_URL || (standInUrl && `${standInUrl}/video`) || 'https://i.ytimg.com',
    trackerPicturesUrl:
      environment.VANTOR_TRACKER_PICTURES_URL ||
      (standInUrl ? `${standInUrl}/media/tracker` : 'https://assets.vantor.example/tracker'),
    storageUrl:
      environment.VANTOR_STORAGE_URL || (standInUrl ? `${standInUrl}/media` : 'https://storage.vantor.example'),
    // By default it is the game's id in the local service.
    golvelliusGameId:
      environment.VANTOR_GOLVELLIUS_GAME_ID || (standInUrl ? 'ebd57663-0b77-4f30-a206-1109fe478dd8' : null),
    quizVideoHosts: (
      environment.VANTOR_QUIZ_VIDEO_HOSTS ||
      (standInUrl && `${standInUrl}/media/`) ||
      'storage.vantor.example,vantor-emulator-files'
    ).split(','),
    wuaToolPath: environment.VANTOR_WUA_TOOL || null,
  }
}
