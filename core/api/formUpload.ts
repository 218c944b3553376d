// Uploads of files as multipart forms. They are never repeated, and a 401 does not end the session.
import { isPageText } from '../../common/signInPage'
import type { BaseApi } from './BaseApi'
import { answerRead, queryText, serviceFetch } from './serviceFetch'

export interface UploadAnswer {
  isSuccess: boolean
  status: number
  /** Empty where it tells no reason. */
  statusText: string
  answer: Record<string, unknown>
}

export interface UploadOptions {
  query?: object
  /** Sends no Authorization header while nobody is signed in. */
  isTokenOptional?: boolean
  /** By default an upload has all the time it needs. */
  timeoutMs?: number
}

export type UploadBase = Pick<BaseApi, 'apiUrlGet' | 'authTokenGet' | 'identityFor'>

export async function formUpload(
  base: UploadBase,
  path: string,
  form: FormData,
  { query = {}, isTokenOptional = false, timeoutMs }: UploadOptions = {},
): Promise<UploadAnswer> {
  const token = base.authTokenGet()
  const response = await serviceFetch(base.apiUrlGet(path) + queryText(query), {
    method: 'POST',
    headers: token || !isTokenOptional ? { Authorization: `Bearer ${token}` } : {},
    body: form,
    signal: timeoutMs ? AbortSignal.timeout(timeoutMs) : undefined,
  })
  const answer = await answerRead(response)
  return {
    isSuccess: response.ok && !isPageText(answer),
    status: response.status,
    statusText: response.ok ? '' : response.statusText,
    answer: typeof answer === 'object' && answer !== null ? (answer as Record<string, unknown>) : {},
  }
}
