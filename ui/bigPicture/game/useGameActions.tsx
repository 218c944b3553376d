/*
 * Builds the page's buttons from the game, its stores and the address, each with its label, icon,
 * state and press handler. Starting the game is left to useGamePlayPress; its picker is passed
 * through, and the caller has to render it for the choice of version to appear.
 */
import { Heart, Library, Music, Play } from 'lucide-react'
import { useEffect } from 'react'
import { useSearchParams } from 'react-router'
import { CollectionType } from '../../../common/enumerations'
import type { Game } from '../../../common/records'
import { useFavoritesStore } from '../../game/FavoritesStore'
import { bigPictureGameHref } from '../../state/bigPicture/BigPictureRoutes'
import { useReturnNavigate } from '../../state/bigPicture/useReturnNavigate'
import { useGameDetailsStore } from '../../state/gameDetails/GameDetailsStore'
import { useGamePlayPress } from './useGamePlayPress'

/** The buttons of the page, from left to right. None until the game is there. */
export function useGameActions(game: Game | null, soundtracksOpen: () => void) {
  const userGame = useGameDetailsStore((state) => state.userGame)
  // Without a game, null goes in, so a user game still in the store does not count.
  const { hasFiles, isGamePlaying, press: play, picker } = useGamePlayPress(game && userGame)
  const { favorites, pending, loadFavoriteStatus, toggleFavorite } = useFavoritesStore()
  const returnNavigate = useReturnNavigate()
  const [query] = useSearchParams()
  const hasAlbums = useGameDetailsStore((state) => state.albums.length > 0)
  const gameId = game?.id
  // Depends on the id and not on the game object, so a new object for the same game does not load
  // the status again.
  useEffect(() => {
    if (gameId) void loadFavoriteStatus(gameId)
  }, [gameId, loadFavoriteStatus])

  const isFavorite = Boolean(gameId && favorites[gameId])
  const collections = game?.collections ?? []
  // One of type COLLECTION goes before the others, wherever it stands in the list. With no
  // collections this is undefined, and the button is hidden.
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
      isBusy: Boolean(gameId && pending[gameId]),
      press: () => void (gameId && toggleFavorite(gameId)),
    },
    {
      id: 'soundtracks',
      isShown: hasAlbums,
      label: 'Soundtracks',
      icon: <Music size={24} aria-hidden />,
      press: soundtracksOpen,
    },
    {
      id: 'collection',
      isShown: Boolean(collection),
      label: `${collection?.name} Collection`,
      icon: <Library size={24} aria-hidden />,
      // The second address is the way back. It takes id and system from the shown game, and just
      // "gi" from the query.
      press: () =>
        returnNavigate(
          `/bigPicture/collections?collectionId=${collection?.id}`,
          bigPictureGameHref({ id: gameId ?? '', code: game?.systemCode ?? '', gi: query.get('gi') }),
        ),
    },
  ]
  // Hidden entries are built too, even with a label such as "undefined Collection"; this filter
  // keeps them off the page.
  return { actions: game ? actions.filter(({ isShown }) => isShown) : [], picker }
}
