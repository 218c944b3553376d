import { createServer } from 'node:net'

/**
 * Opens a port of this computer that never answers. The browser asks for its first page before it hears that the program
 * itself answers for its origin, and that one request ends here. While it waits, the browser starts the process for
 * pages of this origin, and the real page takes it over: it is seen a tenth of a second sooner than after an empty one.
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
