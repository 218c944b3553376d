/*
 * Shows one game as a cover card that leads to its page and carries the star and the action menu.
 * The open state of the menu lives here because two things change it: the overlay's own buttons
 * and a right click on the cover.
 */
import { memo, useEffect, useState } from 'react'
import type { UserGame } from '../../../common/records'
import { useFavoritesStore } from '../../game/FavoritesStore'
import { userGameCoverUrl } from '../../game/GameAssetSelect'
import { gamePageUrl } from '../../game/gamePageUrl'
import { userGameDisplayTitle } from '../../game/gameTitles'
import { CoverCard } from '../../kit/covers/CoverCard'
import { useNavHistoryStore } from '../../state/navigation/NavHistoryStore'
import { useHistoryNavigate } from '../../state/navigation/useHistoryNavigate'
import { GameCardActions, type GameCardHandlers, type OpenParts } from './GameCardActions'

/**
 * The card is memoized and hands the handlers on as they are. They need to keep their identity
 * between renders of the parent, or each card renders again with it.
 */
interface LibraryGameCardProps extends GameCardHandlers {
  userGame: UserGame
  aspectRatio?: string
  /** False while a list of all favourites is on its way, which spares a request for every card. */
  canAskFavorite?: boolean
}

/** A game of the library, with what the player can do with it. */
export const LibraryGameCard = memo(function LibraryGameCard({
  userGame,
  aspectRatio,
  canAskFavorite = true,
  ...handlers
}: LibraryGameCardProps) {
  const { gameId, systemCode, game } = userGame
  const { navigate } = useHistoryNavigate()
  const [open, setOpen] = useState<OpenParts>({ menu: false, picker: false })

  useEffect(() => {
    // Runs again once `canAskFavorite` turns true, so a card mounted too early still asks later.
    if (canAskFavorite && gameId) void useFavoritesStore.getState().loadFavoriteStatus(gameId)
  }, [canAskFavorite, gameId])

  const onOpen = () => {
    const url = gamePageUrl({ id: gameId, systemCode })
    // Without an address for the game a click does nothing, and no anchor is set.
    if (!url) return
    useNavHistoryStore.getState().setAnchorGameId(gameId)
    navigate(url)
  }
  return (
    <CoverCard
      picture={userGameCoverUrl(userGame)}
      title={userGameDisplayTitle(game, userGame)}
      aspectRatio={aspectRatio}
      onOpen={onOpen}
      onContextMenu={(event) => {
        event.preventDefault()
        // A right click opens the picker along with the menu, whereas the menu button opens the
        // menu alone.
        setOpen({ menu: true, picker: true })
      }}
      overlay={gameId && <GameCardActions userGame={userGame} open={open} onOpenChange={setOpen} {...handlers} />}
    />
  )
})
