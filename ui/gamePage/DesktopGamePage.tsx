import { useDeferredValue, useRef } from 'react'
import { useSearchParams } from 'react-router'
import { AchievementListPanel } from '../achievements/AchievementListPanel'
import { useArrivalFocus } from '../input/useArrivalFocus'
import { ActionButton, PlainButton } from '../kit/ComponentKit'
import { EmptyState } from '../kit/EmptyState'
import { useModal } from '../kit/ModalProvider'
import { PixelPicture } from '../kit/PixelPicture'
import { Skeleton } from '../kit/Skeleton'
import { useBackGo } from '../state/navigation/useBackGo'
import { useAppSettings } from '../state/preferences/AppSettingsProvider'
import { GameInfoTiles } from './card/GameInfoTiles'
import { GameInfoPanel } from './info/GameInfoPanel'
import { MediaCarousel } from './media/MediaCarousel'
import { GameRelatedGamesV2 } from './related/GameRelatedGames'
import { GameRelatedGamesLegacy } from './related/GameRelatedGamesLegacy'
import { useCollectionOrder } from './useCollectionOrder'
import { useGamePageLoad } from './useGamePageLoad'
import './gamePage.css'

const NO_ASSETS: never[] = []

/** The page of one game of the catalogue: its pictures, its facts and the card with the play button. */
export function DesktopGamePage() {
  const gameId = useSearchParams()[0].get('id')
  const { game, isLoading, error, retry, transitionClass } = useGamePageLoad(gameId)
  // Deferred, because the dozens of cards of related games would delay the rest of the page.
  const gameBelow = useDeferredValue(game)
  useCollectionOrder(gameId)
  const { retroAchieveMode, relatedGamesLegacy } = useAppSettings().appSettings
  const RelatedGames = relatedGamesLegacy ? GameRelatedGamesLegacy : GameRelatedGamesV2
  const backGo = useBackGo()
  const { isModalOpen } = useModal()
  const ref = useRef<HTMLDivElement>(null)
  useArrivalFocus(ref, gameId)

  if (game)
    return (
      <div ref={ref} className={`game-page ${transitionClass}`}>
        <div className="game-stage">
          <MediaCarousel
            assets={game.assets ?? NO_ASSETS}
            thumbnailHeight={84}
            thumbnailGap={6}
            isCovered={isModalOpen('gameEdit') || isModalOpen('gameCheats')}
          />
          {retroAchieveMode ? (
            <div className="game-achievements" data-focus-area>
              <AchievementListPanel />
            </div>
          ) : (
            <GameInfoPanel game={game} />
          )}
          <GameInfoTiles />
        </div>
        {gameBelow && <RelatedGames game={gameBelow} gamePageRef={ref} />}
      </div>
    )
  if (isLoading) return <GamePageSkeleton />
  return (
    <EmptyState
      className="h-full"
      picture={<PixelPicture name="cartridge" />}
      title="This game cannot be shown."
      text={error}
      action={
        <div className="flex gap-3">
          {error !== null && <ActionButton onClick={retry}>Try again</ActionButton>}
          <PlainButton onClick={backGo}>Back</PlainButton>
        </div>
      }
    />
  )
}

/** The shape of the page while its game loads, once that takes a while. */
const GamePageSkeleton = () => (
  <div className="game-page game-page-loading" aria-busy>
    <div className="game-stage">
      <div className="game-stage-skeleton">
        <Skeleton className="aspect-video" />
        <Skeleton className="flex-1" />
      </div>
      <Skeleton className="game-info" />
      <Skeleton className="game-card" />
    </div>
  </div>
)
