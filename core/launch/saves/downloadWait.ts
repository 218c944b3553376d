import type { BaseApi } from '../../api/BaseApi'
import { DownloadStandstillError } from '../../files/fileDownload'

const STANDSTILL_MS = 4000

type Patience = Pick<BaseApi, 'waitGet' | 'silenceNote'>

/** How long a download may stand still for which the player waits. */
export const downloadStandstillGet = (apiBase: Patience) => apiBase.waitGet(STANDSTILL_MS, 'DOWNLOAD')

/** Downloads something that the player waits for. A silent storage holds him up only once a minute. */
export async function downloadWait<Answer>(
  apiBase: Patience,
  download: (standstillMs: number) => Promise<Answer>,
): Promise<Answer> {
  try {
    return await download(downloadStandstillGet(apiBase))
  } catch (error) {
    if (error instanceof DownloadStandstillError) apiBase.silenceNote('DOWNLOAD')
    throw error
  }
}
