/*
 * Draws the parts of the library with made-up games: cover cards, shelves, a long grid, small
 * controls with their dialogs, and falling petals. Pictures come from demoCover by number, and the
 * cover cards answer a press with a toast. Each group keeps its own state and shares only the
 * fixed helpers of the module with the others, so one can be changed alone. The menu button gets
 * its menu from the context above it.
 */
import { FolderPlus, Gamepad2, Heart, Pencil, Trash2 } from 'lucide-react'
import { useCallback, useRef, useState } from 'react'
import type { Game, UserGame } from '../../common/records'
import { RecentlyPlayedCard } from '../game/RecentlyPlayedCard'
import { toastSuccess } from '../kit/AppToasts'
import { IconButton } from '../kit/buttons/IconButton'
import { ActionButton, Button, SecondaryButton } from '../kit/ComponentKit'
import { useContextMenu } from '../kit/ContextMenuProvider'
import { CountBadge } from '../kit/CountBadge'
import { CoverCard } from '../kit/covers/CoverCard'
import { CoverGrid } from '../kit/covers/CoverGrid'
import { FallbackPicture } from '../kit/covers/FallbackPicture'
import { ConfirmDialog } from '../kit/dialog/ConfirmDialog'
import { DialogFrame } from '../kit/dialog/DialogFrame'
import { EmptyState } from '../kit/EmptyState'
import { MenuRows } from '../kit/menu/MenuRows'
import { PixelPicture } from '../kit/PixelPicture'
import { PetalShower } from '../kit/petals/PetalShower'
import { Skeleton } from '../kit/Skeleton'
import { HorizontalScrollRow } from '../kit/shelf/HorizontalScrollRow'
import { CollectionTile } from '../library/cards/CollectionTile'
import { demoCover } from './demoCovers'
import { Group } from './Group'

/**
 * Returns a handler rather than showing the toast, so opened('It') can be passed straight to
 * onClick during a render.
 */
const opened = (title: string) => () => toastSuccess(`${title} opens`)

const star = (
  <IconButton look="cover" label="Add to favorites" className="absolute top-2 left-2">
    <Heart size={18} aria-hidden />
  </IconButton>
)

export function Cards() {
  // What the cover cards below have in common. It is spread first, so a later width replaces 160:
  // the sofa row passes 240, which is 160 times its --kit-scale of 1.5. In the last row the second
  // address holds no readable image, to try the icon given as the fallback's child.
  const card = { width: 160, title: 'A game with a long title of its own', onOpen: opened('The game') }
  return (
    <Group title="Cover cards" className="w-full">
      <div className="flex flex-wrap gap-6">
        <CoverCard {...card} picture={demoCover(1)} overlay={star} />
        <CoverCard {...card} picture={demoCover(2)} subtitle="Home computer" badge={<CountBadge count={3} />} />
        <CoverCard {...card} picture={demoCover(3)} isHighlighted />
        <CoverCard {...card} picture={null} />
        <CoverCard {...card} picture={null} isLoading />
        <div className="w-40">
          <CollectionTile collection={{ name: 'Racing by night' }} imageUrl={demoCover(4)} onClick={opened('It')} />
        </div>
        <div className="w-40">
          <CollectionTile collection={{ name: 'Without a picture' }} onClick={opened('It')} />
        </div>
      </div>
      <div className="flex gap-6" style={{ '--kit-scale': 1.5 } as React.CSSProperties}>
        <CoverCard {...card} width={240} picture={demoCover(5)} overlay={star} />
        <CoverCard {...card} width={240} picture={demoCover(6)} subtitle="From a sofa" isHighlighted />
      </div>
      <div className="flex gap-6">
        {[demoCover(7, 64, 64), 'data:image/png,damaged'].map((url) => (
          <span key={url} className="grid size-16 place-items-center overflow-hidden rounded-cover bg-elevated">
            <FallbackPicture url={url}>
              <Gamepad2 size={28} aria-hidden />
            </FallbackPicture>
          </span>
        ))}
      </div>
    </Group>
  )
}

/**
 * Sets only the fields listed here and casts the result, so a card that reads another field finds
 * undefined. The title doubles as id and gameId, which makes them unique per number and lets
 * Shelves remove by gameId. Number 14 gives the year 1994.
 */
const demoUserGame = (number: number): UserGame => {
  const title = `Game number ${number}`
  const description = 'Two friends look for the lighthouse that everybody on the island has forgotten.'
  const game = { title, description, systemCode: 'NES', year: 1980 + number, urlHero: demoCover(number, 640, 360) }
  return { id: title, gameId: title, game: game as Game } as UserGame
}

export function Shelves() {
  // Passed as a function, so the 14 games are built for the first render and not again on later
  // ones.
  const [games, setGames] = useState(() => Array.from({ length: 14 }, (_, at) => demoUserGame(at + 1)))
  // Makes a new array rather than changing the old one, because React compares state by reference.
  // An unknown id removes nothing.
  const onRemove = (gameId: string) => setGames(games.filter((game) => game.gameId !== gameId))
  return (
    <Group title="Shelves" className="w-full">
      <HorizontalScrollRow
        title="Continue Playing"
        itemWidth={252}
        items={games.map((userGame) => ({
          id: userGame.id,
          content: (
            <RecentlyPlayedCard userGame={userGame} width={252} height={168} onRemoveFromRecentlyPlayed={onRemove} />
          ),
        }))}
      />
      <HorizontalScrollRow
        title="Collections"
        itemWidth={170}
        items={Array.from({ length: 24 }, (_, id) => ({
          id,
          content: <CoverCard title={`Game ${id}`} picture={demoCover(id)} onOpen={opened(`Game ${id}`)} />,
        }))}
      />
    </Group>
  )
}

export function CoverGridDemo() {
  const [width, setWidth] = useState(160)
  // Uses only its index and names of the module, so it needs no dependencies and stays the same
  // function while the slider moves. Index 0 shows game number 1.
  const renderCell = useCallback(
    (index: number) => (
      <CoverCard
        title={`Game number ${index + 1}`}
        picture={demoCover(index + 1)}
        overlay={star}
        onOpen={opened(`Game number ${index + 1}`)}
      />
    ),
    [],
  )
  // The cell height follows the width as 7 to 5, plus 24: a width of 160 gives 224 + 24 = 248, and
  // the slider's ends give 136 and 360.
  return (
    <Group title="Cover grid: 10,000 cells" className="w-full">
      <input type="range" min={80} max={240} value={width} onChange={(event) => setWidth(event.target.valueAsNumber)} />
      <div className="h-[640px] rounded-xl bg-deep">
        <CoverGrid count={10_000} cellWidth={width} cellHeight={(width * 7) / 5 + 24} renderCell={renderCell} />
      </div>
    </Group>
  )
}

export function SmallParts() {
  // The two dialogs have a flag each. Confirming and closing both just lower it, so nothing is
  // deleted.
  const [isAsking, setIsAsking] = useState(false)
  const [isOpen, setIsOpen] = useState(false)
  const menu = useContextMenu()
  const triggerRef = useRef<HTMLButtonElement>(null)
  const close = () => setIsOpen(false)
  // The enabled rows close the menu themselves when chosen; the disabled one has an empty handler.
  // The optional calls do nothing where there is no menu context.
  const rows = [
    { label: 'Edit game info', icon: Pencil, onSelect: () => menu?.contextMenuClose() },
    { label: 'In my collection', icon: Heart, isChecked: true, onSelect: () => menu?.contextMenuClose() },
    { label: 'Not now', icon: Gamepad2, isDisabled: true, onSelect: () => undefined },
    { label: 'Remove', icon: Trash2, isDanger: true, startsGroup: true, onSelect: () => menu?.contextMenuClose() },
  ]
  return (
    <Group title="Menu, dialog, states" className="w-full">
      <div className="flex items-center gap-3">
        <IconButton label="Add to favorites">
          <Heart size={18} aria-hidden />
        </IconButton>
        <IconButton label="In 2 collections" isActive count={2}>
          <Heart size={18} aria-hidden />
        </IconButton>
        <CountBadge count={1234} />
        <CountBadge count={5} tone="accent" />
        <Skeleton className="h-8 w-40" />
        <button
          ref={triggerRef}
          type="button"
          onClick={() => menu?.contextMenuOpen(triggerRef, <MenuRows rows={rows} />)}
        >
          Menu
        </button>
        <ActionButton onClick={() => setIsOpen(true)}>Dialog</ActionButton>
        <ActionButton onClick={() => setIsAsking(true)}>Question</ActionButton>
      </div>
      <EmptyState
        picture={<PixelPicture name="pad" />}
        title="No games yet"
        text="Tell the program where your games are, and they appear here."
        action={
          <ActionButton>
            <FolderPlus size={17} aria-hidden /> Add your game folders
          </ActionButton>
        }
      />
      <ConfirmDialog
        isOpen={isAsking}
        title="Delete the collection?"
        message="Its games stay in your library."
        confirmLabel="Delete"
        isWorking={false}
        onConfirm={() => setIsAsking(false)}
        onClose={() => setIsAsking(false)}
      />
      <DialogFrame
        isOpen={isOpen}
        onClose={close}
        title="Delete the collection?"
        meta="Racing by night"
        footer={
          <>
            <SecondaryButton onClick={close}>Cancel</SecondaryButton>
            <Button onClick={close}>Delete</Button>
          </>
        }
      >
        Its games stay in your library.
      </DialogFrame>
    </Group>
  )
}

export function Petals() {
  const [isFalling, setIsFalling] = useState(false)
  // Serves as the key of PetalShower, so a new number means a fresh shower.
  const [number, setNumber] = useState(0)
  // Starting raises the number and mounts a new shower; stopping only turns generating off and
  // keeps the mounted one, so petals in the air aren't thrown away with it. isFalling keeps this
  // render's value even after the setter was called, so false in the second line still means that
  // the shower is starting now.
  const toggle = () => {
    setIsFalling(!isFalling)
    if (!isFalling) setNumber(number + 1)
  }
  return (
    <Group title="Petal shower" className="w-full">
      <ActionButton onClick={toggle}>{isFalling ? 'Let them land' : 'Let it rain'}</ActionButton>
      <div className="relative h-[640px] rounded-xl bg-deep">
        <PetalShower key={number} generating={isFalling} />
      </div>
    </Group>
  )
}
