import { createServer } from 'node:net'

/**
 * Opens a local port that accepts connections and never answers. The browser requests its first page at its start,
 * before `PageServer` intercepts requests, and this port keeps that one request pending. Meanwhile the browser starts
 * the renderer process of the program's origin, and the first real page uses it: it appears 100 ms sooner than after an
 * empty page.
 */
export function silentPortOpen(): Promise<number> {
  return new Promise((resolve, reject) => {
    const server = createServer((socket) => {
      socket.on('error', () => {}) // The browser has given up.
      socket.unref()
    })
    server.once('error', reject)
    server.listen(0, '127.0.0.1', () => resolve((server.address() as { port: number }).port))
    server.unref()
  })
}
