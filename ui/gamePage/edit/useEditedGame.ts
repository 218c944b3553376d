import { useState } from 'react'
import type { Game, Id, UserGame } from '../../../common/records'
import { isServiceFailure, serviceContentOrThrow } from '../../../common/serviceAnswer'
import { toastError } from '../../kit/AppToasts'
import { useCloseOnce } from '../../kit/useCloseOnce'
import { accountGuard } from '../../state/account/accountStores'
import { useGameDetailsStore } from '../../state/gameDetails/GameDetailsStore'
import { type GameRecords, gameRecordsLoad } from '../../state/gameDetails/gameRecords'
import { answerWithin } from '../../state/loader/answerWithin'
import { ipcErrorMessage } from '../../state/loader/channelErrors'
import { keyedLoaderCreate } from '../../state/loader/keyedLoader'
import { useLoaded } from '../../state/loader/useLoaded'

const recordsLoader = keyedLoaderCreate('[EditGameModal] The game was not loaded', gameRecordsLoad)

/** The page behind the dialog shows the same game, unless the player came from a card. */
function pageUpdate(gameId: Id, { game, userGame }: GameRecords): void {
  const { currentGameId, setGame, setUserGame } = useGameDetailsStore.getState()
  if (currentGameId !== gameId) return
  setGame(game)
  setUserGame(userGame)
}

/** Starts with the records that the page behind the dialog holds, while the service is asked for new ones. */
function pageRecordsTake(gameId: Id): void {
  const { currentGameId, game, userGame } = useGameDetailsStore.getState()
  const isShown = currentGameId === gameId && game?.id === gameId
  if (isShown && !recordsLoader.stateGet(gameId).value) recordsLoader.valueSet(gameId, { game, userGame })
}

interface EditedGameOptions {
  gameId: Id
  onClose: () => void
  /** Gets every record of the game that the dialog takes over. */
  onUserGameUpdated?: (userGame: UserGame) => void
  /** The game has left the library. */
  onCatalogOwnershipLost?: (gameId: Id) => void
}

/** The two records of the edited game, and the ways in which they change. */
export function useEditedGame({ gameId, onClose, onUserGameUpdated, onCatalogOwnershipLost }: EditedGameOptions) {
  useState(() => pageRecordsTake(gameId))
  const loaded = useLoaded(recordsLoader, gameId)
  const closeIfOpen = useCloseOnce(onClose)

  const recordsTake = (records: GameRecords) => {
    pageUpdate(gameId, records)
    if (records.userGame) onUserGameUpdated?.(records.userGame)
  }

  const userGameApply = (answer: UserGame) => {
    const held = recordsLoader.stateGet(gameId).value
    if (!held) return
    const userGame = {
      ...answer,
      game: answer.game ?? held.userGame?.game ?? held.game,
      userFiles: answer.userFiles ?? held.userGame?.userFiles ?? [],
    }
    recordsLoader.valueSet(gameId, { ...held, userGame })
    recordsTake({ ...held, userGame })
  }

  const gameApply = (game: Game) => {
    const held = recordsLoader.stateGet(gameId).value
    if (!held) return
    recordsLoader.valueSet(gameId, { ...held, game })
    pageUpdate(gameId, { ...held, game })
  }

  const ownershipLose = () => {
    const held = recordsLoader.stateGet(gameId).value
    if (held) {
      recordsLoader.valueSet(gameId, { ...held, userGame: null })
      pageUpdate(gameId, { ...held, userGame: null })
    }
    onCatalogOwnershipLost?.(gameId)
    closeIfOpen()
  }

  return {
    ...loaded,
    userGameApply,
    gameApply,
    ownershipLose,
    /** After a change that a tab has made on the service. What the dialog shows stays when that fails. */
    recordsReload: async () => {
      const records = await answerWithin(recordsLoader.load(gameId, { force: true })).catch(() => null)
      if (records) recordsTake(records)
    },
    /** After files have changed their game: only the service's word that the game is gone closes the dialog. */
    userGameRefresh: async (): Promise<{ isGone: boolean }> => {
      const isCurrentAccount = accountGuard()
      try {
        const answer = await answerWithin(ipc.apiVantor.userGameGet(gameId))
        const isGone = isServiceFailure(answer) && answer.statusCode === 404
        if (!isCurrentAccount()) return { isGone }
        if (isGone) ownershipLose()
        else userGameApply(serviceContentOrThrow(answer))
        return { isGone }
      } catch (error) {
        console.error('[EditGameModal] The game could not be read again:', error)
        if (isCurrentAccount()) toastError(ipcErrorMessage(error))
        return { isGone: false }
      }
    },
  }
}

export type EditedGame = ReturnType<typeof useEditedGame>
