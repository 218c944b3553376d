// A network that wants its user to sign in, as in a hotel, answers every request in the place of the one who was asked:
// with a page of its own, and with status 200.

export const isPageType = (contentType: string | null): boolean =>
  /^(text\/html|application\/xhtml)/i.test(contentType ?? '')

/** No answer of the service begins with "<". */
export const isPageText = (answer: unknown): boolean => typeof answer === 'string' && /^\s*</.test(answer)
