import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, beforeAll, beforeEach } from 'vitest'

/**
 * A server that hands out what a test puts into `files`, by path, and redirects to a URL. A text that begins with "<" is
 * a web page. Below `/cut/` the connection breaks before the end, below `/silent/` the end never comes.
 */
export function fileServer() {
  const served = {
    files: {} as Record<string, Buffer | string | URL>,
    /** The paths that were asked for, in order. */
    asked: [] as string[],
    urlOf: (path: string) => `http://127.0.0.1:${(server.address() as AddressInfo).port}${path}`,
  }
  const server = createServer((request, response) => {
    const path = request.url!.split('?')[0]
    served.asked.push(path)
    const [, trouble, name] = /^\/(cut|silent)(\/.+)$/.exec(path) ?? [null, null, path]
    const content = served.files[name!]
    if (content instanceof URL) return response.writeHead(302, { Location: content.href }).end()
    if (content === undefined) response.statusCode = 403
    if (String(content).startsWith('<')) response.setHeader('Content-Type', 'text/html; charset=utf-8')
    response.setHeader('Content-Length', Buffer.byteLength(content ?? '') + (trouble ? 1 : 0))
    response.write(content ?? '')
    if (!trouble) response.end()
    else if (trouble === 'cut') setTimeout(() => response.destroy(), 50)
  })
  beforeAll(() => new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve)))
  beforeEach(() => {
    served.files = {}
    served.asked = []
  })
  afterAll(() => {
    server.closeAllConnections()
    server.close()
  })
  return served
}
