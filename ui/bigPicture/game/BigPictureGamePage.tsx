import { useCallback, useDeferredValue, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react'
import { useSearchParams } from 'react-router'
import { countText } from '../../../common/countText'
import type { Game } from '../../../common/records'
import { BigPictureMessage } from '../../bigPictureKit/BigPictureMessage'
import { ControllerHintBar } from '../../bigPictureKit/ControllerHintBar'
import { gridMoves, isGridMove } from '../../bigPictureKit/useGridNavigation'
import { useLiveState } from '../../bigPictureKit/useLiveState'
import { useScreenInput } from '../../bigPictureKit/useScreenInput'
import { scrollTopFor, topWithin, useSmoothScroll } from '../../bigPictureKit/useSmoothScroll'
import { useNeighboursLoad } from '../../gamePage/layout/GameNavArrows'
import { relatedGamesLoader } from '../../gamePage/related/relatedGames'
import { useGamePageLoad } from '../../gamePage/useGamePageLoad'
import type { InputAction } from '../../input/InputBus'
import { Spinner } from '../../kit/Spinner'
import { navButtonsUsageRecord } from '../../state/achievements/usageEvents'
import { useBigPictureStore } from '../../state/bigPicture/BigPictureStore'
import { type NavDirection, useGameDetailsStore } from '../../state/gameDetails/GameDetailsStore'
import { dropLoneSecondaryTrailer } from '../../state/gameDetails/trailerPrefetch'
import { useLoaded } from '../../state/loader/useLoaded'
import { useNavHistoryStore } from '../../state/navigation/NavHistoryStore'
import { GameAchievementsModal } from './GameAchievementsModal'
import { GameActionButton } from './GameActionButton'
import { GameFactsRow } from './GameFactsRow'
import { GameMediaStrip } from './GameMediaStrip'
import { GameMediaViewer } from './GameMediaViewer'
import { GameSoundtrackModal } from './GameSoundtrackModal'
import { heroBackgroundUrl } from './heroBackgroundUrl'
import { RELATED_COLUMNS, type RelatedGame, RelatedGames } from './RelatedGames'
import { useGameActions } from './useGameActions'
import { useShownGame } from './useShownGame'
import './gamePage.css'

const NO_GAMES: RelatedGame[] = []
const RELATED_PAGE = 3 * RELATED_COLUMNS
const MEDIA_PAGE = 5

type GameDialog = { kind: 'soundtracks' | 'achievements' } | { kind: 'media'; index: number }

interface Place {
  zone: 'actions' | 'related'
  /** A button or media item, which keeps the focus when others appear before it. Null for the first one. */
  actionId: string | null
  related: number
}
const PLACE_FIRST: Place = { zone: 'actions', actionId: null, related: 0 }

/** One game, as large as the television. Its buttons have the focus, or one of the related games below them. */
export function BigPictureGamePage() {
  const [query] = useSearchParams()
  const shown = useShownGame()
  const { gameId, relatedShow, back } = shown
  const { game: gameLoaded, error, retry, transitionClass } = useGamePageLoad(gameId)
  const userGameLoaded = useGameDetailsStore((state) => state.userGame)
  const albums = useGameDetailsStore((state) => state.albums)
  const [place, placeSet, placeGet] = useLiveState(PLACE_FIRST)
  const columnRef = useRef<HTMLDivElement>(null)
  const scrollTo = useSmoothScroll(columnRef)

  const isCurrent = gameLoaded?.id === gameId
  // What the card of a related game tells about it is shown until the service has answered for that game.
  const [relatedChosen, setRelatedChosen] = useState<RelatedGame | null>(null)
  const gameKnown = !isCurrent && relatedChosen?.id === gameId ? relatedChosen : null
  const game = gameKnown ?? gameLoaded
  const userGame = gameKnown ? (gameKnown.userGame ?? null) : userGameLoaded
  // The system of the address is that of the game which the page was opened for.
  const systemCode = isCurrent ? game?.systemCode : gameId === query.get('id') ? query.get('code') : undefined
  useNeighboursLoad(gameId ?? undefined, systemCode ?? undefined)
  const related = useLoaded(relatedGamesLoader, gameId)
  const relatedGames = useDeferredValue((related.value as RelatedGame[] | undefined) ?? NO_GAMES)

  // biome-ignore lint/correctness/useExhaustiveDependencies: every other game begins at its first button.
  useLayoutEffect(() => {
    placeSet(PLACE_FIRST)
    setDialog(null)
    if (columnRef.current) columnRef.current.scrollTop = 0
  }, [gameId, placeSet])

  const [dialog, setDialog] = useState<GameDialog | null>(null)
  const dialogClose = () => setDialog(null)
  const media = useMemo(() => dropLoneSecondaryTrailer(game?.filteredAssets), [game])
  const { actions, picker } = useGameActions(isCurrent ? game : null, () => setDialog({ kind: 'soundtracks' }))
  const raGameId = isCurrent && game?.hasRetroachievements ? Number(game.idRa) || null : null
  const soundtracks = actions.find(({ id }) => id === 'soundtracks')
  const play = actions.find(({ id }) => id === 'play')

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
    (chosen: RelatedGame) => {
      setRelatedChosen(chosen)
      relatedShow(chosen.id, systemCode ?? '')
    },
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
  /** The buttons, and after them the media. Nothing can be selected until the game is there. */
  const actionIds = isCurrent ? [...actions, ...media].map(({ id }) => id) : []
  const actionIndexOf = ({ actionId }: Place) => Math.max(0, actionId === null ? 0 : actionIds.indexOf(actionId))
  const actionIndex = actionIndexOf(place)
  const buttonsAction = (action: InputAction) => {
    const at = actionIndexOf(placeGet())
    const isOnMedia = at >= actions.length
    const step = (by: number, first = 0) => {
      const index = Math.max(first, Math.min(actionIds.length - 1, at + by))
      const actionId = actionIds[index]
      if (index !== at && actionId) placeSet({ ...placeGet(), actionId })
    }
    if (action === 'moveLeft') step(-1)
    else if (action === 'moveRight') step(1)
    else if (action === 'tabPrev' && isOnMedia) step(-MEDIA_PAGE, actions.length)
    else if (action === 'tabNext' && isOnMedia) step(MEDIA_PAGE)
    else if (action === 'moveDown' && relatedGames.length > 0) placeSet({ ...placeGet(), zone: 'related' })
    else if (action === 'confirm') {
      if (error !== null) retry()
      else if (!isOnMedia) actions[at]?.press()
      else if (isCurrent) setDialog({ kind: 'media', index: at - actions.length })
    } else if (action === 'back') back()
  }
  useScreenInput((action) => {
    if (action === 'menu') useBigPictureStore.getState().openBigPictureMenu(shown.placeHref())
    else if (action === 'pagePrev') stepTo('prev')
    else if (action === 'pageNext') stepTo('next')
    else if (action === 'returnToAnchor') shown.anchorReturn()
    else if (action === 'sortOpen') raGameId && setDialog({ kind: 'achievements' })
    else if (action === 'filterOpen') soundtracks?.press()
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
    const top = topWithin(column, card)
    // For a card in the first row, the section's heading stays in view as well.
    scrollTo(
      place.related < RELATED_COLUMNS ? section.offsetTop - 20 : scrollTopFor(column, top, top + card.offsetHeight, 20),
    )
  }, [place, scrollTo])

  const isFailed = error !== null && !isCurrent
  return (
    <>
      {game && !isFailed ? (
        <div ref={columnRef} className="bp-game">
          <div className={transitionClass}>
            <GameHero
              game={game}
              backgroundUrl={heroBackgroundUrl(game, userGame)}
              media={
                media.length > 0 && (
                  <div className="bp-hero-media">
                    <p>
                      <b className="text-bright">Media</b>
                      {`${countText(game.numVideoTrailers ?? 0, 'video')} · ${countText(game.numScreenshots ?? media.length, 'screen')}`}
                    </p>
                    <GameMediaStrip
                      systemCode={game.systemCode}
                      media={media}
                      selectedIndex={isCurrent && place.zone === 'actions' ? actionIndex - actions.length : -1}
                      onSelect={(index) => setDialog({ kind: 'media', index })}
                    />
                  </div>
                )
              }
            >
              <GameFactsRow game={game} userGame={userGame} />
              {game.description && <p className="bp-game-description">{game.description}</p>}
              <div className="bp-actions">
                {!isCurrent && <Spinner isLate size={40} />}
                {actions.map((action, at) => (
                  <GameActionButton
                    key={action.id}
                    {...action}
                    isFocused={place.zone === 'actions' && at === actionIndex}
                    onPress={action.press}
                  />
                ))}
                {isCurrent && actions.length === 1 && <span className="text-hint">No game file found</span>}
              </div>
            </GameHero>
            <div data-related className="relative">
              <RelatedGames
                games={relatedGames}
                // `relatedGames` follows the loader's value with a deferred render, so placeholders stay until both agree.
                isLoading={related.error === undefined && related.value !== relatedGames && related.value?.length !== 0}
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
      {game && dialog?.kind === 'media' && (
        <GameMediaViewer media={media} startIndex={dialog.index} onClose={dialogClose} />
      )}
      {game && dialog?.kind === 'soundtracks' && (
        <GameSoundtrackModal game={game} albums={albums} onClose={dialogClose} />
      )}
      {game && raGameId && dialog?.kind === 'achievements' && (
        <GameAchievementsModal game={game} raGameId={raGameId} onPlay={play?.press} onClose={dialogClose} />
      )}
      <ControllerHintBar
        gameDetailsMode
        showAchievements={raGameId !== null}
        showMusic={soundtracks !== undefined}
        confirmLabel={isFailed ? 'Try again' : undefined}
      />
    </>
  )
}

interface GameHeroProps {
  game: Game
  backgroundUrl: string | null
  /** At the right. */
  media: React.ReactNode
  children: React.ReactNode
}

const GameHero = ({ game, backgroundUrl, media, children }: GameHeroProps) => (
  <section className="bp-hero">
    {backgroundUrl && <img key={backgroundUrl} className="bp-hero-picture" src={backgroundUrl} alt="" />}
    <div className="bp-hero-content">
      {game.title && <h1 className="bp-game-title">{game.title}</h1>}
      {children}
    </div>
    {media}
  </section>
)
