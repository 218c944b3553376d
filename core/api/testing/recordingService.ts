// A service for tests: it keeps what it was asked, and answers what the test says.
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { BaseApi } from '../BaseApi'

export interface RecordedCall {
  call: string
  query?: Record<string, string>
  body?: unknown
  authorization?: string
}

type Answerer = (response: ServerResponse, request: IncomingMessage) => void

/**
 * Await `start` once, then call `reset` before each test, since `base` has no address until then;
 * call `stop` at the end.
 */
export class RecordingService {
  calls: RecordedCall[] = []
  stored: Record<string, unknown> = { TOKEN: 'secret' }
  base = new BaseApi('', { get: () => undefined })
  private answerer: Answerer = (response) => response.end('{}')
  private readonly server = createServer(async (request, response) => {
    const chunks: Buffer[] = []
    for await (const chunk of request) chunks.push(chunk)
    // Latin-1 turns each byte into one character, so binary bodies can be compared without loss.
    const text = Buffer.concat(chunks).toString('latin1')
    // An exact match: with a charset added to the header, the body stays text.
    const isJson = request.headers['content-type'] === 'application/json'
    const [path, query] = (request.url ?? '').split('?')
    // `query` and `body` are left out when empty, not set to undefined.
    this.calls.push({
      call: `${request.method} ${path}`,
      ...(query && { query: Object.fromEntries(new URLSearchParams(query)) }),
      ...(text && { body: isJson ? JSON.parse(text) : text }),
      authorization: request.headers.authorization,
    })
    this.answerer(response, request)
  })

  async start() {
    // Port 0 lets the system pick a free port, which `reset` reads afterwards.
    await new Promise<void>((resolve) => this.server.listen(0, '127.0.0.1', resolve))
  }

  /** Clears the calls and answers of the last test and makes a new client. */
  reset() {
    this.calls = []
    this.stored = { TOKEN: 'secret' }
    this.answerWith({})
    const { port } = this.server.address() as AddressInfo
    // Looks into `stored` at each read, so a test can change values after `reset`.
    this.base = new BaseApi(`http://127.0.0.1:${port}`, { get: (key) => this.stored[key] })
    this.base.computerName = 'den'
    this.base.os = 'LINUX'
  }

  answerWith(answer: unknown, status = 200) {
    this.answerer = (response) => {
      response.statusCode = status
      // Strings go out unquoted, so a test can answer with text that is not JSON.
      response.end(typeof answer === 'string' ? answer : JSON.stringify(answer))
    }
  }

  answerBy(answerer: Answerer) {
    this.answerer = answerer
  }

  stop() {
    // Open keep-alive connections would otherwise delay the closing.
    this.server.closeAllConnections()
    this.server.close()
  }
}
