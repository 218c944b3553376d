/** What the site of RetroAchievements answers; the fields are those of the operation. */
export interface SiteAnswer {
  Success: boolean
  Error?: string
  [field: string]: unknown
}

const ANSWER_LIMIT_MS = 30_000
const PAUSE_MIN_MS = 1000
const PAUSE_MAX_MS = 60_000
const TRIES_MAX = 20

const isOfServer = (status: number) => status >= 500 || status === 429

async function ask(siteUrl: string, operation: string, values: Record<string, string | number>): Promise<SiteAnswer> {
  const body = new URLSearchParams({ r: operation })
  for (const [name, value] of Object.entries(values)) body.set(name, String(value))
  const response = await fetch(`${siteUrl.replace(/\/+$/, '')}/dorequest.php`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/x-www-form-urlencoded' },
    body: body.toString(),
    signal: AbortSignal.timeout(ANSWER_LIMIT_MS),
  })
  if (isOfServer(response.status)) throw new Error(`The site answered with status ${response.status}`)
  return (await response.json()) as SiteAnswer
}

/** Repeats the request until the site answers or `isWanted` returns false. A refusal counts as an answer. */
export async function siteCall(
  siteUrl: string,
  operation: string,
  values: Record<string, string | number>,
  isWanted = () => true,
): Promise<SiteAnswer> {
  for (let tries = 1; ; tries++)
    try {
      return await ask(siteUrl, operation, values)
    } catch (error) {
      if (tries === TRIES_MAX || !isWanted()) throw error
      const pauseMs = Math.min(PAUSE_MIN_MS * 2 ** (tries - 1), PAUSE_MAX_MS)
      await new Promise((resolve) => setTimeout(resolve, pauseMs))
    }
}
