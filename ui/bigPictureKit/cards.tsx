// The cards of the TV mode. Each is drawn anew only when something of it changes: hundreds stand on a screen, and a press
// has to be seen at once.

import { memo, useMemo } from 'react'
import { TagCategoryType } from '../../common/enumerations'
import type { Collection, CollectionGame, Game, Id, UserGame } from '../../common/records'
import { bannerOverlayLogoUrl, gameBannerCandidates, userGameCoverUrl } from '../game/GameAssetSelect'
import { gameCoverSource } from '../game/GameCoverImage'
import { CoverCard } from '../kit/covers/CoverCard'
import { FallbackPicture } from '../kit/covers/FallbackPicture'

interface CardState {
  /** The selection stands on it, and its list has the focus. */
  isHighlighted: boolean
  /** In pixels. */
  width: number
}

const PORTRAIT = 'aspect-3/4'
const UNKNOWN = 'Unknown Game'

/** In percent. The catalogue's ratings go to 10; larger ones are percentages already. */
export const ratingPercent = (rating: number): number => Math.round(rating > 10 ? rating : rating * 10)

export const genreOf = (game: Partial<Pick<Game, 'tags'>> | null | undefined): string | undefined =>
  game?.tags?.find(({ type }) => type === TagCategoryType.GENRE)?.name

interface BigPictureGameCardProps extends CardState {
  /** Nothing while its page of the list is on the way. */
  userGame: UserGame | undefined
  index: number
  onGameClick: (gameId: Id, index: number) => void
}

/** A game of the player's library. */
export const BigPictureGameCard = memo(function BigPictureGameCard({
  userGame,
  index,
  onGameClick,
  ...card
}: BigPictureGameCardProps) {
  const gameId = userGame?.gameId
  return (
    <CoverCard
      {...card}
      className="bp-card"
      aspectRatio={PORTRAIT}
      isLoading={!userGame}
      picture={userGameCoverUrl(userGame)}
      title={userGame?.game?.title || UNKNOWN}
      onOpen={() => gameId && onGameClick(gameId, index)}
    />
  )
})

export type CollectionGameShown = Pick<CollectionGame, 'gameId'> & { game?: Game | null }

interface BigPictureCardCollectionGameProps extends CardState {
  collectionGame: CollectionGameShown
  onGameClick?: (gameId: Id, systemCode: string) => void
}

/** A game of a collection: what it is stands on its cover and below it. */
export const BigPictureCardCollectionGame = memo(function BigPictureCardCollectionGame({
  collectionGame: { gameId, game },
  onGameClick,
  ...card
}: BigPictureCardCollectionGameProps) {
  const title = game?.title || UNKNOWN
  return (
    <CoverCard
      {...card}
      className="bp-card"
      aspectRatio={PORTRAIT}
      picture={gameCoverSource(game)}
      title={title}
      over={<span className="line-clamp-2 uppercase">{title}</span>}
      overlay={game?.year ? <span className="bp-chip absolute top-2 left-2">{game.year}</span> : undefined}
      caption={
        <span className="bp-card-facts">
          <span className="truncate">{[game?.systemCode, genreOf(game)].filter(Boolean).join(' · ')}</span>
          <b>{game?.rating ? `${ratingPercent(game.rating)}%` : 'New'}</b>
        </span>
      }
      onOpen={() => onGameClick?.(gameId, game?.systemCode ?? '')}
    />
  )
})

interface BigPictureCollectionCardProps extends CardState {
  collection: Pick<Collection, 'name' | 'urlFrontCover'>
  /** A quiet line below its name. */
  subtitle?: string
  isLoading?: boolean
  onClick?: () => void
}

/** A collection, a franchise, or the popular games of a system. */
export const BigPictureCollectionCard = ({ collection, onClick, ...card }: BigPictureCollectionCardProps) => (
  <CoverCard
    {...card}
    className="bp-card"
    aspectRatio={PORTRAIT}
    picture={collection.urlFrontCover}
    title={collection.name}
    onOpen={() => onClick?.()}
  />
)

interface BigPictureRecentlyPlayedCardProps extends CardState {
  userGame: UserGame
  /** Of the picture. */
  imageHeight: number
  onClick?: (userGame: UserGame) => void
}

/** A game that the player comes back to: a wide picture with its logo. */
export const BigPictureRecentlyPlayedCard = memo(function BigPictureRecentlyPlayedCard({
  userGame,
  imageHeight,
  onClick,
  ...card
}: BigPictureRecentlyPlayedCardProps) {
  const { game } = userGame
  const banners = useMemo(() => gameBannerCandidates(game), [game])
  const title = game?.title || UNKNOWN
  const logoUrl = bannerOverlayLogoUrl(userGame)
  return (
    <CoverCard
      {...card}
      className="bp-card"
      aspectRatio={`${card.width}/${imageHeight}`}
      picture={banners}
      placeholder={null}
      title={title}
      over={
        <FallbackPicture url={logoUrl} className="bp-card-logo">
          <span className="line-clamp-2">{title}</span>
        </FallbackPicture>
      }
      caption={
        <span className="bp-card-facts justify-start">
          {game?.systemCode && <span className="bp-chip">{game.systemCode}</span>}
          {game?.year}
        </span>
      }
      onOpen={() => onClick?.(userGame)}
    />
  )
})
