import { useEffect, useState } from 'react'
import type { Id } from '../../../common/records'
import { SERVICE_SILENT } from '../loader/channelErrors'
import { useAnswerWait } from '../loader/useAnswerWait'
import { useGameDetailsStore } from './GameDetailsStore'

/** Loads the game of a page into the store that the page's parts and dialogs share, for as long as the page is there. */
export function useGameShown(gameId: Id | null) {
  const { game, userGame, error, fetchGameData, clearGameDetails } = useGameDetailsStore()
  useEffect(() => {
    if (gameId) void fetchGameData(gameId)
  }, [gameId, fetchGameData])
  useEffect(() => clearGameDetails, [clearGameDetails])

  const [attempt, setAttempt] = useState(0)
  const retry = () => {
    setAttempt(attempt + 1)
    if (gameId) void fetchGameData(gameId, { force: true })
  }
  const isWaiting = gameId !== null && !game && error === null
  const { isLate, isGivenUp } = useAnswerWait({
    isWaiting,
    hasFailed: error !== null,
    attempt: `${gameId} ${attempt}`,
    // An answer that was under way when the connection broke may never come.
    onBack: () => {
      if (error !== null || isLate) retry()
    },
  })
  // Into the store, so that every part of the page stops waiting. A late answer takes the error away again.
  useEffect(() => {
    if (isGivenUp) useGameDetailsStore.setState({ error: SERVICE_SILENT, isLoading: false })
  }, [isGivenUp])
  return { game, userGame, isLoading: isWaiting, error, retry }
}
