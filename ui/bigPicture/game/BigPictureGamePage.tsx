import { Heart, Library, Play } from 'lucide-react'
import { useCallback, useDeferredValue, useEffect, useLayoutEffect, useRef } from 'react'
import { useSearchParams } from 'react-router'
import { CollectionType } from '../../../common/enumerations'
import type { Game } from '../../../common/records'
import { useFavoritesStore } from '../../game/FavoritesStore'
import { useNeighboursLoad } from '../../gamePage/layout/GameNavArrows'
import { relatedGamesLoader } from '../../gamePage/related/relatedGames'
import { useGamePageLoad } from '../../gamePage/useGamePageLoad'
import type { InputAction } from '../../input/InputBus'
import { Spinner } from '../../kit/Spinner'
import { navButtonsUsageRecord } from '../../state/achievements/usageEvents'
import { bigPictureGameHref } from '../../state/bigPicture/BigPictureRoutes'
import { useBigPictureStore } from '../../state/bigPicture/BigPictureStore'
import { useReturnNavigate } from '../../state/bigPicture/useReturnNavigate'
import { type NavDirection, useGameDetailsStore } from '../../state/gameDetails/GameDetailsStore'
import { useLoaded } from '../../state/loader/useLoaded'
import { useNavHistoryStore } from '../../state/navigation/NavHistoryStore'
import { usePageExists } from '../../state/navigation/usePageExists'
import { BigPictureMessage } from '../kit/BigPictureMessage'
import { ControllerHintBar } from '../kit/ControllerHintBar'
import { gridMoves, isGridMove } from '../kit/useGridNavigation'
import { useLiveState } from '../kit/useLiveState'
import { useScreenInput } from '../kit/useScreenInput'
import { scrollTopFor, useSmoothScroll } from '../kit/useSmoothScroll'
import { GameActionButton } from './GameActionButton'
import { GameFactsRow } from './GameFactsRow'
import { heroBackgroundUrl } from './heroBackgroundUrl'
import { RELATED_COLUMNS, type RelatedGame, RelatedGames } from './RelatedGames'
import { useGamePlayPress } from './useGamePlayPress'
import { useShownGame } from './useShownGame'
import './gamePage.css'

const NO_GAMES: RelatedGame[] = []
const RELATED_PAGE = 3 * RELATED_COLUMNS

interface Place {
  zone: 'actions' | 'related'
  action: number
  related: number
}
const PLACE_FIRST: Place = { zone: 'actions', action: 0, related: 0 }

/** One game, as large as the television. Its buttons have the focus, or one of the related games below them. */
export function BigPictureGamePage() {
  const [query] = useSearchParams()
  const shown = useShownGame()
  const { gameId, relatedShow, back } = shown
  const { game, error, retry, transitionClass } = useGamePageLoad(gameId)
  const userGame = useGameDetailsStore((state) => state.userGame)
  const [place, placeSet, placeGet] = useLiveState(PLACE_FIRST)
  const columnRef = useRef<HTMLDivElement>(null)
  const scrollTo = useSmoothScroll(columnRef)

  const isCurrent = game?.id === gameId
  // The system of the address is that of the game which the page was opened for.
  const systemCode = isCurrent ? game?.systemCode : gameId === query.get('id') ? query.get('code') : undefined
  useNeighboursLoad(gameId ?? undefined, systemCode ?? undefined)
  const related = useLoaded(relatedGamesLoader, gameId)
  const relatedGames = useDeferredValue((related.value as RelatedGame[] | undefined) ?? NO_GAMES)

  // biome-ignore lint/correctness/useExhaustiveDependencies: every other game begins at its first button.
  useLayoutEffect(() => {
    placeSet(PLACE_FIRST)
    if (columnRef.current) columnRef.current.scrollTop = 0
  }, [gameId, placeSet])

  const { actions, picker } = useGameActions(isCurrent ? game : null)

  const stepTo = (direction: NavDirection) => {
    const { prevGameId, nextGameId, isLoadingNav, setNavDirection } = useGameDetailsStore.getState()
    const neighbourId = direction === 'prev' ? prevGameId : nextGameId
    if (!query.get('code') || !neighbourId || isLoadingNav) return
    navButtonsUsageRecord()
    setNavDirection(direction)
    useNavHistoryStore.getState().setAnchorGameId(neighbourId)
    shown.gameIdSet(neighbourId)
  }
  const relatedOpen = useCallback(
    (chosen: RelatedGame) => relatedShow(chosen.id, systemCode ?? ''),
    [relatedShow, systemCode],
  )

  const relatedAction = (action: InputAction) => {
    const { related } = placeGet()
    const relatedSet = (index: number) => placeSet({ ...placeGet(), related: index })
    const last = relatedGames.length - 1
    if (isGridMove(action)) {
      const next = gridMoves(RELATED_COLUMNS, relatedGames.length)[action](related)
      if (next >= 0) relatedSet(next)
      else if (action === 'moveUp') placeSet({ ...placeGet(), zone: 'actions' })
    } else if (action === 'tabPrev') relatedSet(Math.max(0, related - RELATED_PAGE))
    else if (action === 'tabNext') relatedSet(Math.min(last, related + RELATED_PAGE))
    else if (action === 'confirm' && relatedGames[related]) relatedOpen(relatedGames[related])
    else if (action === 'back') placeSet({ ...placeGet(), zone: 'actions' })
  }
  const buttonsAction = (action: InputAction) => {
    const { action: at } = placeGet()
    const actionSet = (index: number) => placeSet({ ...placeGet(), action: index })
    if (action === 'moveLeft') actionSet(Math.max(0, at - 1))
    else if (action === 'moveRight') actionSet(Math.min(actions.length - 1, at + 1))
    else if (action === 'moveDown' && relatedGames.length > 0) placeSet({ ...placeGet(), zone: 'related' })
    else if (action === 'confirm') {
      if (error !== null) retry()
      else actions[at]?.press()
    } else if (action === 'back') back()
  }
  useScreenInput((action) => {
    if (action === 'menu') useBigPictureStore.getState().openBigPictureMenu()
    else if (action === 'pagePrev') stepTo('prev')
    else if (action === 'pageNext') stepTo('next')
    else if (action === 'returnToAnchor') shown.anchorReturn()
    else if (placeGet().zone === 'related') relatedAction(action)
    else buttonsAction(action)
    return true
  })

  useEffect(() => {
    const column = columnRef.current
    if (!column) return
    if (place.zone === 'actions') return scrollTo(0)
    const card = column.querySelectorAll<HTMLElement>('.bp-related > *')[place.related]
    const section = column.querySelector<HTMLElement>('[data-related]')
    if (!card || !section) return
    const top = card.getBoundingClientRect().top - column.getBoundingClientRect().top + column.scrollTop
    // From the first row on, the heading stands above the cards.
    scrollTo(
      place.related < RELATED_COLUMNS ? section.offsetTop - 20 : scrollTopFor(column, top, top + card.offsetHeight, 20),
    )
  }, [place, scrollTo])

  const isFailed = error !== null && !game
  return (
    <>
      {game ? (
        <div ref={columnRef} className="bp-game">
          <div className={transitionClass}>
            <GameHero game={game} backgroundUrl={heroBackgroundUrl(game, userGame)}>
              <GameFactsRow game={game} userGame={userGame} />
              {game.description && <p className="bp-game-description">{game.description}</p>}
              <div className="bp-actions">
                {actions.map((action, at) => (
                  <GameActionButton
                    key={action.id}
                    {...action}
                    isFocused={place.zone === 'actions' && at === place.action}
                    onPress={action.press}
                  />
                ))}
                {actions.length === 1 && <span className="text-hint">No game file found</span>}
              </div>
            </GameHero>
            <div data-related className="relative">
              <RelatedGames
                games={relatedGames}
                isLoading={related.isLoading && !related.value}
                highlightedIndex={place.zone === 'related' ? place.related : -1}
                onGameSelect={relatedOpen}
              />
            </div>
          </div>
        </div>
      ) : isFailed ? (
        <BigPictureMessage isFailure title="This game cannot be shown" text={error} />
      ) : (
        <Spinner isLate size={48} className="flex-1" />
      )}
      {picker}
      <ControllerHintBar gameDetailsMode />
    </>
  )
}

interface GameHeroProps {
  game: Game
  backgroundUrl: string | null
  children: React.ReactNode
}

const GameHero = ({ game, backgroundUrl, children }: GameHeroProps) => (
  <section className="bp-hero">
    {backgroundUrl && <img key={backgroundUrl} className="bp-hero-picture" src={backgroundUrl} alt="" />}
    <div className="bp-hero-content">
      {game.title && <h1 className="bp-game-title">{game.title}</h1>}
      {children}
    </div>
  </section>
)

/** The buttons of the page, from left to right. */
function useGameActions(game: Game | null) {
  const userGame = useGameDetailsStore((state) => state.userGame)
  const { hasFiles, isGamePlaying, press: play, picker } = useGamePlayPress(game && userGame)
  const { favorites, pending, loadFavoriteStatus, toggleFavorite } = useFavoritesStore()
  const returnNavigate = useReturnNavigate()
  const [query] = useSearchParams()
  const pageExists = usePageExists()
  const gameId = game?.id
  useEffect(() => {
    if (gameId) void loadFavoriteStatus(gameId)
  }, [gameId, loadFavoriteStatus])

  const isFavorite = Boolean(gameId && favorites[gameId])
  const collections = pageExists('/bigPicture/collections') ? (game?.collections ?? []) : []
  const collection = collections.find(({ type }) => type === CollectionType.COLLECTION) ?? collections[0]
  const actions = [
    {
      id: 'play',
      isShown: hasFiles,
      label: isGamePlaying ? 'Game in progress...' : 'Play',
      icon: !isGamePlaying && <Play size={24} className="fill-current" aria-hidden />,
      isMain: true,
      press: play,
    },
    {
      id: 'favorite',
      isShown: true,
      label: isFavorite ? 'Favorited' : 'Favorite',
      icon: <Heart size={24} className={isFavorite ? 'fill-current text-accent' : ''} aria-hidden />,
      isPressed: isFavorite,
      isBusy: !gameId || Boolean(pending[gameId]),
      press: () => void (gameId && toggleFavorite(gameId)),
    },
    {
      id: 'collection',
      isShown: Boolean(collection),
      label: `${collection?.name} Collection`,
      icon: <Library size={24} aria-hidden />,
      press: () =>
        returnNavigate(
          `/bigPicture/collections?collectionId=${collection?.id}`,
          bigPictureGameHref({ id: gameId ?? '', code: game?.systemCode ?? '', gi: query.get('gi') }),
        ),
    },
  ]
  return { actions: actions.filter(({ isShown }) => isShown), picker }
}
