/*
 * Draws a section of cover cards for the games it is given, placeholders while they load, and
 * nothing once loading has ended without a game. The highlight and the choice belong to the
 * parent, which passes in an index and is told which game was opened. Section and cards are
 * memoized, so a moving highlight redraws the cards whose flag changes, provided the games and the
 * callback stay the same objects.
 */
import { memo } from 'react'
import type { Game, UserGame } from '../../../common/records'
import { BigPictureSectionTitle } from '../../bigPictureKit/headings'
import { loadingCards } from '../../bigPictureKit/RowTrack'
import { gameCoverUrl, userGameCoverUrl } from '../../game/GameAssetSelect'
import { CoverCard } from '../../kit/covers/CoverCard'

export type RelatedGame = Game & { userGame?: UserGame | null }

export const RELATED_COLUMNS = 7
/**
 * Sets the number of placeholders; the loaded list is not cut to it.
 */
const RELATED_LIMIT = 48

interface RelatedGamesProps {
  games: readonly RelatedGame[]
  isLoading: boolean
  /** -1 while none of them has the focus. */
  highlightedIndex: number
  onGameSelect: (game: RelatedGame) => void
}

/** What the player might like after this game. */
export const RelatedGames = memo(function RelatedGames({
  games,
  isLoading,
  highlightedIndex,
  onGameSelect,
}: RelatedGamesProps) {
  if (!isLoading && games.length === 0) return null
  return (
    <section aria-label="You might also like" className="pb-8">
      <BigPictureSectionTitle title="You might also like" meta="Based on this game" />
      <div className="bp-related">
        {isLoading
          ? loadingCards({ count: RELATED_LIMIT, width: '100%', aspectRatio: '3/4' })
          : games.map((game, index) => (
              <BigPictureCardGameRelated
                key={game.id}
                game={game}
                isHighlighted={index === highlightedIndex}
                onGameSelect={onGameSelect}
              />
            ))}
      </div>
    </section>
  )
})

interface BigPictureCardGameRelatedProps {
  game: RelatedGame
  isHighlighted: boolean
  onGameSelect: (game: RelatedGame) => void
}

/**
 * Takes the callback and the game separately. A closure made per card in the parent would be new
 * on each render and defeat the memo.
 */
const BigPictureCardGameRelated = memo(function BigPictureCardGameRelated({
  game,
  isHighlighted,
  onGameSelect,
}: BigPictureCardGameRelatedProps) {
  return (
    <CoverCard
      className="bp-card"
      aspectRatio="aspect-3/4"
      picture={game.userGame ? userGameCoverUrl(game.userGame) : gameCoverUrl(game)}
      title={game.title}
      isHighlighted={isHighlighted}
      overlay={<span className="bp-chip absolute top-2 left-2">{game.systemCode}</span>}
      onOpen={() => onGameSelect(game)}
    />
  )
})
