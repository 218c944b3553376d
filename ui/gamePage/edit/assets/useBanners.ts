import { useState } from 'react'
import { SERVICE_FAILURE_FALLBACK } from '../../../../common/serviceAnswer'
import { answerWithin } from '../../../state/loader/answerWithin'
import { ipcErrorMessage } from '../../../state/loader/channelErrors'

/** Some work is several calls, in which the service fetches pictures from elsewhere. */
const WORK_LIMIT_MS = 60_000

export interface Banners {
  success: string | null
  error: string | null
}

interface RunOptions {
  /** What is said when the work fails. */
  failure: string
  /** Says what the service says instead, where it says anything. */
  isReasonTold?: boolean
  /** Leaves the good news of the last piece of work standing. */
  keepsSuccess?: boolean
}

export type BannersRun = (options: RunOptions, work: () => Promise<unknown>) => Promise<void>

/** What the section tells above its content. A piece of work answers its good news as a text, where it has any. */
export function useBanners() {
  const [banners, setBanners] = useState<Banners>({ success: null, error: null })
  const bannersSet = (changes: Partial<Banners>) => setBanners((held) => ({ ...held, ...changes }))

  const run: BannersRun = async ({ failure, isReasonTold = false, keepsSuccess = false }, work) => {
    bannersSet(keepsSuccess ? { error: null } : { success: null, error: null })
    try {
      const success = await answerWithin(work(), WORK_LIMIT_MS)
      if (typeof success === 'string') bannersSet({ success })
    } catch (error) {
      console.error(`[MediaAssets] ${failure}`, error)
      const reason = ipcErrorMessage(error, failure)
      const isTold = isReasonTold && reason !== SERVICE_FAILURE_FALLBACK.message
      bannersSet({ error: isTold ? reason : failure })
    }
  }
  return { banners, bannersSet, run }
}
