import { existsSync, statSync } from 'node:fs'
import { join, resolve, sep } from 'node:path'
import { contentTypeOf } from '../common/http/contentTypeOf'
import type { SiteAnswer } from './http/ServiceServer'
import { devicePage, discordPage, signUpPage } from './pages/signInPages'
import { visitorPage } from './pages/visitorPage'
import { retroAchievementsSite } from './peers/retroAchievementsSite'
import { mediaSite } from './pictures/mediaSite'
import { playerPictureSite } from './pictures/playerPictureSite'
import { programsSeeded } from './seed/seedPrograms'
import { storageSite } from './storageSite'
import { videoSite } from './trailers/trailers'

/** Plain files of one folder. */
const folderSite =
  (folder: string): SiteAnswer =>
  ({ url }) => {
    const path = decodeURIComponent(url.pathname).split('/').slice(2).join('/')
    const file = resolve(folder, path)
    const isInside = file.startsWith(resolve(folder) + sep)
    if (!isInside || !existsSync(file) || !statSync(file).isFile()) return undefined
    return { file, mime: contentTypeOf(file), headers: { 'Cache-Control': 'no-cache' } }
  }

/** What the service's web site and its file storage answer, by the first part of the path. */
export function sitesCreate(dataFolder: string): Record<string, SiteAnswer> {
  // The release feed, and pictures, films and sounds that are too large to be drawn on request.
  const feed = folderSite(join(dataFolder, 'feed'))
  const mediaFiles = folderSite(join(dataFolder, 'media'))
  return {
    device: devicePage,
    auth: signUpPage,
    discord: discordPage,
    // The service listens on this computer only, so every caller has this address.
    ip: () => ({ mime: 'application/json', bytes: Buffer.from('{"ip":"127.0.0.1"}') }),
    // What the seed has made, whatever an account's records name now.
    programs: ({ store }) => ({ mime: 'application/json', bytes: Buffer.from(JSON.stringify(programsSeeded(store))) }),
    storage: storageSite,
    media: (request) => mediaSite(request) ?? playerPictureSite(request) ?? mediaFiles(request),
    video: videoSite,
    visitor: visitorPage,
    feed,
    releases: feed,
    ...retroAchievementsSite,
  }
}
