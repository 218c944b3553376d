/*
 * Loads the research text of a game and lets the player have it generated. The loader keeps the
 * text by game id, so a forced load after generating also renews what the hook shows. Generating
 * then fetches the game again and passes it to `gameApply`, so that the dialog holds the current
 * record.
 */
import type { Game, Id } from '../../../common/records'
import { isServiceFailure, serviceAnswerOrThrow } from '../../../common/serviceAnswer'
import { toastSuccess } from '../../kit/AppToasts'
import { gameLoad } from '../../state/gameDetails/gameRecords'
import { answerWithin } from '../../state/loader/answerWithin'
import { keyedLoaderCreate } from '../../state/loader/keyedLoader'
import { useBusyAction } from '../../state/loader/useBusyAction'
import { useLoaded } from '../../state/loader/useLoaded'

const researchLoader = keyedLoaderCreate('[EditGameModal] No research', async (gameId: Id): Promise<string | null> => {
  const answer = await ipc.apiVantor.gameResearchDescriptionGet(gameId)
  // A failure answer from the service reads as having no text, not as a loading error.
  return isServiceFailure(answer) ? null : (answer?.research ?? null)
})

/** The text is written while the player waits. */
const GENERATE_LIMIT_MS = 120_000
const FAILED = 'Could not generate research description'

/** A text that the service writes about the game when it is asked to. */
export function useResearch(game: Game, gameApply: (game: Game) => void) {
  const { value: description = null, isLoading } = useLoaded(researchLoader, game.id)
  const [isGenerating, run] = useBusyAction()

  const generate = async () => {
    const answer = await ipc.apiVantor.gameResearchDescriptionCreate(game.id)
    // An answer without a boolean `skipped` counts as failed, even if the service reported no
    // error.
    if (typeof serviceAnswerOrThrow(answer, FAILED)?.skipped !== 'boolean') throw new Error(FAILED)
    // Only the game is essential here: if it cannot be loaded the action fails, while a text that
    // cannot be loaded becomes null and merely changes the message.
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
    // A text that comes later is shown, too.
    generate: () => run(() => answerWithin(generate(), GENERATE_LIMIT_MS)),
  }
}

export type Research = ReturnType<typeof useResearch>
