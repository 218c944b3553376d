import './trackerPanel.css'
import type { CSSProperties, ReactNode } from 'react'
import { useHintDevice } from '../../kit/hints/ActionHint'
import { type DeviceButton, DeviceKey } from './DeviceKey'

interface TrackerPanelProps {
  /** Names the tracker's own colours in its style sheet, and tells the preview page where its content is. */
  marker: string
  /** A picture that shines through behind the cards. */
  backgroundUrl?: string | null
  /** Something of the tracker's own in its place. */
  background?: ReactNode
  /** Colours that change with the game. */
  style?: Record<`--${string}`, string>
  children: ReactNode
}

/** All cards of a tracker, in one column that scrolls when it must. */
export const TrackerPanel = ({ marker, backgroundUrl, background, style, children }: TrackerPanelProps) => (
  <div data-tracker-panel={marker} className="tracker-panel" style={style as CSSProperties}>
    {background}
    <div className="tracker-column">{children}</div>
    {backgroundUrl && <img src={backgroundUrl} alt="" draggable={false} className="tracker-background" />}
  </div>
)

interface TrackerCardProps {
  title?: ReactNode
  /** At the right of the title: a count, or what a button does. */
  aside?: ReactNode
  className?: string
  children?: ReactNode
}

export const TrackerCard = ({ title, aside, className = '', children }: TrackerCardProps) => (
  <section className={`tracker-card ${className}`}>
    {(title || aside) && (
      <header className="tracker-card-head">
        {title && <h3>{title}</h3>}
        {aside && <div className="tracker-card-aside">{aside}</div>}
      </header>
    )}
    {children}
  </section>
)

interface TrackerTilesProps {
  /** In one row, while the column is wide enough. */
  columns: number
  children: ReactNode
}

export const TrackerTiles = ({ columns, children }: TrackerTilesProps) => (
  <div className="tracker-tiles" style={{ '--tiles': columns } as CSSProperties}>
    {children}
  </div>
)

interface ItemTileProps {
  name: string
  short: string
  picture: ReactNode
  isOwned: boolean
  isSelected?: boolean
  /** Below the name. */
  text?: string
  /** A small word in the corner. */
  badge?: string
  /** Given, the tile is a button. */
  onSelect?: () => void
  /** Why the player cannot choose it now. */
  lockedText?: string | null
  /** There is too little of what it costs, which `text` tells. */
  isTooDear?: boolean
  /** Having it harms the player. */
  isHazard?: boolean
}

/** One item of the player's, greyed while he does not have it. */
export function ItemTile(tile: ItemTileProps) {
  const { name, short, picture, text, isOwned, isSelected, badge, onSelect, lockedText, isTooDear, isHazard } = tile
  const content = (
    <>
      {picture}
      <span className="tracker-tile-name">{short}</span>
      {text && <span className="tracker-tile-text">{text}</span>}
      {badge && <span className="tracker-tile-badge">{badge}</span>}
    </>
  )
  const look = {
    className: 'tracker-tile',
    title: lockedText && isOwned ? `${name}: ${lockedText}` : name,
    'data-owned': isOwned || undefined,
    'data-selected': (isSelected && isOwned) || undefined,
    'data-too-dear': isTooDear || undefined,
    'data-hazard': (isHazard && isOwned) || undefined,
  }
  if (!onSelect) return <div {...look}>{content}</div>
  return (
    <button
      type="button"
      {...look}
      aria-pressed={isSelected && isOwned}
      disabled={!isOwned || Boolean(lockedText)}
      onClick={(event) => {
        onSelect()
        // A game takes the arrow keys again only when nothing beside it has the focus.
        event.currentTarget.blur()
      }}
    >
      {content}
    </button>
  )
}

interface TrackerRouteProps {
  stages: readonly { name: string; short?: string }[]
  /** The place of the stage that the player is at. */
  current: number
}

/** The way through the game, from the first stage to the last. */
export const TrackerRoute = ({ stages, current }: TrackerRouteProps) => (
  <ol className="tracker-route" style={{ '--stages': stages.length } as CSSProperties}>
    {stages.map(({ name, short }, at) => (
      <li
        key={name}
        title={short && name}
        data-done={at < current || undefined}
        aria-current={at === current ? 'location' : undefined}
      >
        {short ?? name}
      </li>
    ))}
  </ol>
)

interface SwitchHintProps {
  /** What the player presses for it, such as a shoulder button. The keyboard's key is named by it, too. */
  button: DeviceButton
  /** The key belongs to the game. */
  isPadOnly?: boolean
  label: string
  text?: string
  disabled?: boolean
  onPress: () => void
}

/** Which button does something beside the game, such as going to the next item. It can be clicked, too. */
export function SwitchHint({ button, isPadOnly, label, text = 'switch', disabled, onPress }: SwitchHintProps) {
  const { isGamepad } = useHintDevice()
  return (
    <button
      type="button"
      title={label}
      aria-label={label}
      className="tracker-switch"
      disabled={disabled}
      onClick={(event) => {
        onPress()
        event.currentTarget.blur()
      }}
    >
      {(isGamepad || !isPadOnly) && (
        <kbd>
          <DeviceKey button={button} />
        </kbd>
      )}
      {text}
    </button>
  )
}
