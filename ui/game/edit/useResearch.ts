/*
 * Reads the research text of a game through a keyed loader and lets the player have it generated.
 * Generating asks the service first, then reloads the game and the text together, hands the game
 * to the caller and reports by toast.
 */
import { useRef, useState } from 'react'
import type { Game, Id } from '../../../common/records'
import { isServiceFailure } from '../../../common/serviceAnswer'
import { toastError, toastSuccess } from '../../kit/AppToasts'
import { gameLoad } from '../../state/gameDetails/GameDetailsStore'
import { ipcErrorMessage } from '../../state/loader/channelErrors'
import { keyedLoaderCreate } from '../../state/loader/keyedLoader'
import { useLoaded } from '../../state/loader/useLoaded'

const researchLoader = keyedLoaderCreate('[EditGameModal] No research', async (gameId: Id): Promise<string | null> => {
  const answer = await ipc.apiVantor.gameResearchDescriptionGet(gameId)
  // A failed answer and a missing text both become null, so the caller sees no description rather
  // than an error.
  return isServiceFailure(answer) ? null : (answer?.research ?? null)
})

const FAILED = 'Could not generate research description'

/** A text that the service writes about the game when it is asked to. */
export function useResearch(game: Game, gameApply: (game: Game) => void) {
  const { value: description = null, isLoading } = useLoaded(researchLoader, game.id)
  const [isGenerating, setIsGenerating] = useState(false)
  // Guards against a second call before isGenerating has reached a render.
  const isGeneratingNow = useRef(false)

  const generate = async () => {
    const answer = await ipc.apiVantor.gameResearchDescriptionCreate(game.id)
    // A boolean `skipped`, true or false, marks an accepted request. Any other answer is thrown
    // with its message, or with FAILED if it has none.
    if (typeof (answer as { skipped?: unknown } | null)?.skipped !== 'boolean')
      throw new Error(String((answer as { message?: unknown } | null)?.message || FAILED))
    // `force` asks for the text anew, since one may have been loaded before. If that fails, null
    // merely changes the toast, while a failed gameLoad rejects the whole step.
    const [gameNow, research] = await Promise.all([
      gameLoad(game.id),
      researchLoader.load(game.id, { force: true }).catch(() => null),
    ])
    gameApply(gameNow)
    toastSuccess(research ? 'Research description generated' : 'Research description generation attempted')
  }

  return {
    description,
    isLoading,
    isGenerating,
    generate: async () => {
      if (isGeneratingNow.current) return
      isGeneratingNow.current = true
      setIsGenerating(true)
      // Catching here lets the two resets below run after a failure as well.
      await generate().catch((error) => toastError(ipcErrorMessage(error, FAILED)))
      isGeneratingNow.current = false
      setIsGenerating(false)
    },
  }
}

export type Research = ReturnType<typeof useResearch>
