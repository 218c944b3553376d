import { existsSync, statSync } from 'node:fs'
import { join, resolve, sep } from 'node:path'
import { mimeOf } from './http/contentSend'
import type { SiteAnswer } from './http/ServiceServer'
import { devicePage, discordPage, signUpPage } from './pages/signInPages'
import { mediaSite } from './pictures/mediaSite'
import { storageSite } from './storageSite'

/** The release feed: plain files, in the folder `feed` of the service's data. */
const feedSite =
  (feedFolder: string): SiteAnswer =>
  ({ url }) => {
    const path = decodeURIComponent(url.pathname).split('/').slice(2).join('/')
    const file = resolve(feedFolder, path)
    const isInside = file.startsWith(resolve(feedFolder) + sep)
    if (!isInside || !existsSync(file) || !statSync(file).isFile()) return undefined
    return { file, mime: mimeOf(file), headers: { 'Cache-Control': 'no-cache' } }
  }

/** What the service's web site and its file storage answer, by the first part of the path. */
export function sitesCreate(dataFolder: string): Record<string, SiteAnswer> {
  const feed = feedSite(join(dataFolder, 'feed'))
  return {
    device: devicePage,
    auth: signUpPage,
    discord: discordPage,
    storage: storageSite,
    media: mediaSite,
    feed,
    releases: feed,
  }
}
