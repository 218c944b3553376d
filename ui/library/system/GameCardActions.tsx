/*
 * Lays a favourite star and a menu of actions over the cover of a game. Whether the menu and the
 * collection picker are open is held by the parent, which can thus open them too, and each change
 * goes back to it through `onOpenChange`. The star works on the favourites store directly. Apart
 * from the collection entry, the menu entries come from a table and call handlers that the parent
 * passed in.
 */
import {
  EllipsisVertical,
  FolderPlus,
  ImageUp,
  Link,
  type LucideIcon,
  Pencil,
  Sparkles,
  Star,
  Unlink,
} from 'lucide-react'
import { type ReactNode, type Ref, useRef } from 'react'
import { countText } from '../../../common/countText'
import type { UserGame } from '../../../common/records'
import { favoriteStarLabel, useFavoritesStore } from '../../game/FavoritesStore'
import { userGameCoverUrl } from '../../game/GameAssetSelect'
import { userGameDisplayTitle } from '../../game/gameTitles'
import { isFocusSteered } from '../../input/focusSteering'
import { useTopLayer } from '../../input/useTopLayer'
import { IconButton } from '../../kit/buttons/IconButton'
import { useMenuFocus } from '../../kit/menu/useMenuFocus'
import { Tooltip } from '../../kit/Tooltip'
import { countCollectionsWithGame } from '../../state/collections/collectionRecords'
import { CollectionPickerPopover } from '../userCollections/CollectionPickerPopover'
import { useUserCollectionsStore } from '../userCollections/UserCollectionsStore'

/**
 * Replaced as a whole, so each change has to settle both flags. Closing the picker leaves the menu
 * as it was, while the menu button closes the two together.
 */
export interface OpenParts {
  menu: boolean
  picker: boolean
}

type GameAction = (userGame: UserGame) => void

/** What is done with a card's game outside the card. What has no handler is not offered. */
export interface GameCardHandlers {
  onEditLibraryEntry?: GameAction
  onEditAssets?: GameAction
  onMatchCatalog?: GameAction
  onUnmatchCatalog?: GameAction
  onCoverModify?: GameAction
}

interface GameCardActionsProps extends GameCardHandlers {
  userGame: UserGame
  open: OpenParts
  onOpenChange: (open: OpenParts) => void
}

/**
 * The menu lists these in this order below "Add to collection", which stands apart because it
 * opens the picker here instead of calling a handler. An entry without a tooltip shows its label
 * as one.
 */
const ENTRIES: { handler: keyof GameCardHandlers; icon: LucideIcon; label: string; tooltip?: string }[] = [
  { handler: 'onEditLibraryEntry', icon: Pencil, label: 'Edit library entry', tooltip: 'Edit game info' },
  {
    handler: 'onEditAssets',
    icon: ImageUp,
    label: 'Open asset picker',
    tooltip: 'Pick new cover from gallery or upload your own',
  },
  { handler: 'onMatchCatalog', icon: Link, label: 'Match to catalog' },
  { handler: 'onUnmatchCatalog', icon: Unlink, label: 'Unmatch from catalog' },
  {
    handler: 'onCoverModify',
    icon: Sparkles,
    label: 'Open AI cover panel',
    tooltip: 'Modify current cover with AI',
  },
]

const CLOSED: OpenParts = { menu: false, picker: false }

/** What stands over the cover of a game: its star, and a menu of what can be done with the game. */
export function GameCardActions({ userGame, open, onOpenChange, ...handlers }: GameCardActionsProps) {
  const { gameId, game } = userGame
  const title = userGameDisplayTitle(game, userGame)
  const ref = useRef<HTMLDivElement>(null)
  const actionsRef = useRef<HTMLButtonElement>(null)
  const pickerEntryRef = useRef<HTMLButtonElement>(null)
  // The selector yields a number, so a change to the collections that leaves this game's count
  // alone gives an equal value and no reason to render the card again.
  const collectionsCount = useUserCollectionsStore(({ collections }) => countCollectionsWithGame(collections, gameId))
  const isOpen = open.menu || open.picker
  // One layer for menu and picker: leaving it closes both, whichever of them is open.
  useTopLayer([ref], isOpen, () => onOpenChange(CLOSED))

  // The frame spans the cover but lets the pointer through to the card beneath, and only the
  // buttons in it take clicks. Without this the overlay would keep the card from being opened.
  return (
    <div
      ref={ref}
      className="pointer-events-none absolute inset-2 flex items-start justify-between [&_button]:pointer-events-auto"
      data-menu-open={open.menu || undefined}
    >
      <FavoriteStar gameId={gameId} title={title} />
      <div className="flex flex-col gap-1.5">
        <IconButton
          ref={actionsRef}
          look="cover"
          label={
            collectionsCount > 0
              ? `Actions for ${title}, in ${countText(collectionsCount, 'collection')}`
              : `Actions for ${title}`
          }
          title="Actions"
          aria-expanded={isOpen}
          isActive={collectionsCount > 0 || isOpen}
          count={collectionsCount}
          onClick={() => onOpenChange(open.menu ? CLOSED : { menu: true, picker: false })}
        >
          <EllipsisVertical aria-hidden />
        </IconButton>
        {open.menu && (
          <CardMenu>
            <MenuEntry
              ref={pickerEntryRef}
              icon={FolderPlus}
              label="Add to collection"
              isExpanded={open.picker}
              onClick={() => onOpenChange({ menu: true, picker: !open.picker })}
            />
            {ENTRIES.map(({ handler, ...entry }) => {
              const onChoose = handlers[handler]
              // An entry is left out for want of a handler, and the AI cover entry also for want
              // of a picture to modify. With handlers for editing the entry and for the AI cover,
              // a game without a cover shows the edit entry alone.
              if (!onChoose || (handler === 'onCoverModify' && !userGameCoverUrl(userGame))) return null
              return (
                <MenuEntry
                  key={handler}
                  {...entry}
                  onClick={() => {
                    // The menu entry is removed with its menu, and a dialog gives the focus back to what had it before.
                    if (isFocusSteered()) actionsRef.current?.focus({ focusVisible: true } as FocusOptions)
                    // Closes before the handler runs, so that the menu does not stay open behind a
                    // dialog the handler may bring up.
                    onOpenChange(CLOSED)
                    onChoose(userGame)
                  }}
                />
              )
            })}
          </CardMenu>
        )}
      </div>
      <CollectionPickerPopover
        gameId={gameId}
        game={game}
        isOpen={open.picker}
        onClose={() => onOpenChange({ ...open, picker: false })}
        anchorRef={open.menu ? pickerEntryRef : actionsRef}
      />
    </div>
  )
}

/**
 * A game the store has no entry for counts as neither favourite nor pending. While a change is
 * pending the button is disabled, so a second click cannot toggle the flag again in the meantime.
 */
function FavoriteStar({ gameId, title }: { gameId: string; title: string }) {
  const isFavorite = useFavoritesStore(({ favorites }) => favorites[gameId] ?? false)
  const isPending = useFavoritesStore(({ pending }) => pending[gameId] ?? false)
  return (
    <IconButton
      look="cover"
      label={favoriteStarLabel(title, isFavorite)}
      title={isFavorite ? 'Remove from favorites' : 'Add to favorites'}
      aria-pressed={isFavorite}
      isActive={isFavorite}
      disabled={isPending}
      onClick={() => useFavoritesStore.getState().toggleFavorite(gameId)}
    >
      <Star fill={isFavorite ? 'currentColor' : 'none'} aria-hidden />
    </IconButton>
  )
}

/**
 * Mounted only while the menu is open, which ties the focus handling to the opening and closing of
 * the menu rather than to the life of the card.
 */
function CardMenu({ children }: { children: ReactNode }) {
  const ref = useMenuFocus()
  return (
    <div ref={ref} className="flex flex-col gap-1.5">
      {children}
    </div>
  )
}

interface MenuEntryProps {
  label: string
  /** Where it says more than the label. */
  tooltip?: string
  icon: LucideIcon
  /**
   * Set for the entry that unfolds the picker. The others leave it undefined, as they have nothing
   * to unfold.
   */
  isExpanded?: boolean
  onClick: () => void
  /**
   * Lets the collection picker use the entry as its anchor while the menu is open. With the menu
   * closed the entry does not exist, and the picker is anchored to the menu button.
   */
  ref?: Ref<HTMLButtonElement>
}

/**
 * The hint comes from `Tooltip`, so the button is given no title of its own. Label and hint may
 * differ: the entry labelled "Edit library entry" shows "Edit game info".
 */
const MenuEntry = ({ label, tooltip = label, icon: Icon, isExpanded, onClick, ref }: MenuEntryProps) => (
  <Tooltip label={tooltip} placement="left">
    <IconButton
      ref={ref}
      look="cover"
      label={label}
      title={undefined}
      aria-expanded={isExpanded}
      className="opacity-100"
      onClick={onClick}
    >
      <Icon aria-hidden />
    </IconButton>
  </Tooltip>
)
