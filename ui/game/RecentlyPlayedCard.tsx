/*
 * Draws one recently played game as a CoverCard, with its logo or title over the picture and a
 * caption below. Opening the card navigates to the game's page. The optional menu lives in the
 * shared context menu provider, so the card keeps no open state of its own and compares trigger
 * refs instead.
 */
import { EllipsisVertical } from 'lucide-react'
import { useMemo, useRef } from 'react'
import type { Id, UserGame } from '../../common/records'
import { IconButton } from '../kit/buttons/IconButton'
import { useContextMenu } from '../kit/ContextMenuProvider'
import { CoverCard } from '../kit/covers/CoverCard'
import { FallbackPicture } from '../kit/covers/FallbackPicture'
import { MenuRows } from '../kit/menu/MenuRows'
import { useHistoryNavigate } from '../state/navigation/useHistoryNavigate'
import { bannerOverlayLogoUrl, gameBannerCandidates } from './GameAssetSelect'
import { gamePageUrl } from './gamePageUrl'

/**
 * `height` counts only together with `width`: a width of 300 alone gives the ratio 300/168, while
 * a height alone is ignored and the ratio stays 4/3.
 */
interface RecentlyPlayedCardProps {
  userGame: UserGame
  /** In pixels. Without it the card fills its place, and its picture is 4:3. */
  width?: number
  /** Of the picture, for a card of a fixed width. */
  height?: number
  className?: string
  /** Without it the card has no menu. */
  onRemoveFromRecentlyPlayed?: (gameId: Id) => void
}

/** The card of a recently played game: a wide picture, with system, year and description below it. */
export function RecentlyPlayedCard({
  userGame,
  width,
  height = 168,
  className,
  onRemoveFromRecentlyPlayed,
}: RecentlyPlayedCardProps) {
  const { navigate } = useHistoryNavigate()
  const { game, gameId } = userGame
  // Memoised so that the list of candidates stays the same object until the game changes.
  const banners = useMemo(() => gameBannerCandidates(game), [game])
  const title = game?.title || 'Unknown Game'
  const logoUrl = bannerOverlayLogoUrl(userGame)
  return (
    <CoverCard
      className={`recent-card ${className ?? ''}`}
      picture={banners}
      title={title}
      width={width}
      aspectRatio={width ? `${width}/${height}` : '4/3'}
      placeholder={null}
      over={
        <FallbackPicture url={logoUrl} className="recent-card-logo" alt={title}>
          <span className="line-clamp-2">{title}</span>
        </FallbackPicture>
      }
      caption={
        <span className="recent-card-caption">
          <span className="flex items-center gap-2">
            {game?.systemCode && <span className="recent-card-chip">{game.systemCode}</span>}
            {game?.year}
          </span>
          {game?.description && <span className="line-clamp-2">{game.description}</span>}
        </span>
      }
      overlay={
        onRemoveFromRecentlyPlayed &&
        gameId && <RecentlyPlayedMenu title={title} onRemove={() => onRemoveFromRecentlyPlayed(gameId)} />
      }
      onOpen={() => {
        // A null gameId becomes undefined here. When no address comes back, opening the card does
        // nothing.
        const url = gamePageUrl({ id: gameId ?? undefined, systemCode: game?.systemCode })
        if (url) navigate(url)
      }}
    />
  )
}

function RecentlyPlayedMenu({ title, onRemove }: { title: string; onRemove: () => void }) {
  const menu = useContextMenu()
  const triggerRef = useRef<HTMLButtonElement>(null)
  // The provider holds one trigger ref, so comparing it with this card's own tells whether the
  // open menu belongs to this card or to another.
  const isOpen = menu?.contextMenuTriggerRef === triggerRef
  const rowSelect = () => {
    // The menu closes first, because onRemove may take this card and its trigger off the screen.
    menu?.contextMenuClose()
    onRemove()
  }
  const toggle = () => {
    // When isOpen is true `menu` cannot be missing, which is why this call needs no `?.`.
    if (isOpen) menu.contextMenuClose()
    else
      menu?.contextMenuOpen(
        triggerRef,
        <MenuRows rows={[{ label: 'Remove from Recently Played', onSelect: rowSelect }]} />,
        null,
        { placement: 'bottom-end' },
      )
  }
  return (
    <IconButton
      ref={triggerRef}
      look="cover"
      label={`Actions for ${title}`}
      className="absolute top-2 right-2"
      isActive={isOpen}
      aria-expanded={isOpen}
      onClick={toggle}
    >
      <EllipsisVertical size={18} aria-hidden />
    </IconButton>
  )
}
