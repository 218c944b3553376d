import { useEffect, useRef, useState } from 'react'
import type { Game, GameAsset, Id, UserGame } from '../../../common/records'
import { apiResultOrThrow } from '../../../common/serviceAnswer'
import { isUserGameRecord, portraitGenerate } from '../../game/portraitGenerate'
import { type AiPortraitMode, type AiPortraitRequest, PREMIUM_OPTIONS } from '../../game/portraitModes'
import { toastError, toastSuccess } from '../../kit/AppToasts'
import { accountGuard } from '../../state/account/accountStores'
import { ipcErrorMessage } from '../../state/loader/channelErrors'

/** The picture that the player wants to have drawn anew. */
export type PortraitAsset = Pick<GameAsset, 'id' | 'gameId' | 'url' | 'gameTitle'> & { game?: Game }

export interface AiPortraitOptions {
  asset: PortraitAsset
  gameId: Id
  seed: number
  /** The player's own cover when the dialog opened. */
  portraitUrlBeforeSession: string | null
  /** The service knows no asset behind the picture, only its address. */
  useSourceImageOnly?: boolean
  /** After every portrait that was made. */
  onComplete?: () => void
  /** Gets the game as the service has it after each change. */
  onUserGameSynced: (userGame: UserGame) => void
}

const FAILED = 'Portrait AI request failed'

/** One session of drawing a cover anew: what the player asks for, what came of it, and the way back. */
export function useAiPortrait({
  asset,
  gameId,
  seed,
  portraitUrlBeforeSession,
  useSourceImageOnly = false,
  onComplete,
  onUserGameSynced,
}: AiPortraitOptions) {
  const [mode, setMode] = useState<AiPortraitMode>('edit')
  const [prompt, setPrompt] = useState('')
  const [errorText, setErrorText] = useState<string | null>(null)
  const [resultUrl, setResultUrl] = useState<string | null>(null)
  const [isBusy, setIsBusy] = useState(false)
  // A second press comes before the button is drawn as disabled.
  const isBusyNow = useRef(false)
  const isAllowed = useBetaAccess()
  const assetUrl = asset.url?.trim() ?? ''

  const requestCreate = (sourceImage: string, isRetry: boolean): AiPortraitRequest => {
    const request: AiPortraitRequest = { mode, prompt: prompt.trim(), seed, n: 1, sourceImage }
    if (mode === 'openai' && !isRetry) return { ...request, ...PREMIUM_OPTIONS }
    const isAsset = !isRetry && sourceImage === assetUrl && !useSourceImageOnly
    return isAsset ? { ...request, sourceAssetId: asset.id } : request
  }

  const busyDuring = async (work: () => Promise<void>) => {
    if (isBusyNow.current) return
    isBusyNow.current = true
    setIsBusy(true)
    setErrorText(null)
    try {
      await work()
    } finally {
      isBusyNow.current = false
      setIsBusy(false)
    }
  }

  const portraitCreate = async (sourceImage: string, isRetry: boolean) => {
    if (!isAllowed || !prompt.trim() || !sourceImage) return
    const isCurrentAccount = accountGuard()
    try {
      const { url, userGame } = await portraitGenerate(gameId, requestCreate(sourceImage, isRetry))
      if (!isCurrentAccount()) return
      setResultUrl(url)
      if (userGame) onUserGameSynced(userGame)
      toastSuccess('Portrait saved to your library')
      onComplete?.()
    } catch (error) {
      if (!isCurrentAccount()) return
      console.error('[AiPortrait] The portrait was not made:', error)
      const text = ipcErrorMessage(error, FAILED)
      setErrorText(text)
      toastError(text)
    }
  }

  /** False when the player's earlier cover could not be put back. */
  const portraitReset = async (): Promise<boolean> => {
    const isCurrentAccount = accountGuard()
    try {
      const changes = { urlFrontCoverPortrait: portraitUrlBeforeSession }
      const answer = apiResultOrThrow(await ipc.apiVantor.userGamePreferencesPatch(gameId, changes), FAILED)
      if (!isCurrentAccount()) return false
      if (isUserGameRecord(answer)) onUserGameSynced(answer)
      return true
    } catch (error) {
      console.error('[AiPortrait] The earlier cover was not put back:', error)
      if (isCurrentAccount()) toastError('Could not reset portrait before retry')
      return false
    }
  }

  return {
    mode,
    prompt,
    errorText,
    resultUrl,
    isBusy,
    isAllowed,
    setPrompt,
    modeChoose: (next: AiPortraitMode) => {
      setMode(next)
      setPrompt('')
      setErrorText(null)
    },
    generate: () => busyDuring(() => portraitCreate(resultUrl?.trim() || assetUrl, false)),
    deleteAndRetry: () =>
      busyDuring(async () => {
        if (!(await portraitReset())) return
        setResultUrl(null)
        await portraitCreate(portraitUrlBeforeSession?.trim() || assetUrl, true)
      }),
  }
}

/** Whether the account takes part in the beta test of generated covers; null until the service has said so. */
function useBetaAccess(): boolean | null {
  const [isAllowed, setIsAllowed] = useState<boolean | null>(null)
  useEffect(() => {
    let isLeft = false
    const accessRead = async () => {
      let isTester = false
      try {
        const profile = await ipc.apiAuth.profileGet()
        isTester = 'betaFeatures' in profile && profile.betaFeatures?.library_front_cover_ai === true
      } catch (error) {
        console.error('[AiPortrait] The account could not be read:', error)
      }
      if (!isLeft) setIsAllowed(isTester)
    }
    void accessRead()
    return () => {
      isLeft = true
    }
  }, [])
  return isAllowed
}
