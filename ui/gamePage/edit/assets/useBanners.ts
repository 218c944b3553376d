import { useState } from 'react'
import { answerWithin } from '../../../state/loader/answerWithin'
import { ipcErrorMessage } from '../../../state/loader/channelErrors'

/**
 * Some work is several calls, in which the service fetches pictures from elsewhere. After this long it counts as failed,
 * but what comes of it is told all the same.
 */
const WORK_LIMIT_MS = 60_000

export interface Banners {
  success: string | null
  error: string | null
}

interface RunOptions {
  /** The message when the work fails. */
  failure: string
  /** Shows the reason that the service gives instead, if it gives one. */
  isReasonTold?: boolean
  /** Keeps the success message of the last piece of work. */
  keepsSuccess?: boolean
}

export type BannersRun = (options: RunOptions, work: () => Promise<unknown>) => Promise<void>

/**
 * The success or error message above a section, and what runs its work: a piece of work returns its success message, if
 * it has one.
 */
export function useBanners() {
  const [banners, setBanners] = useState<Banners>({ success: null, error: null })
  const bannersSet = (changes: Partial<Banners>) => setBanners((held) => ({ ...held, ...changes }))

  const run: BannersRun = async ({ failure, isReasonTold = false, keepsSuccess = false }, work) => {
    bannersSet(keepsSuccess ? { error: null } : { success: null, error: null })
    let errorShown: string | undefined
    const workTell = async () => {
      const success = await work()
      if (errorShown) setBanners((held) => (held.error === errorShown ? { ...held, error: null } : held))
      if (typeof success === 'string') bannersSet({ success })
    }
    try {
      await answerWithin(workTell(), WORK_LIMIT_MS)
    } catch (error) {
      console.error(`[MediaAssets] ${failure}`, error)
      errorShown = isReasonTold ? ipcErrorMessage(error, failure) : failure
      bannersSet({ error: errorShown })
    }
  }
  return { banners, bannersSet, run }
}
