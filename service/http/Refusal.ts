import type { ErrorBody } from '../../common/records'

const NAMES: Record<number, string> = {
  400: 'Bad Request',
  401: 'Unauthorized',
  403: 'Forbidden',
  404: 'Not Found',
  413: 'Payload Too Large',
  500: 'Internal Server Error',
  502: 'Bad Gateway',
}

/**
 * Thrown by an endpoint to answer with an error. Answer 401 only for a missing or unknown token: it ends the player's
 * session, whichever call it comes from.
 */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    readonly text: string | string[],
  ) {
    super([text].flat().join(' '))
  }

  get body(): ErrorBody {
    return { statusCode: this.status, message: this.text, error: NAMES[this.status] ?? 'Error' }
  }
}

export const notFound = (what: string) => new Refusal(404, `${what} not found`)
