import type { SiteAnswer } from '../http/ServiceServer'

const CACHE = { 'Cache-Control': 'public, max-age=604800' }

/** Public pictures: uploaded ones, and those that are drawn when they are asked for. */
export const mediaSite: SiteAnswer = ({ url, store }) => {
  const [kind, fileName = ''] = url.pathname.split('/').slice(2).map(decodeURIComponent)
  const id = fileName.replace(/\.\w+$/, '')
  if (kind === 'upload') {
    const upload = store.get('upload', id)
    const bytes = upload && upload.kind !== 'log' ? store.contentGet(id) : undefined
    return bytes && { bytes, mime: upload!.mime, headers: CACHE }
  }
  return undefined
}
