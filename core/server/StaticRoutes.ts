// The folders that the local HTTP server serves, each under a route of its own.
import { resolve } from 'node:path'
import { isFileName } from '../files/folders/isFileName'
import { pathInside } from '../files/folders/pathInside'
import { fileOpen, type OpenFile } from './fileSend'

interface StaticRoute {
  segments: string[]
  folder: string
}

export class StaticRoutes {
  private routes: StaticRoute[] = []

  /**
   * The newest route is asked first. A route that is added again replaces the earlier one, so the list does not grow.
   */
  add(route: string, folder: string) {
    const segments = segmentsRead(route)
    if (!segments?.length) throw new Error('The path of a route cannot be empty')
    const added = { segments, folder: resolve(folder) }
    const others = this.routes.filter((known) => !isSame(known, added))
    this.routes = [added, ...others]
  }

  /** Several routes can match a path. The first one whose folder has the file answers it. */
  async fileOpen(pathname: string): Promise<OpenFile | null> {
    const segments = segmentsRead(pathname)
    if (!segments) return null
    for (const { segments: start, folder } of this.routes) {
      if (!start.every((segment, index) => segment === segments[index])) continue
      const names = segments.slice(start.length)
      // A decoded segment with a slash or ".." in it would lead out of the folder.
      const path = names.every(isFileName) ? pathInside(folder, names.join('/')) : null
      const opened = path && (await fileOpen(path))
      if (opened) return opened
    }
    return null
  }
}

const isSame = (a: StaticRoute, b: StaticRoute) =>
  a.folder === b.folder && a.segments.join('/') === b.segments.join('/')

function segmentsRead(pathname: string): string[] | null {
  try {
    return pathname.split('/').filter(Boolean).map(decodeURIComponent)
  } catch {
    return null // The path is not a valid URI encoding.
  }
}
