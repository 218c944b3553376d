import type { SystemCodeType } from '../../common/enumerations'
import type { CollectionGame, Id } from '../../common/records'
import { CoverCard, type CoverCardProps } from '../kit/covers/CoverCard'
import { gameCoverSource } from './GameCoverImage'

interface CollectionGameCardProps extends Pick<CoverCardProps, 'aspectRatio' | 'width' | 'overlay' | 'badge'> {
  collectionGame: Pick<CollectionGame, 'gameId'> & { game?: CollectionGame['game'] | null }
  onGameClick: (gameId: Id, systemCode: SystemCodeType | '') => void
  /** Under the cover, in place of the game's title. */
  footerLabel?: string
}

/** A game in a collection, a row or a grid of games. */
export const CollectionGameCard = ({ collectionGame, onGameClick, footerLabel, ...card }: CollectionGameCardProps) => {
  const { gameId, game } = collectionGame
  return (
    <CoverCard
      {...card}
      picture={gameCoverSource(game)}
      title={footerLabel ?? game?.title ?? 'Unknown Game'}
      onOpen={() => onGameClick(gameId, game?.systemCode ?? '')}
    />
  )
}
