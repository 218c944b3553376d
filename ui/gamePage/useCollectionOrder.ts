import { useEffect } from 'react'
import { useSearchParams } from 'react-router'
import type { Id } from '../../common/records'
import { collectionLoad } from '../state/collections/useCollectionPageLoad'
import { type CollectionNavContext, useGameDetailsStore } from '../state/gameDetails/GameDetailsStore'
import { uiLogAdd } from '../state/log/uiLog'

/** Has the steps to the neighbours follow the collection from which the game was opened. */
export function useCollectionOrder(gameId: Id | null): void {
  const [query] = useSearchParams()
  const collectionId = query.get('collectionId')
  const scope = query.get('collectionScope') === 'user' ? 'user' : 'discover'
  const anchorGameId = query.get('collectionAnchorId')
  const context = useGameDetailsStore((state) => state.collectionNavContext)

  useEffect(() => {
    if (!gameId) return
    const { setCollectionNavContext, setCollectionNavAnchor } = useGameDetailsStore.getState()
    if (!collectionId) {
      if (context) setCollectionNavContext(null)
      return
    }
    if (context?.collectionId === collectionId && hasGame(context, context.anchorGameId)) {
      if (anchorGameId && anchorGameId !== context.anchorGameId && hasGame(context, anchorGameId))
        setCollectionNavAnchor(anchorGameId)
      return
    }
    let isCurrent = true
    collectionLoad(collectionId, scope)
      .then(({ collectionGames }) => {
        const orderedGames = collectionGames.flatMap(({ gameId: id, game }) =>
          game?.systemCode ? [{ gameId: id, systemCode: game.systemCode }] : [],
        )
        const anchor = [anchorGameId, gameId].find((id) => hasGame({ orderedGames }, id)) ?? orderedGames[0]?.gameId
        if (isCurrent && anchor)
          setCollectionNavContext({ type: 'collection', collectionId, orderedGames, anchorGameId: anchor })
      })
      .catch((error: Error) => {
        uiLogAdd('error', `Error hydrating collection game navigation: ${error.message}`)
      })
    return () => {
      isCurrent = false
    }
  }, [gameId, collectionId, scope, anchorGameId, context])
}

const hasGame = ({ orderedGames }: Pick<CollectionNavContext, 'orderedGames'>, id: Id | null) =>
  orderedGames.some(({ gameId }) => gameId === id)
